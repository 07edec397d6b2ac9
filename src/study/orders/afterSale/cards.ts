// Both pages are mostly cards of labelled facts, which `factCard.vue` draws.
import { phonelian } from '@/foundation/device/phoneServices'
import { imageAddresses, type ImageValue } from '@/foundation/format/images'
import { isSet } from '@/foundation/records/sparse'
import { openPage } from '@/runtime/pages'
import { formatDate } from '../../common/dateTexts'
import { isPlatformReturnLogistics } from '../../common/logistics'
import { isReturn, platformFreightDecision, type StudyAfterSale } from '../afterSaleRules'
import { payerText } from './afterSaleCase'

export interface Action {
  name: string
  act: () => unknown
  primary?: boolean
  disabled?: boolean
}

interface Fact {
  label: string
  value?: string
  /** What a tap or a long press puts on the clipboard. */
  copy?: string
  link?: Action
  /** The sum of a card. */
  strong?: boolean
  pictures?: string[]
}

export interface Card {
  title?: string
  aside?: string
  facts: Fact[]
  note?: string
  /** Stands at the end of the note. */
  link?: Action
  button?: Action
}

export const contactSupport = { name: '联系客服', act: () => phonelian() }

type Absent = false | '' | 0 | null | undefined

/** The entries whose condition holds. */
export const present = <T>(...entries: (T | Absent)[]) => entries.filter(Boolean) as T[]

export const fact = (label: string, value?: string | null, more?: Partial<Fact>): Fact => ({
  label,
  value: value ?? '',
  ...more,
})

export const copiedFact = (label: string, value?: string | null, otherwise = '暂无') =>
  fact(label, String(value || otherwise), { copy: String(value ?? '') })

export function picturesFact(label: string, ids: ImageValue) {
  const pictures = imageAddresses(ids)
  return pictures.length > 0 && fact(label, '', { pictures })
}

/** Only the platform's courier can be followed in the app; of another the number is copied. */
export function waybillFact(sale: StudyAfterSale) {
  if (!sale.expressOrderId || !isPlatformReturnLogistics(sale))
    return copiedFact('物流单号', sale.expressOrderId, '暂无运单号')
  const act = () => openPage('/pagesshare/pages/logistics', { shareId: sale.id ?? '', orderType: 12 })
  return fact('物流单号', sale.expressOrderId, { link: { name: '查看物流', act } })
}

export function platformCard(sale: StudyAfterSale, hasFreight = isReturn(sale)): Card | undefined {
  if (!sale.platformDecisionTime) return
  const decision = platformFreightDecision(sale)
  const { returnFreightPayer } = sale
  const isOutdated = decision && isSet(returnFreightPayer) && Number(returnFreightPayer) !== decision.payer
  return {
    title: isOutdated ? '平台原处理结果' : '平台处理结果',
    note: isOutdated ? '买家已更改退货方式，当前退货运费由买家承担。' : '',
    facts: [
      decision && hasFreight
        ? fact('退货运费承担方', payerText(decision.payer))
        : fact('处理方式', isReturn(sale) ? '退货退款' : '仅退款，无需退货'),
      fact('处理原因', sale.platformRemark || '以平台处理结果为准'),
      fact('处理时间', formatDate(sale.platformDecisionTime)),
    ],
  }
}
