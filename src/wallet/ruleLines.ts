/** The lines of a rule text. `keepEmpty` splits at every single break, so that empty lines stay. */
export function ruleLines(ruleRemark: string | null | undefined, { keepEmpty = false } = {}) {
  if (!ruleRemark) return []
  return keepEmpty ? ruleRemark.split(/[\r\n]/) : ruleRemark.split(/[\r\n]+/).filter(Boolean)
}
