let identityToken = ''

/** Passes Apple's identity token to the phone-binding page in memory; in the URL it would end up in the history. */
export function handOverIdentity(token: string) {
  identityToken = token
}

/** Gives the token once, so that it is not left for the next user. */
export function handedIdentity() {
  const token = identityToken
  identityToken = ''
  return token
}
