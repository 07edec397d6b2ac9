import { get, paged } from '../framework/routes'

get('/client/city/query', ({ db, fields }) => {
  const { id, parentId, cityLevel, name } = fields
  if (!id && !parentId && !cityLevel && !name) {
    // Without a wish: the districts that have a pavilion.
    const open = new Set(db.pavilions.map(({ openCityId }) => openCityId))
    return paged(
      [...open].map((district) => db.regions.find((region) => region.id === district)!),
      fields,
    )
  }
  const found = db.regions.filter(
    (region) =>
      (!id || region.id === id) &&
      (!parentId || region.parentId === parentId) &&
      (!cityLevel || region.cityLevel === Number(cityLevel)) &&
      (!name || region.name.includes(name)),
  )
  return paged(found, fields)
})
