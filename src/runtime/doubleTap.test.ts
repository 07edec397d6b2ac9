// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { ignoreStrayTaps } from './doubleTap'

let now = 0
vi.spyOn(performance, 'now').mockImplementation(() => now)
const timeline = Object.defineProperty({}, 'currentTime', { get: () => now })
Object.defineProperty(document, 'timeline', { value: timeline })
ignoreStrayTaps()

const make = (name: string, parent = document.body) => parent.appendChild(document.createElement(name))
const confirm = make('button')
const icon = make('i', confirm)
const [below, label, field] = [make('button'), make('label'), make('input')]

const taps: Element[] = []
for (const element of [confirm, below, label, field])
  element.addEventListener('click', () => taps.push(element))

function click(target: Element, clientX = 100, timeStamp = now) {
  const event = new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY: 700 })
  target.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: timeStamp }))
}

/** A busy phone handles the tap `late`. */
function tap(target: Element, { after = 1000, late = 0, x = 100 } = {}) {
  now += after + late
  target.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  click(target, x, now - late)
}

it.each([
  ['what has come under the finger', () => tap(below, { after: 200 }), 0],
  ['what has come under the finger, on a busy phone', () => tap(below, { after: 200, late: 700 }), 0],
  ['the same button, also on its icon', () => tap(icon, { after: 200 }), 1],
  ['another place', () => tap(below, { after: 200, x: 200 }), 1],
  ['the same place later on', () => tap(below, { after: 400 }), 1],
])('a second tap on %s', (_, second, counted) => {
  tap(confirm)
  taps.length = 0
  second()
  expect(taps).toHaveLength(counted)
})

it('a label passes its tap on to its field', () => {
  tap(label)
  taps.length = 0
  click(field)
  expect(taps).toEqual([field])
})
