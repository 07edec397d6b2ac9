import { records, type Db } from '../framework/records'

declare module '../framework/records' {
  interface Db {
    uploads: Map<string, { type: string; bytes: Buffer }>
  }
}

records('uploads', () => new Map())

/** Pictures that people have sent; they are drawn when somebody looks at them. */
export function keepPicture(db: Db, imageId: string, draw: () => string) {
  let bytes: Buffer | undefined
  db.uploads.set(imageId, {
    type: 'image/svg+xml',
    get bytes() {
      return (bytes ??= Buffer.from(draw()))
    },
  })
  return imageId
}
