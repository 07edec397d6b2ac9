import { shallowRef } from 'vue'
import type { Page } from '@/runtime/pages'
import type { Lock } from './lock'

/** The page that used Bluetooth last, and the lock it talked to. */
export const usedOn = shallowRef<Page>()
export const inUse = shallowRef<Lock>()
