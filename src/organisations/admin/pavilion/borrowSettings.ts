import type { Sparse } from '@/foundation/records/sparse'

export const limits = [
  { name: 'maxBorrowBookNum', label: '同时在借本数' },
  { name: 'initBorrowTime', label: '初始借阅天数' },
  { name: 'maxBorrowTime', label: '最长首次借阅天数' },
  { name: 'maxRenewCount', label: '最多续借次数' },
  { name: 'maxRenewDay', label: '含续借最长总天数' },
] as const

const inherited = { value: null, label: '沿用组织' }

export const joinTypes = [inherited, { value: '1', label: '允许' }, { value: '2', label: '不允许' }]

export const verificationTypes = [
  inherited,
  { value: '1', label: '管理员审核' },
  { value: '2', label: '手机号验证' },
  { value: '3', label: '邮箱验证' },
]

type Limit = (typeof limits)[number]['name']

/** A pavilion's own rules; where an item is null or missing, the organisation's applies. */
export type PavilionRules = Sparse<
  Record<Limit | 'joinType' | 'applyJoinVerityType' | 'mobileVerifyRangeType', string | number> &
    Record<'verifyFormatContext' | 'emailFormatContext', string>
>

export type SettingsReply = Sparse<{ raw: PavilionRules; effective: PavilionRules }>

export interface Mobile {
  mobile?: string | null
}

const textOf = (value: unknown) => String(value ?? '')

export function formOf(raw: PavilionRules, mobiles: Mobile[]) {
  const numbers = Object.fromEntries(limits.map(({ name }) => [name, textOf(raw[name])]))
  return {
    numbers: numbers as Record<Limit, string>,
    joinType: textOf(raw.joinType) || null,
    applyJoinVerityType: textOf(raw.applyJoinVerityType) || null,
    verifyFormatContext: textOf(raw.verifyFormatContext),
    emailFormatContext: textOf(raw.emailFormatContext),
    ownMobiles: raw.mobileVerifyRangeType === '1',
    mobileText: mobiles.flatMap(({ mobile }) => mobile || []).join('\n'),
  }
}

type SettingsForm = ReturnType<typeof formOf>

function limitOf(typed: string, label: string) {
  const text = typed.trim()
  if (!text) return null
  if (!/^\d{1,6}$/.test(text)) throw new Error(`${label}请输入整数`)
  return Number(text)
}

function mobilesOf(text: string) {
  const numbers = text.split(/[\s,，;；]+/).filter(Boolean)
  if (!numbers.every((number) => /^[\d+]{6,16}$/.test(number))) throw new Error('请检查手机号格式')
  return numbers.map((mobile) => ({ mobile }))
}

/** What a save sends. Throws the form's first fault. */
export function settingsOf(form: SettingsForm) {
  const settings: PavilionRules = {
    ...Object.fromEntries(limits.map(({ name, label }) => [name, limitOf(form.numbers[name], label)])),
    joinType: form.joinType,
    applyJoinVerityType: form.applyJoinVerityType,
    verifyFormatContext: form.verifyFormatContext.trim() || null,
    emailFormatContext: form.emailFormatContext.trim() || null,
    mobileVerifyRangeType: form.ownMobiles ? '1' : null,
  }
  return { settings, mobiles: form.ownMobiles ? mobilesOf(form.mobileText) : null }
}
