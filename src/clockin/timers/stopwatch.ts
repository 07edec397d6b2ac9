import { reactive } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { openPage, topPage } from '@/runtime/pages'
import { ticker, timeReporter } from './readingTime'

// The stopwatch belongs to the app rather than to its page, so that a report on its way outlives the page.

const state = reactive({ seconds: 0, running: false })
const { reporting, report } = timeReporter()
const timer = ticker(() => setStorage('keepTime', String(++state.seconds)))

/** Takes up the stored count in the state it was left in. */
function restore() {
  state.seconds = Math.max(0, Number(getStorage('keepTime')) || 0)
  state.running = !!getStorage('keepTimeTemp')
  if (state.running) timer.start()
  else timer.stop()
}

function start() {
  if (reporting.value) return
  setStorage('keepTime', String(state.seconds || 1))
  setStorage('keepTimeTemp', true)
  restore()
}

function pause() {
  setStorage('keepTimeTemp', false)
  restore()
}

/** A report that fails leaves the count paused, to be ended again. */
async function finish() {
  if (reporting.value || !state.seconds) return
  pause()
  const durationReadTime = Math.floor(state.seconds / 60)
  if (!(await report({ durationReadTime }))) return
  removeStorage('keepTime')
  restore()
  if (topPage()?.route === 'pagesclock/pages/timeingRead')
    await openPage('/pagesclock/pages/timeingFinish', { thisReadTime: durationReadTime })
}

export const stopwatch = { state, reporting, restore, start, pause, finish }
