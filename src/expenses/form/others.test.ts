/*
 * Checks how an open form takes over a draft that was changed on another phone. The picture cases
 * call the merge directly, with letters and digits for addresses. The other cases build entries
 * from server records, prepare the merge, change the entry and then pass in the newer draft. The
 * merge must be prepared first, because the entry's state at that moment tells the user's changes
 * from the others.
 */
import { expect, test } from 'vitest'
import { claimMergeRules, claimEntry, claimRequest } from '../claim/claim'
import { filingEntry, filingMergeRules, type FilingEntry } from '../filing/filing'
import { readExpenseRecord } from '../records'
import { prepareDraftMerge, mergePictures } from './others'

// Digits are the addresses after another save. In the second case, two old pictures match two new
// ones by position: b becomes 2, a was removed and c is new, which gives 2 and c. In the last
// case, only `sent` has three pictures like the draft, so c becomes 3 instead of appearing twice.
test.each<[string, string[], string[], string[], string[]?]>([
  ['one was added on each phone', ['a', 'b', 'c'], ['1', '2', '3'], ['1', '2', '3', 'c']],
  ['one was taken out here', ['b', 'c'], ['1', '2'], ['2', 'c']],
  ['each phone has taken out the first', ['b'], ['1'], ['1']],
  ['nobody has saved the draft since', ['b', 'c'], ['a', 'b'], ['b', 'c'], ['b', 'c']],
  ['his save has come without an answer', ['a', 'b', 'c'], ['1', '2', '3'], ['1', '2', '3'], ['a', 'b', 'c']],
])('no picture is lost, and none is there twice: %s', (_, mine, now, joined, sent) =>
  expect(mergePictures({ before: ['a', 'b'], mine, now }, sent)).toEqual(joined),
)

const filing = (regionId: number, startTime: string, ...lines: [secSubId: number, activityMoney: number][]) =>
  filingEntry(
    ['市场活动'],
    readExpenseRecord('filing', {
      structureCode: 'ASC001',
      regionId,
      startTime,
      activityCustomerDOList: [{ storeId: regionId }],
      activitySubjectDOList: lines.map(([secSubId, activityMoney]) => ({
        firSubId: 1,
        secSubId,
        activityMoney,
      })),
    }),
  )
const spent = ({ lines, region, stores }: FilingEntry) => [
  region?.regionId,
  stores[0]?.storeId,
  ...lines.map(({ account, money }) => [account?.secSubId, money]),
]

// In the first case, account 1 keeps the typed 20, account 2 goes because the other phone removed
// it, and account 3 arrives. In the others, region or year differ, so all lines come from the
// version whose choice holds.
test.each([
  [
    'what each has changed',
    filing(1, '2026-03-01', [1, 20], [2, 10]),
    filing(1, '2026-04-01', [1, 10], [3, 5]),
    [1, 1, [1, '20'], [3, '5']],
  ],
  [
    'another region with its lines',
    filing(1, '2026-03-01', [1, 20], [2, 10]),
    filing(2, '2026-03-01', [7, 5]),
    [2, 2, [7, '5']],
  ],
  [
    'another year with its lines',
    filing(1, '2027-03-01', [8, 20]),
    filing(1, '2026-03-01', [1, 15]),
    [1, 1, [8, '20']],
  ],
])('a filing takes over %s', (_, mine, now, joined) => {
  const entry = filing(1, '2026-03-01', [1, 10], [2, 10])
  const takeOver = prepareDraftMerge(entry, filingMergeRules)
  Object.assign(entry, mine)
  takeOver(now)
  expect(spent(entry)).toEqual(joined)
})

test('who corrects the remark of a claim pays to the account that another one has named meanwhile', () => {
  const claim = (receivablePeople: string, receivableAccount: string, remark: string) =>
    claimEntry(
      readExpenseRecord('claim', { receivableObject: '其他', receivablePeople, receivableAccount, remark }),
    )
  const entry = claim('黄广告', '6222', '')
  const takeOver = prepareDraftMerge(entry, claimMergeRules)
  // This changes the payee in place, so the merge notices it only because it has kept a deep copy.
  entry.payee.remark = '两场'
  takeOver(claim('晨星广告', '6217', ''))
  expect(entry.payee).toMatchObject({ name: '晨星广告', account: '6217', remark: '两场' })
})

test.each([
  ['with two amounts for one store', { secSubId: 2 }, [200, 50]],
  ['without ids of its accounts', { secSubjectName: '门店活动' }, [200]],
])('a claim that nobody has changed goes out as it was: %s', (_, account, amounts) => {
  const saved = () =>
    claimEntry(
      readExpenseRecord('claim', {
        structureCode: 'ASC001',
        regionId: 1,
        activityFilingInfoResponse: { id: 1 },
        subjectDOList: amounts.map(reimbursementMoney => ({
          firSubId: 1,
          storeId: 3,
          reimbursementMoney,
          ...(account as { secSubId: number }),
        })),
      }),
    )
  const entry = saved()
  expect(prepareDraftMerge(entry, claimMergeRules)(saved())).toBe(true)
  // The number of lines counts, too: 200 and 50 must stay two lines, although account and store
  // are the same.
  expect(claimRequest(entry).reimbursementSubjectDOList).toMatchObject(
    amounts.map(money => ({ reimbursementMoney: String(money) })),
  )
})
