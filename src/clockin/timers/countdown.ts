import { reactive } from 'vue'
import { wait } from '@/foundation/async/wait'
import { store } from '@/foundation/store'
import { playSound } from '@/phone/audio'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { vibrateLong } from '@/phone/system'
import { showToast } from '@/runtime/overlays'
import { replacePage, topPage } from '@/runtime/pages'
import { ticker, timeReporter } from './readingTime'

// The count-down belongs to the app rather than to its page, so that a report on its way outlives the page.

export type Reminders = [bell: 'bell' | '', shake: 'shake' | '']

const state = reactive({
  /** The minutes chosen; 0 while there is no count-down. */
  minutes: 0,
  secondsLeft: 0,
  paused: false,
})
const { reporting, report } = timeReporter()
const timer = ticker(tick)

/** A minute that has begun counts generously. */
export function minutesRead(seconds: number) {
  const minutes = seconds / 60
  return Number.isInteger(minutes) ? minutes : Math.round(minutes + 1)
}

/** Takes up the stored count-down in the state it was left in. */
function restore() {
  state.minutes = Number(getStorage('remainingTimeFrozen')) || 0
  state.secondsLeft = Math.max(0, Number(getStorage('remainingTime')) || 0)
  state.paused = !!getStorage('remainingTemp')
  if (state.minutes && !state.paused) timer.start()
  else timer.stop()
}

function start(minutes: number, reminders: Reminders) {
  setStorage('reminderType', reminders)
  setStorage('remainingTime', String(minutes * 60))
  setStorage('remainingTimeFrozen', minutes)
  setStorage('remainingTemp', false)
  restore()
}

function pause() {
  setStorage('remainingTemp', true)
  restore()
}

function resume() {
  if (reporting.value) return
  removeStorage('remainingTemp')
  restore()
}

function tick() {
  const stored = getStorage('remainingTime')
  if (stored === undefined) return restore()
  if (Number(stored) > 0) {
    state.secondsLeft = Number(stored) - 1
    return setStorage('remainingTime', String(state.secondsLeft))
  }
  void remind()
  void finish()
}

async function remind() {
  const [bell, shake] = getStorage('reminderType') ?? []
  if (bell === 'bell') playSound(`${store.imgUrl}/clockRecord/bell.aac`)
  for (let left = shake === 'shake' ? 5 : 0; left; left--) {
    await vibrateLong()
    await wait(700)
  }
}

/** A report that fails leaves the count-down paused, to be ended again. */
async function finish() {
  if (reporting.value) return
  pause()
  if (!state.minutes) return showToast('当前没有定时时间，请重新设置', { duration: 1000 })
  const fixedReadTime = minutesRead(state.minutes * 60 - state.secondsLeft)
  if (!(await report({ fixedReadTime }))) return
  for (const key of ['remainingTemp', 'remainingTimeFrozen', 'remainingTime', 'reminderType'] as const)
    removeStorage(key)
  state.secondsLeft = 0
  if (topPage()?.route === 'pagesclock/pages/timedRead')
    await replacePage('/pagesclock/pages/timedFinish', { thisReadTime: fixedReadTime })
}

export const countdown = { state, reporting, restore, start, pause, resume, finish }
