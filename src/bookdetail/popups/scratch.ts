/*
 * Registers a development page, then opens it as soon as this module loads.
 */
import { openPage } from '@/runtime/pages'
import { registerDevPage } from '@/runtime/routeTable'
registerDevPage('pages/dev/scratch', () => import('./scratch.vue'))
void openPage('/pages/dev/scratch')
