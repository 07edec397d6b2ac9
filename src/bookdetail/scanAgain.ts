import { catalogue, scanDispatch } from '@/shell/scan/scanDispatch'
import { bookPage } from '@/shell/scan/scannedCode'
import { replacePage } from '@/runtime/pages'

/** Scans the next book: its page takes the place of this one. */
export const scanCode = () =>
  scanDispatch({
    kinds: ['copy', 'isbn'],
    gate: () => true,
    open: replacePage,
    books: {
      ...catalogue,
      // Of several titles with one ISBN the first is as good as any.
      find: async (isbnCode) => (await catalogue.find(isbnCode))?.slice(0, 1),
      openBook: ({ id }) => replacePage(`/${bookPage}`, { isHaveScanAgain: true, id }),
    },
  })
