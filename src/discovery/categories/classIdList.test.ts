import { expect, test } from 'vitest'
import { readClassIdList } from './classIdList'

const none = { class1: '', class2: '', class3: '' }

test.each([
  ['{"class1":"01","class2":"0105","class3":null}', { ...none, class1: '01', class2: '0105' }],
  [encodeURIComponent('{"class1":7}'), { ...none, class1: '7' }],
  ['{"class1":{}}', none],
  ['{"class1":', none],
  ['%E0%A4%A', none],
  ['null', none],
  [undefined, none],
])('the filter of %s', (text, filter) => expect(readClassIdList(text)).toEqual(filter))
