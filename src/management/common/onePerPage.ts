import { hideLoading } from '@/runtime/overlays'
import { topPage, type Page } from '@/runtime/pages'

/** The pages on which something is being prepared. */
const busy = new Set<Page | undefined>()

/**
 * Runs `prepare`, which shows a loading overlay, once at a time on a page. Who leaves the page can begin anew elsewhere,
 * and `isWanted` turns false.
 */
export async function onePerPage(prepare: (isWanted: () => boolean) => Promise<boolean>) {
  const page = topPage()
  if (busy.has(page)) return false
  busy.add(page)
  const isWanted = () => topPage() === page
  try {
    return await prepare(isWanted)
  } finally {
    busy.delete(page)
    if (isWanted()) hideLoading()
  }
}
