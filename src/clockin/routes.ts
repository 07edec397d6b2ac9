import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesListening/listeningList': () => import('./listening/listeningList.vue'),
  'pagesListening/listeningDetails': () => import('./listening/listeningDetails.vue'),
  'pagesclock/pages/clockRecord': () => import('./records/clockRecord.vue'),
  'pagesclock/pages/readClock': () => import('./records/readClock.vue'),
  'pagesclock/pages/readClockDetails': () => import('./records/readClockDetails.vue'),
  'pagesclock/pages/clockShare': () => import('./poster/clockShare.vue'),
  'pagesclock/pages/timedRead': () => import('./timers/timedRead.vue'),
  'pagesclock/pages/timedFinish': () => import('./timers/timedFinish.vue'),
  'pagesclock/pages/timeingRead': () => import('./timers/timeingRead.vue'),
  'pagesclock/pages/timeingFinish': () => import('./timers/timeingFinish.vue'),
} satisfies FeatureRoutes
