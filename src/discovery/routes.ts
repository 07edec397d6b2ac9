import type { FeatureRoutes } from '@/runtime/routeTable'

export default {} satisfies FeatureRoutes
