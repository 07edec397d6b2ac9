import type { SweepLines } from '../pages'
import { located } from '../screen'

export default {
  'pages/index/index': { storage: { userPosition: located.geolocation } },
} satisfies SweepLines
