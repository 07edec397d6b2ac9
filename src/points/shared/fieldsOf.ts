import { orZero } from '@/foundation/money'
import { isSet } from '@/foundation/records/sparse'

const snakeCase = (name: string) => name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)

/** Reads the first of the names that is set; the mall's records come in camelCase or in snake_case. */
export function fieldsOf(record: object | null | undefined) {
  const value = (...names: string[]) =>
    names
      .flatMap((name) => [name, snakeCase(name)])
      .map((name) => (record as Record<string, unknown> | null | undefined)?.[name])
      .find(isSet)
  return {
    value,
    text: (...names: string[]) => String(value(...names) ?? ''),
    number: (...names: string[]) => orZero(value(...names)),
    /** Undefined when the record doesn't have it. */
    given: (...names: string[]) => (isSet(value(...names)) ? orZero(value(...names)) : undefined),
  }
}
