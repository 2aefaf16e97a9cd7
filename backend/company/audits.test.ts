/*
 * Follows one material list through the app's own request functions against a test backend. The
 * worker sends it, the project manager approves it and moves it to the cart, and the worker orders
 * it again. The steps build on each other and on the example lists of the backend, so their order
 * matters. Between them, the test tries the steps that must be refused.
 */
import { expect, test, vi } from 'vitest'
import { loadMaterialList, removeLines } from '../../src/buying/material-list'
import {
  auditListRequest,
  cancelAudit,
  approveOrRejectAudit,
  findAudit,
  moveAuditToCart,
  orderAuditAgain,
  findPricesForWorker,
  sendAudit,
  type AuditStatus,
  type ListedAudit,
} from '../../src/company/audits/audits'
import { pendingAuditCount } from '../../src/core/server/feeds'
import { post, type ListPage } from '../../src/core/server/request'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { addCartLine, materialListOf } from '../cart/material-list'

/**
 * Must be the user that `signInAs('worker')` signs in: the test fills this user's material list
 * directly in the world, and the requests then work on the same list.
 */
const worker = { userId: 103, identityType: 3 }
const address = {
  id: 7,
  person: '吴师傅',
  phone: '13900000103',
  province1: '四川省',
  province: '四川省',
  city: '成都市',
  country: '武侯区',
  address: '天府家园1栋1单元101',
}

/**
 * An empty status asks for lists in every state.
 */
async function loadAudits(reader: 'worker' | 'manager', status: AuditStatus | '' = '') {
  const { path, fields, size } = auditListRequest(reader, status)
  return (await post<ListPage<ListedAudit>>(path, { ...fields, page: 1, size })).list!
}

test('a worker’s list goes through his project manager’s hands once', async () => {
  const { world } = await startTestApp()
  await signInAs('worker')
  addCartLine(world, worker, { goodsId: 1014, qty: 3 })
  addCartLine(world, worker, { goodsId: 2008, qty: 1 })
  const goods = [{ id: 1014, qty: 3 }]
  const { totalPrice } = await findPricesForWorker(goods)
  await sendAudit({
    goodlists: goods,
    address,
    time: '01月08日(周四) 08:00-13:00',
    remark: '上午\r\n送到',
  })
  // Sending takes only the sent goods out of the worker's material list.
  expect(materialListOf(world, worker).lines).toMatchObject([{ goodsId: 2008 }])
  const [{ auditNo }] = (await loadAudits('worker', 1)) as [ListedAudit]

  await signInAs('foreman')
  // The newest list is the one just sent. The next is an example list that is also pending.
  const [newest, next] = await loadAudits('manager', 1)
  expect(newest).toMatchObject({ auditNo, totalGoodsQty: 3, totalPrice })
  await expect(moveAuditToCart(auditNo)).rejects.toThrow('未审核')
  await approveOrRejectAudit(auditNo, true)
  // Two example lists were pending and the sent one made three, so approving it leaves two. The
  // count is refreshed a little later, hence the waiting.
  await vi.waitFor(() => expect(pendingAuditCount.value).toBe(2))
  await expect(approveOrRejectAudit(auditNo, false)).rejects.toThrow('已处理')
  await moveAuditToCart(auditNo)
  await expect(moveAuditToCart(auditNo)).rejects.toThrow('请勿重复操作')

  // The manager's shopping cart can hold only one approved list.
  const { list, lines } = await loadMaterialList()
  // The line break in the worker's remark has become a space.
  expect(list.auditListRes).toMatchObject({ auditNo, remark: '上午 送到', receiver: '吴师傅' })
  await expect(approveOrRejectAudit(next!.auditNo, true)).rejects.toThrow('请先下单或删除')
  // Removing the audited lines makes room in the cart, and the details of the moved list disappear
  // with them.
  await removeLines(lines.filter(({ section }) => section === 'audited').map(({ id }) => id))
  expect((await loadMaterialList()).list.auditListRes?.auditNo).toBeUndefined()
  await approveOrRejectAudit(next!.auditNo, false)
  expect(await findAudit(next!.auditNo)).toMatchObject({ contractNo: 'HT2026018' })

  await signInAs('worker')
  expect((await loadAudits('worker', 2))[0]).toMatchObject({ auditNo })
  await expect(cancelAudit(auditNo)).rejects.toThrow('已处理')
  // An approved list can be ordered again. Its goods join the 2008 line that stayed behind when
  // the list was sent.
  await orderAuditAgain(newest!)
  expect(materialListOf(world, worker).lines).toMatchObject([{ goodsId: 2008 }, { goodsId: 1014, qty: 3 }])
})
