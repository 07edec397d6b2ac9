import { posterFiles } from '../tabs/tabContents'

/** The pictures as which content is shared. Each is fetched when somebody shares. */
export type PosterName = 'drawNote' | 'drawGoodbook' | 'noteReadShare' | 'shuDanShare' | 'shuzhaiShare'

const posters = new Map(
  Object.entries(posterFiles).map(([path, load]) => [/([^/]+)\.vue$/.exec(path)![1] as PosterName, load]),
)

/** Loads a poster; nothing for one that the app doesn't have. */
export const posterLoader = (name?: PosterName) => name && posters.get(name)
