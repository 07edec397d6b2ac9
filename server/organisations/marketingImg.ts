// The pictures of the about page.
import { bytes, get } from '../framework/routes'
import { pavilionPhoto, scene } from '../pictures/scenes'

for (let site = 1; site <= 15; site++)
  get(`/marketingImg/example-image-${site}.png`, ({ db }) =>
    bytes(pavilionPhoto(db.pavilions[site % 12]!, String(1 + (site % 3))), 'image/svg+xml'),
  )

for (let event = 1; event <= 4; event++)
  get(`/marketingImg/read-active-${event}.png`, () => bytes(scene(`scene-${event}`), 'image/svg+xml'))
