import { shellTabs, type ShellTab } from '@/foundation/navigation/back'
import { goRoute } from '@/foundation/navigation/navigation'
import { setStorage } from '@/phone/storage'
import { type RoutePath, type PageAddress, outsideAddress, addressOf, openPage } from '@/runtime/pages'

/** Where a campaign leads: a page of the app, a web page in the app's viewer, or a tab of the shell. */
type CampaignTarget = { page: PageAddress } | { web: string } | { tab: ShellTab }

const codes: Record<string, RoutePath> = {
  '20220601': 'pageshome/pages/activity',
  '20220619': 'pageshome/pages/activity6',
  '20221015': 'pageshome/pages/activity7',
}

const benefitLinks = ['reading_benefit', '/pageshome/pages/readingBenefit', 'pageshome/pages/readingBenefit']

/** The monthly reading benefit has a page of its own among the campaigns. */
export const isReadingBenefitActivity = ({ url }: { url?: string | null }) =>
  benefitLinks.includes(url?.split('?')[0] ?? '')

export const benefitEntryPath = (entry?: string) =>
  addressOf('pageshome/pages/activity', { url: 'reading_benefit', entry: entry || undefined })

/**
 * Reads a campaign's `url`: a code, or a link that holds an "@", begins with 1 (into the app) or 2 (to the web) and
 * has its target after six characters.
 */
export function campaignTarget(url?: string | null, id: string | null = ''): CampaignTarget | undefined {
  if (!url) return undefined
  if (isReadingBenefitActivity({ url })) return { page: benefitEntryPath() }
  const page = codes[url]
  if (page) return { page: addressOf(page, { id }) }
  if (!url.includes('@')) return undefined
  const target = url.slice(6)
  if (url.startsWith('2')) return { web: target }
  if (!url.startsWith('1')) return undefined
  if (url.includes('/pages/bookCity/index')) return { tab: shellTabs.bookCity }
  if (url.includes('/pagesmy/knowledge/index')) return { tab: shellTabs.mall }
  return { page: outsideAddress(target) }
}

/** Goes where a campaign leads. False when there is no such place. */
export async function followCampaign(target: CampaignTarget | undefined, changeTab: (tab: ShellTab) => void) {
  if (!target) return false
  if ('page' in target) return goRoute(target.page)
  if ('web' in target) {
    setStorage('url', target.web)
    return openPage('/pageshome/pages/loginRules/serviceAgreement', { name: 'Pagora' })
  }
  changeTab(target.tab)
  return true
}
