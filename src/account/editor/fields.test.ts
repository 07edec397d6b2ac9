import { expect, test } from 'vitest'
import { fieldOf } from './fields'

const suffixFault = '请确保每个邮箱后缀都填写了，且不包含@符号'

test.each([
  ['name', '林', '请输入两位数以上的昵称'],
  ['email', 'lin@example', '请输入正确的邮箱'],
  ['email', 'lin@example.com', undefined],
  ['maxRenewDay', '', '请输入最大可借天数'],
  ['maxRenewDay', '4e1', '仅支持输入数字'],
  ['maxRenewDay', '32', '最大可借天数需大于32天'],
  ['maxRenewDay', '33', undefined],
  ['maxRenewDay', '365', undefined],
  ['maxRenewDay', '366', '最大续借天数不可超过365天'],
  ['initBorrowTime', '30', undefined],
  ['initBorrowTime', '31', '借阅天数需小于等于30天'],
  ['originationSetMax', '0', undefined],
  ['originationSetMax', '11', '仅支持输入0-10之间的数字'],
  ['emailFormatContext', 'a.cn,b.cn', undefined],
  ['emailFormatContext', 'a.cn,', suffixFault],
  ['emailFormatContext', '@a.cn', suffixFault],
])('%s "%s"', (type, text, fault) => expect(fieldOf(type).fault?.(text)).toBe(fault))
