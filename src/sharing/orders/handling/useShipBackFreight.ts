import { computed, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { fixed, noAmount, type Amount } from '@/foundation/money'
import type { Address } from '@/foundation/place/addressRules'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, success, type Flag } from '@/foundation/request'
import { getStorage } from '@/phone/storage'
import { onShow } from '@/runtime/pages'

/** The base charge covers `baseTransNum` volumes; each further `addTransNum` cost `addTransFee`. */
type FreightRule = Sparse<Record<'baseTransNum' | 'baseTransFee' | 'addTransNum' | 'addTransFee', Amount>>

/** The chosen address with its freight. Charge and rule are never those of another province. */
export function useShipBackFreight(bookNum: number) {
  const address = shallowRef<Address>()
  const transFee = ref<Amount>()
  const rule = shallowRef<FreightRule>()
  const asking = ref(false)
  const [newestFee, newestRule] = [latest(), latest()]

  const provinces = () => ({
    startProvinceCode: getStorage('cityName')?.provinceCode,
    endProvinceCode: address.value?.provinceCode,
  })

  async function askFee(flag?: Flag) {
    asking.value = true
    const fields = { ...provinces(), bookNum, numType: 1 }
    const reply = await newestFee(
      getData<{ transFee?: Amount }>('/client/transFee/queryByAddress', fields, flag),
    )
    if (!reply) return
    asking.value = false
    const fee = success(reply) ? reply.data?.transFee : undefined
    if (fixed(fee) !== noAmount) transFee.value = fee
    // The order carries the charge shown, 0 where the server names none. After a refusal it may be more than nothing.
    else if (success(reply)) transFee.value ??= 0
  }

  async function askRule() {
    const reply = await newestRule(getData<FreightRule>('/client/transFee/queryTransFeeRule', provinces()))
    if (success(reply)) rule.value = reply.data ?? {}
  }

  onShow(() => {
    const stored = getStorage('address') || undefined
    const chosen = stored?.address ? stored : undefined
    if (!chosen || String(chosen.provinceCode) !== String(address.value?.provinceCode)) {
      newestFee.drop()
      newestRule.drop()
      transFee.value = rule.value = undefined
      asking.value = false
    }
    address.value = chosen
    if (chosen) void Promise.all([askFee(), askRule()])
  })

  const ruleLines = computed(() => {
    const { baseTransNum, baseTransFee, addTransNum, addTransFee } = rule.value ?? {}
    return [
      `基础本数：${baseTransNum ?? noAmount}本`,
      `基础运费：${fixed(baseTransFee)}元`,
      `超出后每增加${addTransNum ?? noAmount}本`,
      `加收运费${fixed(addTransFee)}元`,
    ]
  })

  return { address, transFee, asking, askFee, rule, askRule, ruleLines }
}
