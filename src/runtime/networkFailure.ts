/** What is said wherever something could not be fetched. */
export const networkFailure = '网络异常，请重试'
