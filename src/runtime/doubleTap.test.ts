// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { ignoreStrayTaps } from './doubleTap'

let currentTime = 0
Object.defineProperty(document, 'timeline', {
  value: {
    get currentTime() {
      return currentTime
    },
  },
})
ignoreStrayTaps()

const make = (name: string, parent = document.body) => parent.appendChild(document.createElement(name))
const confirm = make('button')
const icon = make('i', confirm)
const [below, label, field] = [make('button'), make('label'), make('input')]

const taps: Element[] = []
for (const element of [confirm, below, label, field])
  element.addEventListener('click', () => taps.push(element))

const click = (target: Element, clientX = 100) =>
  target.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY: 700 }))

function tap(target: Element, { after = 1000, x = 100 } = {}) {
  currentTime += after
  target.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  click(target, x)
}

it.each([
  ['what has come under the finger', () => tap(below, { after: 200 }), 0],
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
