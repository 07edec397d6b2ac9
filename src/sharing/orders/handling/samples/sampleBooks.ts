const titles = '活着 围城 边城 呐喊 城南旧事 骆驼祥子 朝花夕拾 平凡的世界 红楼梦 西游记 小王子 瓦尔登湖'

/** The fixed content of the sample pages. */
export const sampleBooks = titles.split(' ').map((categoryName, index) => ({
  id: String(index + 1),
  categoryName,
  frontImgId: '',
  reasiontext: index % 2 ? '批注涂改过多' : '破损严重',
}))

export const sampleAddress = { province: '山东省', city: '济南市', county: '历下区', address: '泉城路188号' }
