// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { takePlainNumbers } from './plainNumbers'

takePlainNumbers()

/** What stands in a field after a text has come into it at once; empty when that is left to the browser. */
function taken(text: string, attribute: string, value: string) {
  const field = document.createElement('input')
  field.setAttribute(attribute, value)
  document.body.append(field)
  const typing = { data: text, bubbles: true, cancelable: true }
  const isLeft = field.dispatchEvent(new InputEvent('beforeinput', typing))
  expect(isLeft).toBe(!field.value)
  return field.value
}

test.each([
  ['138 0000 0001', '13800000001'],
  ['+86 138-0000-0001', '13800000001'],
  ['\u202d13800000001\u202c', '13800000001'],
  ['13800000001', ''],
  ['1', ''],
  ['0531 8888 8888', ''],
  ['+852 9123 4567', ''],
])('phone number %s', (text, number) => {
  expect(taken(text, 'type', 'tel')).toBe(number)
  expect(taken(text, 'inputmode', 'tel')).toBe(number)
  expect(taken(text, 'type', 'text')).toBe('')
})

test.each([
  ['【Pagora】验证码123456，5分钟内有效', '123456'],
  ['尾号0001的用户，验证码：123456', '123456'],
  ['13800000001的验证码为 123456。', '123456'],
  ['123456', ''],
  ['1', ''],
])('SMS code %s', (text, code) => expect(taken(text, 'autocomplete', 'one-time-code')).toBe(code))
