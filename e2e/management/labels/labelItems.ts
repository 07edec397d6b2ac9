import type { LocalServer } from '../../../server/index'
import { qrCode } from '../../../server/pictures/qrCode'
import type { BookItem } from '../../../server/records/copies'

/** What the page before the print page leaves in `printList`. */
export const labelItems = (db: LocalServer['db'], copies: BookItem[]) =>
  copies.map((copy) => ({
    ...copy,
    categoryName: db.titles.find(({ id }) => id === copy.categoryId)!.categoryName,
    checked: true,
    filePath: qrCode(`http://localhost/scene=${copy.id}`).toString('base64'),
  }))
