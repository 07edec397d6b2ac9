import { registerDevPage, routes } from '@/runtime/routeTable'

registerDevPage('playground/page', () => import('./playground.vue'))
Object.assign(routes.get('playground/page')!, { enablePullDownRefresh: true })
