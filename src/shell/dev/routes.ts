import { registerDevPage, type FeatureRoutes } from '@/runtime/routeTable'

if (import.meta.env.DEV) registerDevPage('pages/dev/gallery', () => import('./gallery.vue'))

export default {} satisfies FeatureRoutes
