// The photos of the promotion pages.
import { bytes, get } from '../framework/routes'
import { pavilionPhoto, scene } from '../pictures/scenes'

// `kind` is the entry's index: bookemployee-2 has kind 1 and site 2, so it shows pavilion (3 + 2)
// % 12 = 5 with photo 1 + 2 % 3 = 3.
Object.entries({ bookcommunity: 3, bookemployee: 4, bookstore: 3, bookspace: 4 }).forEach(
  ([name, count], kind) => {
    for (let site = 1; site <= count; site++)
      get(`/marketingImg/${name}-${site}.png`, ({ db }) =>
        bytes(pavilionPhoto(db.pavilions[(kind * 3 + site) % 12]!, String(1 + (site % 3))), 'image/svg+xml'),
      )
  },
)

get('/knowLedge/aboutbacapp.png', () => bytes(scene('scene-2'), 'image/svg+xml'))
