import { shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { numadd, orZero } from '@/foundation/money'
import { moneyAccount, spendable } from '@/foundation/records/finance'
import { getData, success } from '@/foundation/request'
import { canshu } from '@/foundation/request/parameters'
import { store } from '@/foundation/store'
import { sharingOrganizeId } from '../sharer'
import { subsidyOf } from './estimates'

export interface Estimates {
  /** The platform's freight discount: 0.8 is 20 % off. */
  ptzhekou: number
  /** How much freight the platform would advance. */
  shareAdvanceQuota: number
  /** Missing when this order earns none. */
  subsidy?: { amount: number; standard: string }
}

const names =
  'shOrderTransDiscountRate,shBookConstructionSubsidyPage,shBookConstructionSubsidyMoney,' +
  'shBookConstructionSubsidyType,shUserRemainingOverdraftQuota,shShareBookItemAveragePage'

/** The freight advance and the subsidy of the order being prepared. A failure keeps the previous ones. */
export function useEstimates() {
  const estimates = shallowRef<Estimates>()
  const newest = latest()

  /** `warehouseCode` is given for books that are brought, not for a courier's. */
  async function getTransFeeRule(count: number, warehouseCode?: string | null) {
    if (!store.loginStatus) {
      newest.drop()
      estimates.value = undefined
      return
    }
    const fields = { warehouseCode, organizeId: sharingOrganizeId() }
    const [reply, finance, flag] =
      (await newest(
        Promise.all([
          canshu(names),
          moneyAccount().read(),
          getData<boolean>('/client/bookShare/shareOrderBookConstructionFlag', fields, 'organizeNo'),
        ]),
      )) ?? []
    if (!success(reply) || !finance || !success(flag)) return
    const parameters = reply.data ?? {}
    const amount = subsidyOf(parameters, count)
    const standard = `${parameters.shBookConstructionSubsidyMoney}元/定价¥${parameters.shBookConstructionSubsidyPage}元`
    estimates.value = {
      ptzhekou: Number(parameters.shOrderTransDiscountRate),
      shareAdvanceQuota: Number(numadd(spendable(finance), orZero(parameters.shUserRemainingOverdraftQuota))),
      subsidy: String(flag.data) === 'true' && Number.isFinite(amount) ? { amount, standard } : undefined,
    }
  }

  return { estimates, getTransFeeRule }
}
