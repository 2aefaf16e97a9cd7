/*
 * Sends requests for visits and prospects to the example backend and checks the example data that
 * comes back. The table test only demands that each list has two or more entries in total, while
 * the second test feeds the phone from one answer into the next request.
 */
import { expect, test } from 'vitest'
import { startBackend } from '../../test/ask-backend'

const seller = { userId: 100, identityType: 0 }
const channel = { userId: 112, identityType: 0 }
const operations = { userId: 111, identityType: 0 }
const novalith = { userId: 126, identityType: 0 }
const paging = { page: 1, size: 10 }

const list = '/app/user/query/member/visit'
const prospects = '/app/cusServeRecord/intention/list/page'

// A row holds the title, the caller, the path and the fields that are merged over the paging
// fields.
test.each<[string, object, string, object]>([
  ['clock-ins', seller, '/app/employee/query/signin', { signinTime: '' }],
  ['customers visited', seller, list, { createTime: '' }],
  ['prospects visited', channel, list, { createTime: '' }],
  ['prospects visited of a branch', operations, list, { createTime: '', structureCode: 'ASC001' }],
  ['prospects', channel, prospects, {}],
  ['prospects of all branches', operations, prospects, {}],
])('there are %s to look at', async (_, person, path, fields) => {
  const { answer } = startBackend()
  const { total } = await answer(person as typeof seller, path, { ...paging, ...fields })
  expect(total).toBeGreaterThan(1)
})

test('a customer known by his site can be looked up, with visits from before the app', async () => {
  const { answer } = startBackend()
  const fields = { ...paging, followStatus: '待基检', keywords: '交大路' }
  const { list } = await answer(novalith, '/app/employee/findCustomerMap', fields)
  expect(list[0].detailsrDOS).not.toEqual([])
  // Exactly one match is expected, so the phone of the first customer found must not occur in
  // another customer's data.
  const members = await answer(novalith, '/app/user/query/memberInfo', { keywords: list[0].mobile })
  expect(members).toEqual([{ cusId: list[0].cusId, type: 'HY', name: list[0].name, mobile: list[0].mobile }])
})
