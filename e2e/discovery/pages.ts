import type { SweepLines } from '../pages'
import { located } from '../screen'

export default {
  'pages/home/index': {
    storage: { cityName: { id: '370102', name: '历下区' }, userPosition: located.geolocation },
  },
  'pageshome/pages/searchEntry': ({ titles }) => ({ query: { isbnCode: titles[0]!.isbnCode } }),
} satisfies SweepLines
