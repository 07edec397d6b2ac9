/** The paths that the local server answers; all others belong to the app's files. */
export const answeredPaths =
  /^\/(client|applet|sso|app|desk|api|monitoring|clause|policy|shareAgreement|mainPackageImg|other|homeImg|myImg|marketingImg|readingBenefit|share|knowLedge|clockRecord|commonIcon)\//

export const socketPaths = /^\/ws\//
