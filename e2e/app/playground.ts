import { registerDevPage, routes } from '@/runtime/routeTable'

registerDevPage('playground/page', () => import('./playground.vue'))
Object.assign(routes.get('playground/page')!, { enablePullDownRefresh: true })
registerDevPage('playground/widgets', () => import('./widgets.vue'))
registerDevPage('playground/activityPoster', () => import('./activityPoster.vue'))
