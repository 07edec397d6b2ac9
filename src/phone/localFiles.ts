/**
 * A file that stands in memory, under an address that can be fetched and shown and that ends in the file's name:
 * whoever gets the address can tell its kind.
 */
export const fileAddress = (content: Blob, name: string) =>
  `${URL.createObjectURL(content)}#${encodeURIComponent(name)}`

/** The name at the end of a file's address. */
export function fileName(path: string) {
  const end = path.split(/[/#]/).pop() ?? ''
  try {
    return decodeURIComponent(end)
  } catch {
    return end
  }
}

/** A name from outside as the name of one local file: no folders, no hidden files, never empty. */
export function safeFileName(name: string, fallback = 'file') {
  const last = name.split(/[/\\]/).pop() ?? ''
  // eslint-disable-next-line no-control-regex
  const clean = last.replace(/[\u0000-\u001f\u007f-\u009f\u200e\u200f\u202a-\u202e\u2066-\u2069:*?"<>|]/g, '')
  const bare = clean.replace(/^[.\s]+|[.\s]+$/g, '') || fallback
  // A file system takes 255 bytes: the beginning and the ending stay.
  return bare.replace(/^(.{60}).*?(\.\w{1,8})?$/u, '$1$2')
}

/** Lets the browser keep a file under its name. */
export function saveToDesk(address: string, name: string) {
  const link = document.createElement('a')
  link.href = address
  link.download = name
  link.click()
}
