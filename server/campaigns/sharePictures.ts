import { bytes, get } from '../framework/routes'
import { photoOf } from '../pictures/photo'
import { scene } from '../pictures/scenes'

// The pictures of the cards that invite to the benefit and to a free-centre task.
for (const path of ['/readingBenefit/share.jpg', '/share/freeshare.png'])
  get(path, async () => bytes(await photoOf(scene('scene-2')), 'image/jpeg'))
