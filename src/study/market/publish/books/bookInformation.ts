import { openPage } from '@/runtime/pages'
import { isValidIsbn, normalizeIsbn } from '../../../common/isbn'

/** What a seller types about a book. */
export type BookInformation = Record<'isbn' | 'name' | 'author' | 'publisher' | 'originalPrice', string>

export const cleanedInformation = (form: BookInformation): BookInformation => ({
  isbn: normalizeIsbn(form.isbn),
  name: form.name.trim(),
  author: form.author.trim(),
  publisher: form.publisher.trim(),
  originalPrice: form.originalPrice.trim(),
})

export function informationRefusal(form: BookInformation) {
  const { isbn, name, author, publisher, originalPrice } = cleanedInformation(form)
  if (![form.isbn, form.originalPrice, name, author, publisher].every(Boolean)) return '请完整填写必填信息'
  if (!isValidIsbn(isbn)) return '识别错误，重新扫码'
  if (!/^\d+(\.\d{1,2})?$/.test(originalPrice) || !Number(originalPrice)) return '请输入正确的图书定价'
}

interface Correction {
  information: BookInformation
  bookInformationUpdated: (information: BookInformation) => void
}

let correction: Correction | undefined

/** Opens the form on a book's data; the callback gets them back checked. */
export function editBookInformation(
  { isbn, name, author, publisher, originalPrice }: BookInformation,
  bookInformationUpdated: Correction['bookInformationUpdated'],
) {
  correction = { information: { isbn, name, author, publisher, originalPrice }, bookInformationUpdated }
  return openPage('/pagesstudy/pages/createBook', { edit: 1 })
}

/** The form's end of `editBookInformation`. */
export function takeCorrection() {
  const taken = correction
  correction = undefined
  return taken
}
