import { fixed } from '@/foundation/money'
import type { Title } from '@/foundation/records/bookCategory'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, success } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { normalizeIsbn } from '../../common/isbn'
import type { ShownListing } from './shownListing'

type Fact =
  | 'subTitle'
  | 'pubplace'
  | 'pubdate'
  | 'page'
  | 'binding'
  | 'spec'
  | 'specification'
  | 'edition'
  | 'impression'

export type CatalogueTitle = Title & Sparse<Record<Fact, string | number> & { basicInformation: string }>

export type ListedBook = Pick<
  ShownListing,
  'id' | 'bookCategoryId' | 'isbn' | 'name' | 'author' | 'publisher' | 'originalPrice' | 'editionInfo'
>

/** The listed book's title: empty when the catalogue doesn't have it, "failed" when it couldn't be asked. */
export async function findTitle(book: ListedBook): Promise<CatalogueTitle | 'failed'> {
  const isbnCode = normalizeIsbn(book.isbn)
  let categoryId = book.bookCategoryId
  if (!categoryId && isbnCode) {
    const found = await getData<Title[]>(
      '/client/bookCategoryQuery/queryByBookCategoryVO',
      { isbnCode },
      'wutip',
    )
    if (!success(found) || !found.data) return 'failed'
    categoryId = rowsIn(found.data).find((title) => normalizeIsbn(title.isbnCode) === isbnCode)?.id ?? ''
  }
  if (!categoryId) return {}
  const reply = await getData<CatalogueTitle>(
    '/client/bookCategoryQuery/bookCategoryDetail',
    { categoryId },
    'wutip',
  )
  return (success(reply) && reply.data) || 'failed'
}

/** What the seller has entered wins over the catalogue. */
export function informationRows(book: ListedBook, title: CatalogueTitle) {
  const listPrice = [book.originalPrice, title.fixedPrice].find((price) => Number(price) > 0)
  const values = {
    书名: book.name || title.categoryName,
    副书名: title.subTitle,
    ISBN: book.isbn || title.isbnCode,
    作者: book.author || title.author,
    出版社: book.publisher || title.publisher,
    定价: listPrice && `¥${fixed(listPrice)}`,
    系列: title.seriesName,
    出版地: title.pubplace,
    出版时间: title.pubdate,
    页数: title.page,
    装帧: title.binding,
    开本: title.spec,
    规格: book.editionInfo || title.specification,
    版次: title.edition,
    印次: title.impression,
  }
  return Object.entries(values)
    .map(([label, value]) => ({ label, value: String(value ?? '').trim() }))
    .filter(({ value }) => value)
}

const longTexts = [
  { key: 'basicInformation', title: '基本信息', lines: 12 },
  { key: 'recommendation', title: '推荐语', lines: 12 },
  { key: 'contentIntroduction', title: '内容介绍', lines: 12 },
  { key: 'authorIntroduction', title: '作者简介', lines: 5 },
  { key: 'catalog', title: '目录', lines: 20 },
] as const

export const sectionsOf = (title: CatalogueTitle) =>
  longTexts
    .map((section) => ({ ...section, text: String(title[section.key] ?? '').trim() }))
    .filter(({ text }) => text)
