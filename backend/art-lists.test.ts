/*
 * Compares two routes that must agree: the counts per status and the total of the list for the
 * same status. Both are asked as the same person, since a role decides which orders are visible. A
 * second test covers the refusal of an overview.
 */
import { expect, test } from 'vitest'
import { answerOf, askBackend } from '../test/ask-backend'
import { createBackend } from '.'

const seller = { userId: 100, identityType: 0 }
const operations = { userId: 111, identityType: 0 }
const dispatcher = { userId: 108, identityType: 8 }
const painter = { userId: 121, identityType: 8 }
const foreman = { userId: 102, identityType: 2 }

// The last column is the `type` of list that is requested for this person.
test.each([
  ['a seller’s own', seller, 1],
  ['a project manager’s', foreman, 1],
  ['a worker’s', painter, 1],
  ['those to dispatch', dispatcher, 2],
  ['all of some lines', operations, 3],
])('the counts of %s orders are those of the lists', async (_, person, type) => {
  const backend = createBackend()
  const page = { type, companyFlag: '', page: 1, size: 6 }
  const counts = await answerOf(backend, person, '/app/artLacquer/getGroupByStatusQty', { type })
  // Without this, an empty answer would skip the loop and the test would pass unchecked.
  expect(counts.length).toBeGreaterThan(1)
  for (const { status: orderStatus, qty } of counts)
    expect(
      await answerOf(backend, person, '/app/artLacquer/page/condition', { ...page, orderStatus }),
    ).toMatchObject({ total: qty })
})

test('an overview is only for those who have the right to it', async () => {
  // Type 3 is answered for `operations` above, so the refusal here is due to the person.
  const { message } = await askBackend(createBackend(), seller, '/app/artLacquer/getGroupByStatusQty', {
    type: 3,
  })
  expect(message).toBe('您没有查看权限！')
})
