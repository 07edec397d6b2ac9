import type { Place } from './map'

/** Well-known places to choose from where no map service is set. */
export const knownPlaces: Place[] = [
  { name: '泉城广场', address: '山东省济南市历下区泺源大街', latitude: 36.6617, longitude: 117.0217 },
  { name: '趵突泉', address: '山东省济南市历下区趵突泉南路1号', latitude: 36.661, longitude: 117.0158 },
  { name: '大明湖', address: '山东省济南市历下区大明湖路271号', latitude: 36.675, longitude: 117.0235 },
  { name: '千佛山', address: '山东省济南市历下区经十一路18号', latitude: 36.6385, longitude: 117.0395 },
  { name: '芙蓉街', address: '山东省济南市历下区泉城路', latitude: 36.6672, longitude: 117.0222 },
  { name: '奥体中心', address: '山东省济南市历下区经十路', latitude: 36.655, longitude: 117.121 },
  {
    name: '山东省图书馆',
    address: '山东省济南市历下区二环东路2912号',
    latitude: 36.6713,
    longitude: 117.0777,
  },
  { name: '济南市图书馆', address: '山东省济南市槐荫区腊山河东路', latitude: 36.6665, longitude: 116.9005 },
  {
    name: '山东大学中心校区',
    address: '山东省济南市历城区山大南路27号',
    latitude: 36.6745,
    longitude: 117.06,
  },
  { name: '洪家楼', address: '山东省济南市历城区花园路', latitude: 36.6855, longitude: 117.064 },
  { name: '济南站', address: '山东省济南市天桥区车站街19号', latitude: 36.6715, longitude: 116.9915 },
  { name: '济南西站', address: '山东省济南市槐荫区齐鲁大道6号', latitude: 36.668, longitude: 116.889 },
]
