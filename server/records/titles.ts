import type { BookCategory as CatalogueTitle } from '@/foundation/records/bookCategory'
import { no, yes } from '../framework/codes'
import { newId } from '../framework/ids'
import { hash } from '../framework/random'
import { records, type Db } from '../framework/records'
import { authorList, classList, titleList } from './titleList'
import { titleTexts } from './titleTexts'

declare module '../framework/records' {
  interface Db {
    classifications: BookClassification[]
    titles: BookCategory[]
  }
}

interface BookClassification {
  id: string
  /** -1 above the first level */
  parentId: string
  classification: string
}

/** A title as the catalogue keeps it; its stock follows from the copies (`copies.ts`). */
export interface BookCategory extends CatalogueTitle {
  classification2: string
  classification3: string
}

export const rows = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => line.split('|'))

const prefixes: Record<string, string> = {
  人民文学出版社: '978702',
  中华书局: '9787101',
  上海译文出版社: '97875327',
  译林出版社: '97875447',
  商务印书馆: '9787100',
  上海古籍出版社: '97875325',
  人民美术出版社: '9787102',
}

const series = {
  中国古典文学名著: ['红楼梦', '三国演义', '水浒传', '西游记'],
  鲁迅作品集: ['呐喊', '彷徨', '野草', '朝花夕拾'],
  托尔斯泰文集: ['战争与和平', '安娜·卡列尼娜'],
  凡尔纳经典: ['海底两万里', '八十天环游地球'],
}

records('classifications', () =>
  rows(classList).map(([id = '', classification = '']) => ({
    id,
    parentId: id.slice(0, -2) || '-1',
    classification,
  })),
)

records('titles', (_db, random) => {
  const authors = new Map(rows(authorList) as [string, string][])
  const titles = rows(titleList).map((row, index): BookCategory => {
    const [
      categoryName = '',
      author = '',
      publisher = '',
      classCode = '',
      price,
      isbn,
      introduction = '',
      word = '',
    ] = row
    const id = newId('BJ', random)
    const fixedPrice = Number(price)
    const soldNew = random.chance(0.5)
    const prefix = prefixes[publisher]!
    const { aiReview = '', more = '', catalog = '', pictures = [] } = titleTexts[categoryName] ?? {}
    return {
      id,
      categoryId: id,
      categoryName,
      author,
      isbnCode: withCheckDigit(
        isbn ||
          prefix +
            String(hash(categoryName))
              .padStart(12, '0')
              .slice(prefix.length - 12),
      ),
      publisher,
      fixedPrice,
      rent: Math.min(0.9, Math.max(0.25, Math.round(fixedPrice * 0.7) / 100)),
      discount: random.chance(0.5) ? 0.9 : null,
      defaultDiscount: 0.95,
      secondPrice: Math.round(fixedPrice * 5) / 10,
      newBookId: soldNew ? newId('XB', random) : '',
      outOfPrint: random.chance(0.04) ? 1 : 0,
      frontImgId: `cover-${index + 1}`,
      smallImgId: `cover-${index + 1}`,
      spineImgId: `spine-${index + 1}`,
      endImgId: `back-${index + 1}`,
      imgGroupId: pictures.join(),
      contentIntroduction: introduction + more,
      authorIntroduction: authors.get(author) ?? '',
      catalog,
      recommendation: word,
      aiRating: random.int(82, 97) / 10,
      aiReview,
      seriesName: Object.entries(series).find(([, names]) => names.includes(categoryName))?.[0] ?? '',
      classification1: classCode.slice(0, 2),
      classification2: classCode.slice(0, 4),
      classification3: classCode.slice(4) && classCode,
      supportBorrowType: yes,
      supportNewBook: soldNew ? yes : no,
    }
  })
  return [...titles, enteredByHand(newId('BJ', random))]
})

/** An old book of which the one who shared it knew hardly more than the title. */
export const enteredByHand = (id: string): BookCategory => ({
  id,
  categoryId: id,
  categoryName: '泉城旧影',
  author: '',
  isbnCode: withCheckDigit('978753330001'),
  publisher: '',
  fixedPrice: 12,
  rent: 0.25,
  discount: null,
  defaultDiscount: 0.95,
  secondPrice: 6,
  newBookId: '',
  outOfPrint: 1,
  frontImgId: '',
  smallImgId: '',
  spineImgId: '',
  endImgId: '',
  imgGroupId: '',
  contentIntroduction: '',
  authorIntroduction: '',
  catalog: '',
  recommendation: '',
  aiRating: 0,
  aiReview: '',
  seriesName: '',
  classification1: '02',
  classification2: '0201',
  classification3: '',
  supportBorrowType: yes,
  supportNewBook: no,
})

export function withCheckDigit(digits: string) {
  const sum = [...digits].reduce((total, digit, place) => total + Number(digit) * (place % 2 ? 3 : 1), 0)
  return digits + ((10 - (sum % 10)) % 10)
}

export const titleOf = (db: Db, categoryId: string) => db.titles.find(({ id }) => id === categoryId)

/** By name, for seeds and tests: `titleNamed(db, '红楼梦')`. */
export const titleNamed = (db: Db, name: string) =>
  db.titles.find(({ categoryName }) => categoryName === name)!

/** How well a title fits the words of a search: 0 not at all. */
export function matchesTitle(title: BookCategory, searchName: string) {
  const { categoryName, author, seriesName, isbnCode } = title
  const all = [categoryName, author, seriesName, isbnCode].join(' ').toLowerCase()
  const words = searchName.toLowerCase().split(/\s+/).filter(Boolean)
  if (!words.every((word) => all.includes(word))) return 0
  const place = categoryName.toLowerCase().indexOf(words[0] ?? '')
  return place === 0 ? 3 : place > 0 ? 2 : 1
}
