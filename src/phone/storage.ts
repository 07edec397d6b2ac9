/** Values that a full or forbidden storage did not take: they last until the app is closed. */
const unsaved = new Map<string, string>()

function read(key: string) {
  try {
    return unsaved.get(key) ?? localStorage.getItem(key)
  } catch {
    return null
  }
}

/** The value under a key, or undefined when there is none that can be read. */
export function getStorage<T = unknown>(key: string): T | undefined {
  const text = read(key)
  if (text === null) return undefined
  try {
    return JSON.parse(text) as T
  } catch {
    return undefined
  }
}

export function setStorage(key: string, value: unknown) {
  const text = JSON.stringify(value) as string | undefined
  if (text === undefined) return removeStorage(key)
  try {
    localStorage.setItem(key, text)
    unsaved.delete(key)
  } catch {
    unsaved.set(key, text)
  }
}

export function removeStorage(key: string) {
  unsaved.delete(key)
  try {
    localStorage.removeItem(key)
  } catch {
    // Nothing can be stored here, so nothing is left to remove.
  }
}
