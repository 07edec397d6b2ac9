export interface Section {
  title: string
  path: string
  fields: Record<string, string | number>
  layout: 'borrow' | 'sale' | 'rated'
}

const titles = '/client/bookCategoryQuery'
const mostBorrowed = { sortType: 'isBorrowNum', stock: 1 }

/** By the query key `page`. */
const sections: Record<string, Section> = {
  0: {
    title: '每日精选',
    path: `${titles}/recommend`,
    fields: { pageSize: 7, ...mostBorrowed },
    layout: 'borrow',
  },
  1: {
    title: '最新共享',
    path: `${titles}/newShare`,
    fields: { pageSize: 7, ...mostBorrowed },
    layout: 'borrow',
  },
  2: {
    title: '特惠借阅',
    path: `${titles}/preferential`,
    fields: { pageSize: 7, ...mostBorrowed },
    layout: 'borrow',
  },
  3: {
    title: '畅销图书',
    path: `${titles}/bestSelling`,
    fields: { pageSize: 10, ...mostBorrowed },
    layout: 'borrow',
  },
  4: {
    title: '特惠购买',
    path: '/client/newBookCategory/preferential',
    fields: { pageSize: 10, sortType: 'isBorrowNum' },
    layout: 'sale',
  },
  5: {
    title: '高分好书',
    path: `${titles}/queryByClass`,
    fields: { pageSize: 10, type: 3, stock: 1 },
    layout: 'rated',
  },
}

export const sectionOf = (page = '') => (Object.hasOwn(sections, page) ? sections[page] : undefined)

/** Filled stars for a score of at most 10: one below 6, and one more with each whole point up to 9. */
export const starsOf = (score: number) => (score > 10 ? 0 : Math.min(5, Math.max(1, Math.floor(score) - 4)))
