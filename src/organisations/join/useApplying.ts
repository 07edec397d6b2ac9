import { recordStep } from '@/foundation/async/recordStep'
import { postJson } from '@/foundation/request'
import { queryRelation } from '../shared/userOrganize'
import { relationTo } from '../shared/warehouseAccess/warehouseAccess'
import { accessState } from '../shared/warehouseAccess/warehouseAccessClient'

/** To a pavilion, if it has a `warehouseCode`, or else to an organisation; with what proves a phone or an e-mail. */
interface Application {
  remark: string
  warehouseCode?: string
  organizeId?: string
}

const read = ({ warehouseCode, organizeId }: Application) =>
  warehouseCode ? accessState(warehouseCode).then(relationTo, () => undefined) : queryRelation(organizeId)

/** Asks to join; `then` goes on once the application has arrived. */
export const useApplying = () =>
  recordStep({
    send: (application: Application, _then: () => unknown) =>
      postJson(
        application.warehouseCode ? '/client/warehouseAccess/apply' : '/client/userOrganize/applyJoin',
        application,
      ),
    read,
    isDone: (relation) => relation !== 'outside',
    done: (_reply, _application, then) => then(),
    // Who was let in meanwhile gets in.
    tooLate: (_application, then) => then(),
  })
