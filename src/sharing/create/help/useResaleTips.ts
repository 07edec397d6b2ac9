import { computed, ref, shallowRef } from 'vue'
import { mul, numsub, type Amount } from '@/foundation/money'
import { getData, success, type Rows } from '@/foundation/request'
import { canshu } from '@/foundation/request/parameters'
import { rowsOf } from '@/foundation/request/rowsOf'
import { store } from '@/foundation/store'

/** The rules of resale, with the price range and the fee that the server's figures give. */
export function useResaleTips() {
  const figures = shallowRef<{ ratio: Amount; factor: Amount }>()
  const failed = ref(false)

  async function load() {
    failed.value = false
    const [split, parameter] = await Promise.all([
      getData<Rows<{ id?: Amount; profitUserSecondRatio?: Amount }>>('/client/orderProfitRate/query', {
        id: 1,
      }),
      canshu('shbBookDefaultDisCount'),
    ])
    const rows = rowsOf(split)
    if (!rows || !success(parameter)) return void (failed.value = true)
    figures.value = {
      ratio: rows.find(({ id }) => Number(id) === 1)?.profitUserSecondRatio,
      factor: parameter.data?.shbBookDefaultDisCount,
    }
  }

  const lines = computed(() => {
    if (!figures.value) return undefined
    const { ratio, factor } = figures.value
    const percent = (grade: number) => mul(mul(store.zhekouvalue[grade]?.disCount, 100), factor) || 0
    const fee = ratio == null ? '' : mul(numsub(1, ratio), 100)
    return [
      '图书一旦转卖成功，则所有权归购买者所有;',
      `图书转卖金额大约是图书定价的${percent(2)}% ~ ${percent(0)}%；`,
      `图书转卖成功则平台及相关方暂定收取${fee}%的管理费,该管理费包括图书清洁、护理、消毒、保管等相关费用;`,
      '转卖图书需符合“有价值、完整及较好品相”原则;',
      '图书上架后，在卖出前可随时更改具体图书是否转卖。',
    ]
  })

  return { lines, failed, load }
}
