import type { SweepLines } from '../../pages'

const cityName = { id: '370100', name: '济南市' }

export default {
  'pages/usedBook/usedBook': {
    storage: { cityName, userPosition: { latitude: 36.6659, longitude: 117.03 } },
  },
  'pageshome/pages/listPage': { query: { page: 5 } },
  'pageshome/pages/leiSearchEntry': { query: { name: '文学', classIdList: '{"class1":"01"}' } },
  'pageshome/pages/homeTitleResult': { query: { payStatus: 1 } },
  'pageshome/pages/other/bookShelfFindBook': { query: { warehouseCode: '001', warehouseType: 1 } },
  'pageshome/pages/other/freeBooks': { query: { type: 'freeBook', warehouseCode: '001', warehouseType: 1 } },
} satisfies SweepLines
