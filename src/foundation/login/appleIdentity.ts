let identityToken = ''

/** Passes Apple's identity token to the phone-binding page in memory; in the URL it would end up in the history. */
export function handOverIdentity(token: string) {
  identityToken = token
}

export const handedIdentity = () => identityToken
