/*
 * Checks which remark an order proposes, and for whom and how long typed words are kept. The tests
 * save through `remarkSaver` and read back through `proposedRemark`, with the store as the only
 * link between them. A saver remembers its owner and the current proposal when it is created, so
 * each test prepares the store first.
 */
import { beforeEach, expect, test } from 'vitest'
import { setNow } from '../../test/clock'
import { fillStore } from '../../test/store'
import type { OrderProposal } from '@/buying/hand-off'
import { loadStoredValues, store } from '@/platform/store'
import { proposedRemark, remarkSaver } from './remark'

beforeEach(loadStoredValues)

const wang = { customerId: 4001, customerType: 'MEMBER' } as const
const audited = { auditNo: 'LD1', remark: '工人的' }

test.each<[string, OrderProposal & { auditNo?: string }, string | undefined, string]>([
  ['the back office', { remark2: '后台的' }, undefined, '后台的'],
  ['an audited list before it', { remark2: '后台的', ...audited }, undefined, '工人的'],
  ['a list that is not audited', { remark: '工人的' }, undefined, ''],
  ['what the user has typed before both', { remark2: '后台的', ...audited }, '自己的', '自己的'],
])('a remark is proposed: %s', (_, handedOn, typed = '', proposed) => {
  fillStore(handedOn)
  remarkSaver(wang)(typed)
  expect(proposedRemark(wang)).toBe(proposed)
})

test('typed words come back for the same customer on the same day, those of others with their order only', () => {
  setNow('2026-03-05 09:00')
  store.set('remark2', '调色A-12')
  // Equals the proposal from `remark2`, so nothing is stored and no remark is left once `remark2`
  // is removed.
  remarkSaver(wang)('调色A-12')
  store.remove('remark2')
  expect(proposedRemark(wang)).toBe('')

  remarkSaver(wang)('送到三楼')
  expect(proposedRemark({ ...wang, customerId: 4003 })).toBe('')
  // The id is still 4001, so only the type tells the two customers apart.
  expect(proposedRemark({ ...wang, customerType: 'COMPANY' })).toBe('')
  expect(proposedRemark(wang)).toBe('送到三楼')
  setNow('2026-03-06 09:00')
  expect(proposedRemark(wang)).toBe('')
})

test('the words of an order that closes after somebody else has signed in are not his', () => {
  store.set('$userId', '100')
  const keep = remarkSaver(wang)
  store.set('$userId', '104')
  // The saver belongs to user 100, so it drops the words under user 104.
  keep('送到三楼')
  expect(proposedRemark(wang)).toBe('')
})
