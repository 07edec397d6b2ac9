/** What an input dialog accepts, by its title; other dialogs take any text. */
const rules: Record<string, { valid: (text: string) => boolean; refusal: string; duration?: number }> = {
  录入ISBN码: {
    valid: (text) => /^[\d-]+$/.test(text) && [10, 13].includes(text.replace(/-/g, '').length),
    refusal: '请输入图书背面条形码',
    duration: 2000,
  },
  输入优享码: { valid: (text) => /^\d{6}$/.test(text), refusal: '请输入正确的优享码' },
}

export const codeTitle = '输入优享码'

/** Why a text is not accepted, or nothing. */
export function refusalOf(title: string | undefined, text: string) {
  const rule = rules[title ?? '']
  return rule && !rule.valid(text) ? rule : undefined
}
