interface ClassIdList {
  class1: string
  class2: string
  class3: string
}

const idOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

/** The filter in a link: JSON, which some links encode once more. Anything else is no filter. */
export function readClassIdList(text = ''): ClassIdList {
  try {
    const { class1, class2, class3 } = JSON.parse(text.startsWith('%') ? decodeURIComponent(text) : text)
    return { class1: idOf(class1), class2: idOf(class2), class3: idOf(class3) }
  } catch {
    return { class1: '', class2: '', class3: '' }
  }
}
