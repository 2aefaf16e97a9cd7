/*
 * Checks the helpers that `format.ts` holds or passes on, for amounts, masks, identity cards,
 * passwords and lists, and also `indexLetter`. Most tests are tables of input and result. Two of
 * them touch shared state: one switches the stored server address and removes it again, the other
 * counts the toasts.
 */
import { expect, test } from 'vitest'
import { store } from '@/platform/store'
import { toasts } from '@/platform/dialogs'
import {
  byField,
  moneyText,
  numberWithCommas,
  birthdayOf,
  isAmount,
  minus,
  passwordProblem,
  roundTo,
  mobileNumber,
  maskedOrderNumber,
  maskedPhone,
  phoneMaskedOnTestServer,
  maskedName,
  sum,
  times,
  unique,
  uniqueByKeys,
  isIdCardNumber,
} from './format'
import { indexLetter } from './pinyin'
import { settings } from '../app/settings'

// Money is cut to two decimals, not rounded: 1.005 shows 1.00. Yet 3 * 19.9, which is
// 59.699999999999996 in binary, must show 59.70, so that error has to go before the cut. A text
// that isn't a number stays as it is.
test.each([
  [undefined, '0.00', '0'],
  ['', '0.00', '0'],
  [NaN, '0.00', '0'],
  [999, '999.00', '999'],
  [1234.5678, '1,234.56', '1,234.5678'],
  [-123456.5, '-123,456.50', '-123,456.5'],
  [99999999.999, '99,999,999.99', '99,999,999.999'],
  [1.005, '1.00', '1.005'],
  ['.5', '0.50', '0.5'],
  ['1234.50', '1,234.50', '1,234.50'],
  ['1,234.', '1,234.00', '1,234'],
  ['700元', '700元', '700元'],
  [3 * 19.9, '59.70', '59.7'],
])('shows %s as money and as a number', (value, money, number) => {
  expect(moneyText(value)).toBe(money)
  expect(numberWithCommas(value)).toBe(number)
})

test('counts money in decimal', () => {
  expect(times(19.9, 3)).toBe(59.7)
  expect(times('1,019.9', '3')).toBe(3059.7)
  expect(sum([0.1, '0.2', undefined, '', '.'])).toBe(0.3)
  expect(minus(0.3, 0.1)).toBe(0.2)
})

// Halves go up, also below zero: -2.5 becomes -2.
test.each([
  [1.005, 2, 1.01],
  [2.675, 2, 2.68],
  [10.075, 2, 10.08],
  [-1.005, 2, -1],
  [-2.5, 0, -2],
])('rounds %d to %d decimals', (value, digits, rounded) => {
  expect(roundTo(value, digits)).toBe(rounded)
})

test('knows which texts can be sent as an amount', () => {
  // Filtering for the wrong answers makes a failure list the texts concerned.
  expect(['0.01', '12', '12.', '.5', '12.34'].filter(text => !isAmount(text))).toEqual([])
  expect(['', '.', '0', '0.00', '1.2.3', '12.345', '-1', '1e3', ' '].filter(text => isAmount(text))).toEqual(
    [],
  )
  expect(isAmount('0', { min: 0 })).toBe(true)
  expect(isAmount('1.5', { decimals: 0 })).toBe(false)
})

// 86 is removed only before a complete mobile number, so "8613" stays while someone is still
// typing.
test.each([
  ['138 0000 1001', '13800001001'],
  ['+86 138-0000-1001', '13800001001'],
  ['8613', '8613'],
])('the phone number %s is %s', (text, number) => expect(mobileNumber(text)).toBe(number))

test('masks phone numbers and names', () => {
  expect(maskedPhone('13800001234')).toBe('138****1234')
  // Seven characters are too few to mask, as the mask leaves seven visible.
  expect(maskedPhone('8612345')).toBe('8612345')
  expect(maskedPhone('13800001234', false)).toBe('13800001234')
  // The last character takes two UTF-16 units, and must be neither split nor counted twice.
  expect(maskedName('欧阳𠮷')).toBe('**𠮷')
  expect(maskedName(undefined)).toBe('')
  expect(maskedOrderNumber('PZ2026123114253800100047')).toBe('PZ202****0047')

  expect(phoneMaskedOnTestServer('13800001234')).toBe('13800001234')
  // The mask depends on the server address in use, so the stored one is set to the test server's
  // for a single check.
  store.set('SURL', settings.testServerUrl)
  expect(phoneMaskedOnTestServer('13800001234')).toBe('138****1234')
  store.remove('SURL')
})

test('reads ID numbers', () => {
  expect(isIdCardNumber('51010719900131123x')).toBe(true)
  expect(isIdCardNumber('51010719901331123x')).toBe(false)
  expect(birthdayOf('51010719900131123X')).toBe('1990-01-31')
  // A number of the wrong length gives an empty text without a toast. Only 18 characters with an
  // impossible day, such as 31 February, bring up the message.
  expect(birthdayOf('5101071990013112')).toBe('')
  expect(toasts).toHaveLength(0)
  expect(birthdayOf('51010719900231123X')).toBe('')
  expect(toasts[0]?.text).toBe('请核对身份证信息是否有错？')
})

test.each([
  ['12345', '请输入6位及以上的密码！'],
  ['654321', '密码过于简单，请重新输入！'],
  ['6543210', ''],
])('judges the password %s', (password, problem) => {
  expect(passwordProblem(password)).toBe(problem)
})

test('drops repeats and sorts', () => {
  expect(unique([1, '1', 2, 1])).toEqual([1, 2])
  const workers = [
    { id: 1, companyFlag: 'A' },
    { id: 1, companyFlag: 'B' },
    { id: 1, companyFlag: 'A' },
  ]
  expect(uniqueByKeys(workers, ['id', 'companyFlag'])).toEqual(workers.slice(0, 2))

  // A missing value sorts as an empty text, below all dates: last when sorting downwards, first
  // with "ASC".
  const visits = [{ visitTime: '2026-01-02' }, { visitTime: '2026-03-01' }, { visitTime: undefined }]
  const times = (order?: string) => visits.toSorted(byField('visitTime', order)).map(visit => visit.visitTime)
  expect(times()).toEqual(['2026-03-01', '2026-01-02', undefined])
  expect(times('ASC')).toEqual([undefined, '2026-01-02', '2026-03-01'])
})

// "重" is read "c" by a rule of its own, and "单" gives "s" because the first character is read as a
// surname.
test('finds the index letter of a name', () => {
  expect(['张三', '重阳', '单雄信', ' Bob', '9号仓', ''].map(indexLetter)).toEqual([
    'z',
    'c',
    's',
    'b',
    '9',
    '',
  ])
})
