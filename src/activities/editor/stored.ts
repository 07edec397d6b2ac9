import type { Block } from '@/foundation/records/activityBlocks'

declare module '@/phone/storage' {
  interface Stored {
    /** The introduction on its way between the activity form and its editor. */
    activityIntroduction: Block[] | string
    /** An activity has changed: the pavilion's list reloads. */
    updateActiveList: '1'
  }
}
