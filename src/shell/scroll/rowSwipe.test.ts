import { expect, test } from 'vitest'
import { countedSwipes, swipeAtEnd, type SwipeRule } from './rowSwipe'

const travels = {
  left: { x: -80, y: 10 },
  right: { x: 80, y: 10 },
  short: { x: -50, y: 0 },
  steep: { x: -80, y: -90 },
}

/** Plays what happens to a row and tells whether the last touch leads on. */
function play(rule: SwipeRule, steps: string) {
  let leadsOn = false
  for (const step of steps.split(' ')) {
    if (step === 'end' || step === 'away') rule.edge(step === 'end')
    else if (step === 'touch' || step === 'touchTile') rule.start(step === 'touchTile')
    else leadsOn = rule.end(travels[step as keyof typeof travels])
  }
  return leadsOn
}

test.each([
  ['left', false],
  ['left left left', false],
  ['end left', false],
  ['end away end left', true],
  ['left end left', true],
  ['left end left left', true],
  ['left end right left', false],
  ['left end short', false],
  ['left end steep', false],
])('counted swipes: %s', (steps, leadsOn) => expect(play(countedSwipes(), steps)).toBe(leadsOn))

test.each([
  ['touch end left', false],
  ['end touch left', true],
  ['end touch away left', false],
  ['touchTile left', true],
  ['end touchTile right', false],
  ['end touch steep', false],
])('a swipe at the end: %s', (steps, leadsOn) => expect(play(swipeAtEnd(), steps)).toBe(leadsOn))
