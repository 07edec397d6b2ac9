/** The grounds of the dialog cards, which the preview and the drawing share. */
export const grounds = {
  note: { heading: '读书笔记', colors: ['#3D8BFD', '#1C50C0'] },
  clock: { heading: '阅读打卡', colors: ['#14A891', '#066457'] },
  book: { heading: '好书推荐', colors: ['#2C7BF6', '#173F9C'] },
}

export type Ground = keyof typeof grounds
