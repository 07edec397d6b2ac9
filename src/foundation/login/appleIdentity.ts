let identityToken = ''

/** Apple's word for a user goes from the login page to the phone binding in memory: an address would keep it. */
export function handOverIdentity(token: string) {
  identityToken = token
}

export const handedIdentity = () => identityToken
