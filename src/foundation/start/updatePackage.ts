/** The numbers of a version such as "1.10.2", as texts without leading zeros; undefined for anything else. */
function parts(version: unknown): string[] | undefined {
  const text = typeof version === 'number' || typeof version === 'string' ? String(version).trim() : ''
  if (!/^\d+(\.\d+)*$/.test(text)) return
  return text.split('.').map((part) => part.replace(/^0+(?=\d)/, ''))
}

export function isNewer(version: unknown, than: unknown): boolean {
  const [a, b] = [parts(version), parts(than)]
  if (!a || !b) return false
  for (let at = 0; at < Math.max(a.length, b.length); at++) {
    const [x, y] = [a[at] ?? '0', b[at] ?? '0']
    if (x.length !== y.length) return x.length > y.length
    if (x !== y) return x > y
  }
  return false
}

const bytesOf = (base64: string) => Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0))

/**
 * An update is a ZIP archive of the built app whose comment reads "<version> <signature>": the signature (ECDSA with
 * P-256 and SHA-256) covers every byte before it, the version included. Returns that version; rejects when the key
 * (SPKI, Base64) did not sign this package.
 */
export async function signedVersion(update: ArrayBuffer, publicKey: string): Promise<string> {
  const tail = new TextDecoder('latin1').decode(update.slice(-128))
  const [, version, signature] = /([\d.]+) ([\w+/]{86}==)$/.exec(tail) ?? []
  if (!version || !signature) throw new Error('The package is not signed')
  const curve = { name: 'ECDSA', namedCurve: 'P-256' }
  const key = await crypto.subtle.importKey('spki', bytesOf(publicKey), curve, false, ['verify'])
  const signed = update.slice(0, -signature.length)
  const valid = await crypto.subtle.verify({ ...curve, hash: 'SHA-256' }, key, bytesOf(signature), signed)
  if (!valid) throw new Error('The signature does not belong to the package')
  return version
}
