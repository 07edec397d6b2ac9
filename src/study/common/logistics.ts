interface Shipment {
  deliveryMode?: unknown
  returnMethod?: unknown
  expressCompany?: string | null
}

/** Without a code the courier tells: the platform books only one. */
function isPlatformCourier(code: unknown, expressCompany: Shipment['expressCompany']) {
  if ([1, 2, 3].includes(Number(code))) return Number(code) === 1
  return String(expressCompany).includes('京东')
}

/** Only the platform's shipments can be tracked in the app; of others the number is copied. */
export const isPlatformOrderLogistics = (order?: Shipment | null) =>
  isPlatformCourier(order?.deliveryMode, order?.expressCompany)

export const isPlatformReturnLogistics = (afterSale?: Shipment | null) =>
  isPlatformCourier(afterSale?.returnMethod, afterSale?.expressCompany)
