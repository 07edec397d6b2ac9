type JsonText = string | null | undefined

/** The value of a JSON text from a query or a reply; undefined when it is missing, null or malformed. */
export function parseJson<T = unknown>(text: JsonText): T | undefined {
  try {
    return JSON.parse(text ?? '') ?? undefined
  } catch {
    return undefined
  }
}

/** Undefined unless the text holds a record. */
export function parseRecord<T extends object>(text: JsonText) {
  const value = parseJson(text)
  return typeof value === 'object' && !Array.isArray(value) ? (value as T) : undefined
}

/** Undefined unless the text holds a list; empty entries are left out. */
export function parseArray<T>(text: JsonText): T[] | undefined {
  const value = parseJson(text)
  return Array.isArray(value) ? value.filter(Boolean) : undefined
}
