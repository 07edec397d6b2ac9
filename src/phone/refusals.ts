import type { Asker } from '@/runtime/asker'

/** Comes in the place of a file, with status 200 all the same: JSON that may say why, or nothing at all. */
export interface Refusal {
  resultDes?: string
}

/** A refusal is a few hundred bytes long; a larger file needs no reading. */
export const longestRefusal = 10_000

export async function refusalIn(file: Blob): Promise<Refusal | undefined> {
  if (!file.size) return {}
  if (file.size > longestRefusal) return undefined
  try {
    const { resultCode, resultDes } = JSON.parse(await file.text())
    if (resultCode === undefined) return undefined
    // One that speaks of a success has brought no file either.
    return Number(resultCode) ? { resultDes } : {}
  } catch {
    return undefined
  }
}

let tell: (refusal: Refusal, own: Asker) => unknown = () => undefined

/** Sets who tells the user about a refused file. Called once at start. */
export const onRefusedFile = (work: typeof tell) => void (tell = work)

export const tellRefusedFile = (refusal: Refusal, own: Asker) => void tell(refusal, own)
