import { get, paged } from '../framework/routes'

get('/client/activityWarehouse/query', ({ db, fields }) => {
  const { activityName, warehouseCode, status, statusArr } = fields
  const asked = (statusArr || status).split(',').filter(Boolean)
  return paged(
    db.activities.filter(
      (activity) =>
        activity.status !== 1 &&
        activity.activityName.includes(activityName) &&
        (!warehouseCode || activity.warehouseCode === warehouseCode) &&
        (!asked.length || asked.includes(String(activity.status))),
    ),
    fields,
  )
})
