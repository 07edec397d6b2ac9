/** What every list of results shows without any. */
export const nothingFound = { icon: 'search', text1: '搜索结果为空～' }
