import { createApp, h, shallowRef } from 'vue'
import SmsBanner from './smsBanner.vue'

export interface Sms {
  mobile: string
  text: string
}

/** Shows the messages that the local server "sends" as a phone shows them. */
export function showSentMessages() {
  // A test presses what it wants without a banner in its way.
  if (!import.meta.env.DEV || navigator.webdriver) return
  const sms = shallowRef<Sms>()
  const place = document.createElement('div')
  document.getElementById('app')?.append(place)
  createApp(() => h(SmsBanner, { sms: sms.value, onClose: () => (sms.value = undefined) })).mount(place)
  new EventSource('/desk/events').onmessage = ({ data }) => {
    const event = JSON.parse(data) as Sms & { kind: string }
    if (event.kind === 'sms') sms.value = event
  }
}
