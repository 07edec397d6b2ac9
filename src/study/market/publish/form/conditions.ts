import { conditionNames } from '@/shell/cards/studyListing'

const rows: [summary: string, heading: string, examples: number][] = [
  ['整书干净，无明显使用痕迹', '极新：整书干净如新，无磨损', 2],
  ['轻微磨损，无污渍或变色', '较新：外观轻微磨损，无污渍无变色', 4],
  ['明显磨损，有污渍或内页变色', '略旧：外观明显磨损、污渍或内页轻微变色', 4],
  ['外观破损严重、内页严重变色或明显污渍', '过旧：外观破损严重、内页严重变色或明显污渍', 4],
]

/** By `conditionLevel` - 1. `title`, `appearance` and `examples` describe the example pictures. */
export const conditions = rows.map(([summary, title, examples], index) => ({
  name: conditionNames[index]!,
  summary,
  title,
  appearance: String(index + 1),
  examples,
}))

export const defaultCondition = 1

export const conditionAt = (index: number) => conditions[index] ?? conditions[defaultCondition]!

/** The position of a stored level, which may be missing or out of range. */
export const conditionIndexOf = (level: unknown, missing: number) =>
  Math.min(3, Math.max(0, (Math.trunc(Number(level)) || missing) - 1))
