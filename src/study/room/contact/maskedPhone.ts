/** The owner's own number: its start and end stay readable, whatever its length. */
export function maskedPhone(number?: string | null) {
  const phone = String(number ?? '')
  return phone.length < 7 ? phone : `${phone.slice(0, 3)}****${phone.slice(-4)}`
}
