import { isDefaultAddress, jiaoyan, type Address } from '@/foundation/place/addressRules'

export const hasAddressWord = (detail: string) =>
  jiaoyan('address')
    .split('/')
    .some((word) => detail.includes(word))

/** The eleven fields that the server takes, none of them missing and all of them text. */
export function addressRecord(given: Address = {}) {
  const text = (value: unknown) => String(value ?? '')
  return {
    id: text(given.id),
    name: text(given.name),
    mobile: text(given.mobile),
    province: text(given.province),
    provinceCode: text(given.provinceCode),
    city: text(given.city),
    cityCode: text(given.cityCode),
    county: text(given.county),
    countyCode: text(given.countyCode),
    address: text(given.address),
    defaultType: isDefaultAddress(given) ? '1' : '0',
  }
}

export type AddressRecord = ReturnType<typeof addressRecord>
