/** The paths that the local server answers; all others belong to the app's files. */
export const answeredPaths =
  /^\/(client|applet|sso|app|desk|clause|policy|mainPackageImg|other|homeImg|myImg)\//

export const socketPaths = /^\/ws\//
