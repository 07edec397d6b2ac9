import { watch } from 'vue'
import { notice } from '../../src/runtime/overlays'

const shortestTime = 950
let shownAt = 0
let isHeld = false

/** A toast stays until the next touch or key: a test on a busy machine may look for it long after its time. */
watch(
  notice,
  (now, before) => {
    const isOver = !now && before?.kind === 'toast' && !isHeld && Date.now() - shownAt >= shortestTime
    if (isOver) notice.value = { ...before, mask: false }
    else shownAt = Date.now()
    isHeld = isOver
  },
  { flush: 'sync' },
)

const letGo = () => isHeld && (notice.value = undefined)
for (const input of ['pointerdown', 'keydown']) addEventListener(input, letGo, true)
