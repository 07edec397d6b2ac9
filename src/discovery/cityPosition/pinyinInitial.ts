/** The first character of each letter in the order of Chinese dictionaries. */
const letters = [...'ABCDEFGHJKLMNOPQRSTWXYZ']
const starts = [...'阿八嚓咑妸发旮哈丌咔垃妈拏噢妑七呥仨他屲夕丫帀']

/** Read differently in the names of places: Chongqing, Changsha, Xiamen. */
const inPlaces: Partial<Record<string, string>> = { 重: 'C', 长: 'C', 厦: 'X' }

const { compare } = new Intl.Collator('zh-CN-u-co-pinyin')

/** The letter under which a Chinese place is looked up; empty for an empty name. */
export function pinyinInitial(name?: string | null) {
  const first = [...(name ?? '')][0] ?? ''
  if (/[a-z]/i.test(first)) return first.toUpperCase()
  const known = inPlaces[first]
  if (known) return known
  return letters[starts.findLastIndex((start) => compare(first, start) >= 0)] ?? ''
}
