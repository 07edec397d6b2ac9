import { imageIds } from '@/foundation/format/images'
import { rowsIn } from '@/foundation/request/rowsOf'
import { freeKinds, type ActivityPlan, type FreePlan } from '@/shell/popups/activityPlan'

export type FreePlans = Partial<Record<FreePlan['from'], FreePlan>>

/** The last plan of each kind. One without prizes has nothing to show. */
export function plansByKind(plans: ActivityPlan[]) {
  const found: FreePlans = {}
  for (const plan of plans)
    for (const [word, from] of Object.entries(freeKinds)) {
      const activityPrizeBeanList = rowsIn(plan.activityPrizeBeanList).map((prize) => ({ ...prize }))
      if (activityPrizeBeanList.length && plan.url?.includes(word))
        found[from] = { ...plan, from, activityPrizeBeanList, newBookImgId: imageIds(plan.newBookImgId) }
    }
  return found
}

// Entity by entity, so that nothing else in the text is read as markup.
const decodeEntities = (text: string) =>
  text.replace(
    /&#?\w+;/g,
    (entity) => new DOMParser().parseFromString(`<p>${entity}`, 'text/html').body.textContent || entity,
  )

/** The rules of a plan: `ruleRemark` of a JSON text, any other text as it is. */
export function ruleText(configJson: unknown) {
  let text = configJson
  if (typeof text === 'string' && text.includes('{') && text.includes('}')) {
    try {
      text = (JSON.parse(text) as { ruleRemark?: unknown }).ruleRemark
    } catch {
      // Braces in a plain text.
    }
  }
  return typeof text === 'string' ? decodeEntities(text) : ''
}
