import account from './account/routes'
import activities from './activities/routes'
import basket from './basket/routes'
import bookdetail from './bookdetail/routes'
import campaigns from './campaigns/routes'
import clockin from './clockin/routes'
import discovery from './discovery/routes'
import foundation from './foundation/routes'
import knowledge from './knowledge/routes'
import loans from './loans/routes'
import management from './management/routes'
import map from './map/routes'
import orders from './orders/routes'
import organisations from './organisations/routes'
import partners from './partners/routes'
import points from './points/routes'
import purchase from './purchase/routes'
import type { PageLoader, RoutePath } from './runtime/routeTable'
import sharing from './sharing/routes'
import shell from './shell/routes'
import study from './study/routes'
import wallet from './wallet/routes'

/** The page of every route; a route without one is a type error. */
export const pages: Record<RoutePath, PageLoader> = {
  ...account,
  ...activities,
  ...basket,
  ...bookdetail,
  ...campaigns,
  ...clockin,
  ...discovery,
  ...foundation,
  ...knowledge,
  ...loans,
  ...management,
  ...map,
  ...orders,
  ...organisations,
  ...partners,
  ...points,
  ...purchase,
  ...sharing,
  ...shell,
  ...study,
  ...wallet,
}
