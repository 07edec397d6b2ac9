import { expect, test } from 'vitest'
import { getStorage, setStorage } from '@/phone/storage'
import { onLeaving, renew } from './handOver'

const beijing = { id: '1', provinceCode: '11' }
const canton = { id: '2', provinceCode: '44' }

test.each([
  ['no answer changes nothing', { choose: '2', provinceCode: '11' }, undefined, {}],
  ['no address empties both keys', {}, [], { address: undefined, shareAddress: undefined }],
  ['the only address goes to a checkout', { choose: '1' }, [canton], { address: canton }],
  ['and to a return', { choose: '2' }, [canton], { address: canton }],
  [
    'a return within a province needs a tap',
    { choose: '2', provinceCode: '44' },
    [canton],
    { address: undefined },
  ],
  [
    'a share takes the only address where couriers collect',
    { choose: 'share' },
    [beijing],
    { shareAddress: beijing },
  ],
  ['but not elsewhere', { choose: 'share' }, [canton], {}],
  ['of several none is chosen', { choose: '1' }, [beijing, canton], {}],
  ['managing hands nothing over', {}, [beijing], {}],
])('%s', (_, query, rows, handed) => expect(onLeaving(query, rows)).toStrictEqual(handed))

test('an edited address keeps its id as the page that holds it knows it', () => {
  setStorage('address', { id: 7 as unknown as string, name: '林间' })
  renew('7', { id: '7', name: '林晓' })
  expect(getStorage('address')).toEqual({ id: 7, name: '林晓' })
})
