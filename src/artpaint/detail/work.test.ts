/*
 * Plays whole working days of wall painting orders through the app's views against a test backend:
 * inspection, construction, repair, handover and the days the customer hopes for. A test creates
 * an order, opens its detail as a named user, works the form, and then compares the requests in
 * `sent` with the state of `order`. Many tests also change `order` directly after a form has
 * loaded, which plays the part of another user saving meanwhile. `questions` and `toasts` hold
 * what the app asks and says, and index 0 is the one the tests deal with.
 */
import { expect, test, vi } from 'vitest'
import type { ArtOrder } from '../../../backend/artpaint/order'
import { artOrders } from '../../../backend/artpaint/orders'
import { inView, pressBack, readAlert, screen } from '../../../test/app'
import { waitUntilClosed, startWithArtOrder } from '../../../test/art-order'
import { setNow } from '../../../test/clock'
import { comeBackAt } from '../../../test/phone'
import { givePhotos } from '../../../test/photos'
import { openArtOrder } from '@/core/trade/art-paint'
import { questions, toasts } from '@/platform/dialogs'
import { formatMoment } from '@/core/texts/dates'
import { isShown } from '@/core/app/hidden'
import { closeView, findView, openView } from '@/platform/views'

/**
 * Requests to this path send workers and requests to the next one report their work. Both carry
 * their lines in `dispatchedWorkerInfo`, so `sentLines` reads either.
 */
const dispatches = '/app/artLacquer/addDeliveryWorkInfo'
const reports = '/app/artLacquer/addArtDispatchedWorkerInfo'

/**
 * The result has one inner array per request and one object per product line, so tests can check
 * how many requests went out as well as their content. The lines travel as JSON text in a form
 * field; a request without that field makes `JSON.parse` throw and the test fail.
 */
const sentLines = (sent: Record<string, string>[]) =>
  sent.map(
    ({ dispatchedWorkerInfo }) => JSON.parse(dispatchedWorkerInfo!) as Record<string, string | undefined>[],
  )
/**
 * Gives texts such as `MV DISTRIBUTION`, in the order of the records. Since the newest record
 * stands first, index 0 is the latest event.
 */
const recordTexts = ({ records }: ArtOrder) =>
  records.map(({ fwDispatchType, companyFlag }) => `${companyFlag} ${fwDispatchType}`)

test('an inspection is dispatched for every line', async () => {
  const { order, openAs, sent } = await startWithArtOrder({ status: 'DISTRIBUTION' })

  const centre = await openAs('artcentre')
  // Each product line needs its own workers, so the form refuses twice, first for MV and then for
  // SN. The single request expected at the end also proves that neither refused tap sent anything.
  expect(await centre.tapAndReadToast('基检派工')).toBe('请添加基检派工人员！')
  await centre.chooseWorkers('选择基检人员', '方师傅')
  expect(await centre.tapAndReadToast('基检派工')).toBe('请添加主题墙绘基检派工人员！')
  await centre.chooseWorkers('选择基检人员', '柳画师', 1)
  await centre.tap('基检派工')
  await waitUntilClosed('artPaintDetail')
  // `toMatchObject` compares the lengths of arrays, so this demands exactly one request with
  // exactly two lines, while the objects inside may have further fields.
  expect(sentLines(sent(dispatches))).toMatchObject([
    [
      { companyFlag: 'MV', constructorIds: '121', workerGroupId: 51, fwDispatchType: 'DISTRIBUTION' },
      { companyFlag: 'SN', constructorIds: '122', workerGroupId: 52, constructTime: '' },
    ],
  ])
  expect(order.status).toBe('PENDING_INSPECTION')
})

test('work that nobody has given a day is of the day on which it is sent, as the form shows it', async () => {
  // The clock is fixed because the test compares literal days. The form is opened on the 10th and
  // sent on the 11th, so a day that was fixed on opening would show up as `2027-03-10`.
  setNow('2027-03-10 10:00')
  const { openAs, sent, user } = await startWithArtOrder({ status: 'DISTRIBUTION', lines: 1 })
  const centre = await openAs('artcentre')
  await centre.chooseWorkers('选择基检人员', '方师傅')
  comeBackAt('2027-03-11 08:00')
  // Waiting for the new day in the form makes sure that the tap sends what the user can see.
  await centre.view.findByDisplayValue('2027-03-11')
  await centre.tap('基检派工')
  await waitUntilClosed('artPaintDetail')
  expect(sentLines(sent(dispatches))).toMatchObject([[{ baseInspectTime: '2027-03-11' }]])

  const painter = await openAs('painter')
  await painter.tap('合格')
  comeBackAt('2027-03-12 08:00')
  // The field is found by the 11th, the day that was dispatched, although the clock already stands
  // on the 12th. The worker then picks the 12th himself, and his report carries it as
  // `approachTime`.
  await user.click(await painter.view.findByDisplayValue('2027-03-11'))
  // The selector restricts the search to entries of the picker, because a bare 12 may also stand
  // elsewhere on the screen.
  await user.click(await screen.findByText('12', { selector: '.van-picker-column__item *' }))
  await user.click(screen.getByText('确认'))
  await painter.tap('提交基检')
  await waitUntilClosed('artPaintDetail')
  expect(sentLines(sent(reports))).toMatchObject([[{ approachTime: '2027-03-12' }]])
})

test('effects of a line that the app doesn’t know go back as they came, and nobody is sent for them', async () => {
  const { order, openAs, sent, user, world } = await startWithArtOrder({ status: 'DISTRIBUTION' })
  const [, mural] = order.lines
  // These values only serve to be recognised again: the saved line must return them unchanged,
  // with the numbers still numbers and the empty colour still empty.
  Object.assign(mural!, { colorNumber: '', height: 260, width: 300, styleNumber: 'SN-7' })
  const path = '/app/artLacquer/getAppArtLacquerOrderDetailInfo'
  const field = 'content.fwConstructInfoList'
  // The path contains index 1, so only the second line reaches the app with a code it doesn't
  // know. The MV line stays editable, which lets the seller save a real change next to the unknown
  // line.
  world.rough = [{ path, field: `${field}.1.companyFlag`, as: 'unknown code' }]
  const { view, tapAndReadToast } = await openAs('seller')
  await view.findByPlaceholderText('输入色号')
  const [area] = view.getAllByLabelText(/面积/)
  await user.clear(area!)
  await user.type(area!, '25')
  await user.tab()
  const change = '/app/artLacquer/changeArtLacquerOrderInfo'
  world.answer(change, { body: { code: 0, content: [] } })
  expect(await tapAndReadToast('提交修改')).toBe('修改成功！')
  const [saved] = sent(change)
  // The area that was typed in arrives as the text `25`, while the unknown line keeps its numeric
  // height and width. Leaving that line out of the request would break the comparison of lengths.
  expect(JSON.parse(saved!.goodsDetails!)).toMatchObject([
    { companyFlag: 'MV', baseInspectAcreage: '25', height: '' },
    { companyFlag: 'NEW_CODE', colorNumber: '', height: 260, width: 300, styleNumber: 'SN-7' },
  ])

  // Without an index the path covers the lines as a whole. `orderProductLines` keeps only flags
  // listed in `artLines`, so it returns an empty list, and the dispatch must end with a message
  // instead of an empty request.
  world.rough = [{ path, field: `${field}.companyFlag`, as: 'unknown code' }]
  const centre = await openAs('artcentre')
  expect(await centre.tapAndReadToast('基检派工')).toBe('当前版本没有可处理的产品线，请更新App后重试！')
})

test('an intent order is dispatched or saved once it has effects', async () => {
  const wanted = { status: 'TO_BE_CONFIRMED', creator: 104, lines: 1 } as const
  const { order, openAs, sent } = await startWithArtOrder(wanted)
  await (await openAs('artcentre')).tap('基检派工')
  expect(await readAlert()).toMatch('请您先添加效果商品信息哦')
  expect(sent(dispatches)).toHaveLength(0)

  // The same order now goes the other way, through its customer manager, who saves instead of
  // dispatching. After the alert he is led to the store view, where the effects can be added.
  order.sellerDispatch = true
  await (await openAs('head')).tap('提交修改')
  expect(await readAlert()).toMatch('请您先添加效果商品信息哦')
  await inView('artPaintStore')
})

test('a line without a colour is given up for the inspection only when the dispatcher says so', async () => {
  const { order, openAs, user } = await startWithArtOrder({ status: 'DISTRIBUTION', creator: 118, lines: 1 })
  // The copy keeps the product line of the first line and differs in name, area and the missing
  // colour. One group of workers therefore serves both lines, and only this one is incomplete.
  order.lines.push({ ...order.lines[0]!, id: 9001, skuName: '待定效果', colorNumber: '', area: '主卧' })
  const { view, tap, chooseWorkers } = await openAs('artcentre')
  await chooseWorkers('选择基检人员', '方师傅')
  const area = (await view.findAllByLabelText(/面积/))[0]!
  await user.clear(area)
  await user.type(area, '25')
  await user.tab()
  await tap('基检派工')
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('待定效果中，基检信息不完整'))
  // A refusal must leave the order as it was and the form open, so that the same button can be
  // tapped again. Only the second answer removes the line without a colour, which leaves `WV-21`.
  questions[0]!.answer('no')
  expect(order.lines).toHaveLength(2)
  await tap('基检派工')
  await vi.waitFor(() => questions[0]!.answer('yes'))
  await waitUntilClosed('artPaintDetail')
  expect(order.lines.map(({ colorNumber }) => colorNumber)).toEqual(['WV-21'])
})

test('each worker moves his own day and reports his line', async () => {
  const { order, open, openAs, sent, user } = await startWithArtOrder({ status: 'PENDING_INSPECTION' })
  // The painter's form has no step for the sample plate here, so the value must survive both his
  // change of day and his report. The last line of the test looks for it.
  order.lines[0]!.samplePlate = 'YB1'
  // The server can send a single worker as a number.
  for (const record of order.records) record.constructorIds = Number(record.constructorIds)
  // `workerIdsOf` turns the ids into text before it splits them, so the number 121 becomes
  // `['121']` and still matches the user's id. Calling `split` on the number itself would throw.
  const painter = await openAs('painter')
  // The schedule stays open behind the order. Its second query, checked below, shows that a
  // changed day makes it load again.
  const schedule = await open({ view: 'page/artPaint/artPaintWorkSchedule' })
  await schedule.findByText('方师傅')
  await painter.tap('变更基检日期')
  const record = await inView('artPaintDoRecord')
  await user.click(await record.findByText('提交变更日期'))
  await painter.view.findByText('Morvane艺术漆基检信息变更')
  // The change becomes the newest record and from then on replaces the earlier MV dispatches in
  // `currentDispatches`. The dispatch for SN is filtered by its own flag and stays valid.
  expect(recordTexts(order)[0]).toBe('MV CHANGE_DISTRIBUTION')
  await vi.waitFor(() => expect(sent('/app/employee/query/schedule')).toHaveLength(2))

  // The checks follow each other: a result must be chosen, and a failed inspection also needs a
  // remark. A passed one goes through without a remark.
  expect(await painter.tapAndReadToast('提交基检')).toBe('请选择基检状态！')
  await painter.tap('不合格')
  expect(await painter.tapAndReadToast('提交基检')).toBe('请填写备注信息！')
  await painter.tap('合格')
  expect(await painter.tapAndReadToast('提交基检')).toBe('提交成功！')
  await waitUntilClosed('artPaintDetail')
  const muralist = await openAs('muralist')
  await muralist.tap('合格')
  await muralist.tap('提交基检')
  await waitUntilClosed('artPaintDetail')
  // The two workers report in separate requests, so `flat` joins them into one list, the painter's
  // line first.
  expect(sentLines(sent(reports)).flat()).toMatchObject([
    { companyFlag: 'MV', basicCheckStatus: '1', workType: 'BASE_INSPECT', constructionEmpIds: '121' },
    { companyFlag: 'SN', basicCheckStatus: '1', workerGroupName: '墙绘组' },
  ])
  expect(order.status).toBe('PENDING_INSPECTION_COMPLETED')
  expect(order.lines.map(({ samplePlate }) => samplePlate)).toContain('YB1')
})

test('what others have measured meanwhile stays, and whoever was replaced reads so', async () => {
  const { order, openAs, user, sent } = await startWithArtOrder({ status: 'PENDING_INSPECTION' })
  const { view, tap } = await openAs('painter')
  const area = (await view.findAllByLabelText(/预估面积/))[0]!
  await user.clear(area)
  await user.type(area, '40')
  // Reads the areas from the backend's order, not from the form. `Number` makes values that were
  // typed in and values set by the test comparable.
  const areas = () =>
    Object.fromEntries(order.lines.map(line => [line.companyFlag, Number(line.baseInspectAcreage)]))
  // The painter's form was loaded before this value existed. If saving sent back the whole order
  // as the form knows it, SN would lose its 9.5. The same is tried again with 9 before the report.
  order.lines[1]!.baseInspectAcreage = 9.5
  await tap('变更基检日期')
  await user.click(await (await inView('artPaintDoRecord')).findByText('提交变更日期'))
  await vi.waitFor(() => expect(areas()).toEqual({ MV: 40, SN: 9.5 }))
  await view.findByText('Morvane艺术漆基检信息变更')
  order.lines[1]!.baseInspectAcreage = 9
  await tap('合格')
  await tap('提交基检')
  await waitUntilClosed('artPaintDetail')
  expect(areas()).toEqual({ MV: 40, SN: 9 })

  const muralist = await openAs('muralist')
  await muralist.tap('合格')
  const [dispatch] = order.records.filter(one => one.companyFlag === 'SN')
  // The change stands before the old SN dispatch, so `currentDispatches` finds it at index 0 and
  // returns `slice(0, 1)`, which names only worker 9. The muralist, whose form is already filled
  // in, is no longer assigned.
  order.records.unshift({ ...dispatch!, fwDispatchType: 'CHANGE_DISTRIBUTION', constructorIds: '9' })
  await muralist.tap('提交基检')
  expect(await readAlert()).toMatch('主题墙绘已改派')
  await waitUntilClosed('artPaintDetail')
  // The one report is the painter's; the muralist's was held back.
  expect(sent(reports)).toHaveLength(1)
})

// Both rows end in the same state but save in opposite order. Each row gives the user, the button,
// the field and text, and the value that the other person stores meanwhile.
test.each([
  ['seller', '提交修改', /色号/, 'NEW-77', { baseInspectAcreage: 48 }],
  ['painter', '提交基检', /预估面积/, '48', { colorNumber: 'NEW-77' }],
])(
  'the seller’s colour and the worker’s area both stand: %s last',
  async (name, button, label, text, other) => {
    const { order, openAs, user } = await startWithArtOrder({ status: 'PENDING_INSPECTION', lines: 1 })
    const { view, tap } = await openAs(name)
    const field = (await view.findAllByLabelText(label))[0]!
    await user.clear(field)
    await user.type(field, `${text}{Tab}`)
    if (name === 'painter') await tap('合格')
    // This must happen after the form has loaded and before the tap. Only then does the form hold
    // an outdated value for the field that its user hasn't touched.
    Object.assign(order.lines[0]!, other)
    await tap(button)
    await vi.waitFor(() => expect(toasts[0]?.text).toMatch(/修改成功|提交成功/))
    expect(order.lines[0]).toMatchObject({ colorNumber: 'NEW-77', baseInspectAcreage: 48 })
  },
)

test('who moves the days of his work keeps the end that others have moved, and whom they have sent along', async () => {
  const { order, openAs, user } = await startWithArtOrder({ status: 'UNDER_CONSTRUCTION' })
  const { tap } = await openAs('painter')
  await tap('变更施工日期')
  const record = await inView('artPaintDoRecord')
  const [dispatch] = order.records.filter(one => one.companyFlag === 'MV')
  const others = { constructorIds: '121,1511', finish: Date.parse('2030-01-01T00:00:00') }
  // The spread of `others` comes after that of `dispatch`, so the new workers and the new end win.
  // The painter's open view still shows the dispatch from before.
  order.records.unshift({ ...dispatch!, ...others, fwDispatchType: 'CHANGE_DISPATCHED_WORKER' })
  // Counted after the record above was added, so one more record can only come from the painter's
  // own change.
  const count = order.records.length
  await user.click((await record.findAllByRole('textbox'))[0]!)
  // Several buttons with this text can be on the screen, and the last one is taken.
  await user.click((await screen.findAllByText('确认')).at(-1)!)
  await user.click(record.getByText('提交变更日期'))
  await vi.waitFor(() => expect(order.records).toHaveLength(count + 1))
  // The newest record is now the painter's. It must name both 121 and 1511 and end in 2030,
  // although he only confirmed a beginning.
  expect(order.records[0]).toMatchObject(others)
})

test('a worker who turns back by mistake keeps what he has measured', async () => {
  const { openAs, user } = await startWithArtOrder({ status: 'PENDING_INSPECTION' })
  const { view } = await openAs('painter')
  const area = (await view.findAllByLabelText(/预估面积/))[0]!
  await user.clear(area)
  await user.type(area, '40')
  await user.tab()
  pressBack()
  await vi.waitFor(() => expect(questions[0]?.text).toBe('您已编辑信息，关闭后数据将会丢失！'))
  // Declining has to leave the form with its 40; only the second answer closes the view and drops
  // the value.
  questions[0]!.answer('no')
  await view.findByDisplayValue('40')
  pressBack()
  await vi.waitFor(() => questions[0]!.answer('yes'))
  await waitUntilClosed('artPaintDetail')
})

test('nobody is asked who has entered for an order what stood there before', async () => {
  const { openAs, user } = await startWithArtOrder({ status: 'PENDING_INSPECTION' })
  const { view, pickToday } = await openAs('painter')
  const area = (await view.findAllByLabelText<HTMLInputElement>(/预估面积/))[0]!
  // The array is built once, before the first round, so `area.value` is still the original value
  // when 40 is typed. The second round therefore restores what stood there before.
  for (const text of ['40', area.value]) {
    await user.clear(area)
    await user.type(area, `${text}{Tab}`)
  }
  const remark = view.getByPlaceholderText(/备注信息/)
  await user.type(remark, '不平')
  await user.clear(remark)
  await pickToday('选择基检日期')
  pressBack()
  // A form that merely remembered that something was touched would ask here. The area, the remark
  // and the day were all touched, yet each is back at its former value.
  expect(questions).toEqual([])
  await waitUntilClosed('artPaintDetail')
})

test('surcharges that a worker has looked at and left as they were are not charged twice', async () => {
  const { order, openAs, user, sent } = await startWithArtOrder({ status: 'PENDING_INSPECTION' })
  // The amount is 5 × 2 = 10. If the report listed the surcharge a second time, the order would be
  // charged 20.
  order.surcharges = [
    {
      id: 7,
      companyFlag: 'MV',
      surchargeType: '遮蔽费',
      surchargeTypeValue: 'SHELTER',
      unitPrice: 5,
      unit: '元/㎡',
      qty: 2,
      totalPrice: 10,
    },
  ]
  const { tap } = await openAs('painter')
  await tap('编辑')
  await user.click(await (await inView('artPaintPolicy')).findByText('确定'))
  await tap('合格')
  await tap('提交基检')
  await waitUntilClosed('artPaintDetail')
  // `feeDetails` is JSON text inside a line that was itself JSON text, so it needs a second parse.
  // The list must have one entry, which keeps id 7 and so remains the known surcharge.
  expect(JSON.parse(sentLines(sent(reports))[0]![0]!.feeDetails!)).toMatchObject([{ id: 7 }])
})

test('a colour that is still open keeps nobody from being sent, and its line stays', async () => {
  const { order, openAs } = await startWithArtOrder({ status: 'DISTRIBUTION', lines: 1 })
  // The added line has no colour, as in the test about giving up a line, but here no creator is
  // named and no area is typed in. The dispatch then goes through without a question, and both
  // lines remain.
  order.lines.push({ ...order.lines[0]!, id: 9001, colorNumber: '', area: '主卧' })
  const { tap, chooseWorkers } = await openAs('artcentre')
  await chooseWorkers('选择基检人员', '方师傅')
  await tap('基检派工')
  await waitUntilClosed('artPaintDetail')
  expect(order.lines).toHaveLength(2)
})

test('whoever finishes the last line is offered the survey, once', async () => {
  const { order, openAs, user, sent } = await startWithArtOrder({ status: 'UNDER_CONSTRUCTION' })
  const painter = await openAs('painter')
  // The checkbox says which product line is finished, and without it there is nothing to report.
  expect(await painter.tapAndReadToast('确定完工')).toBe('该订单中没有已完工的产品线，不需要提交哦！')
  await user.click(painter.view.getByRole('checkbox'))
  await painter.tap('确定完工')
  // The button is tapped twice in a row, as an impatient user would. Going to check the surcharges
  // afterwards must not send a report.
  await painter.tap('确定完工')
  await user.click(await (await inView('qdrCustomInputAlertView')).findByText('检查附加费'))
  expect(sent(reports)).toHaveLength(0)
  const finish = async ({ tap }: typeof painter) => {
    await tap('确定完工')
    await user.click(await (await inView('qdrCustomInputAlertView')).findByText('继续提交'))
  }
  await finish(painter)
  // With his line reported as `QUALIFIED`, `unfinishedLinesOfUser` returns nothing for the painter
  // and the button goes. SN is still open, so the survey must not appear yet.
  await vi.waitFor(() => expect(painter.view.queryByText('确定完工')).toBeNull())
  expect(findView('qdrShareView')).toBeUndefined()

  const muralist = await openAs('muralist')
  await user.click(await muralist.view.findByRole('checkbox'))
  await finish(muralist)
  await (await inView('qdrShareView')).findByText('交付中心记录')
  expect(order.status).toBe('COMPLETED')
})

test('of the orders opened from the schedule only the one whose work is reported closes', async () => {
  const { order, openAs, user, world } = await startWithArtOrder({ status: 'UNDER_CONSTRUCTION' })
  await openAs('painter')
  // Opening the order as the painter also signs him in. Its view is closed again so that only the
  // two opened from the schedule remain.
  closeView('artPaintDetail')
  const others = artOrders(world).find(one => one !== order)!
  // Both are opened with the same id, and the second view gets the suffix `-2`. The order to be
  // reported comes last, so it is the one found under `artPaintDetail-Work-2`.
  for (const { number } of [others, order])
    openArtOrder({ open: openView }, number, { id: 'artPaintDetail-Work', parentTitle: '效果单班表' })
  const view = await inView('artPaintDetail-Work-2')
  await user.click(await view.findByRole('checkbox'))
  await user.click(view.getByText('确定完工'))
  await user.click(await (await inView('qdrCustomInputAlertView')).findByText('继续提交'))
  await waitUntilClosed('artPaintDetail-Work-2')
  expect(findView('artPaintDetail-Work')).toBeTruthy()
})

test('a customer manager reports what is complete, with photos that are sent once', async () => {
  const wanted = { status: 'PENDING_INSPECTION', creator: 104, isSellers: true } as const
  const { order, openAs, user, sent, world } = await startWithArtOrder(wanted)
  const { view, tap, tapAndReadToast, chooseWorkers } = await openAs('head')
  await tap('合格')
  await chooseWorkers('选择基检人员', '方师傅')
  await user.click((await view.findAllByLabelText('添加图片'))[0]!)
  await user.click(await screen.findByText('相册选择'))
  await givePhotos('wall.jpg')
  await view.findByAltText('图片1')

  await tap('提交基检')
  // MV is complete and SN isn't, so the app asks whether to go on with MV alone. After a refusal
  // it names what is still lacking.
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('基检信息不完整，是否继续提交'))
  questions[0]!.answer('no')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('请选择基检状态！'))

  // If a photo can't be uploaded, no report is sent. If a report gets no answer, the user first sees the newest order.
  world.answer('/app/goods/uploadImg', { body: { code: -1, message: '上传失败' } })
  const goOn = async () => {
    await tap('提交基检')
    await vi.waitFor(() => questions[0]!.answer('yes'))
  }
  await goOn()
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('上传失败'))
  // If the app can't check the user's right, no report is sent.
  world.answer('/app/artLacquer/checkWorkerOperationAuthority', { status: 504 })
  await tap('提交基检')
  await vi.waitFor(() => expect(toasts[0]?.text).toMatch('504'))
  // The right is checked before the question is asked, so neither a question nor a report exists
  // at this point.
  expect([questions, sent(reports)]).toEqual([[], []])
  // A prepared answer serves one request: the next attempt gets through without any reset.
  world.answer(reports, { status: 500 })
  await goOn()
  expect(await readAlert()).toMatch('没有收到服务器的确认')
  await goOn()
  await vi.waitFor(() => expect(view.getAllByText('合格')).toHaveLength(1))
  // Of the attempts to send, the first upload failed, the second succeeded and was followed by the
  // failed report, and the last reused the address it already had. That makes two uploads, not
  // three.
  expect(sent('/app/goods/uploadImg')).toHaveLength(2)
  expect(sentLines(sent(reports)).at(-1)).toMatchObject([
    { companyFlag: 'MV', pictures: expect.stringMatching(/^http/) },
  ])
  // The single record shows that the unanswered report left nothing behind and that SN was not
  // reported along with MV.
  expect(recordTexts(order)).toEqual(['MV BASIC_INSPECTION'])
  expect(await tapAndReadToast('提交基检')).toBe('请选择基检人员！')
})

test('repairs are dispatched anew by a request of their own; whoever does them reports without a question', async () => {
  const { order, openAs, user, sent } = await startWithArtOrder({ status: 'FINISHED' })
  // Opens the order afresh each time, because the view closes after a dispatch and the button then
  // has another name. Both product lines need a day, hence the second pick with index 1.
  const send = async (button: string) => {
    const { tap, pickToday } = await openAs('artcentre')
    await pickToday('选择预计完工日期')
    await pickToday('选择预计完工日期', 1)
    await tap(button)
    await waitUntilClosed('artPaintDetail')
  }
  const centre = await openAs('artcentre')
  expect(await centre.tapAndReadToast('修补派工')).toBe('请选择主题墙绘预计完工日期！')
  await send('修补派工')
  await send('修改修补派工')
  // Only the first dispatch used this path. The change went out by another request, yet both left
  // records for MV and SN, as the list below shows.
  expect(sentLines(sent(dispatches))).toHaveLength(1)
  expect(recordTexts(order).slice(0, 4)).toEqual([
    'MV CHANGE_REPAIR_WORKER',
    'SN CHANGE_REPAIR_WORKER',
    'MV REPAIR_WORKER',
    'SN REPAIR_WORKER',
  ])

  // The newest repair record for MV is a `CHANGE_REPAIR_WORKER`, so `isRepaired` is false and the
  // painter can report. His report then becomes the newest record and ends the repair for MV only.
  const painter = await openAs('painter')
  await user.click(await painter.view.findByRole('checkbox'))
  await painter.tap('修补完工')
  await painter.view.findByText('（修补完工）', { exact: false })
  // `queryByText` compares the whole text, so the mark （修补完工） in the record doesn't count as the
  // button.
  expect(painter.view.queryByText('修补完工')).toBeNull()
  expect(sentLines(sent(reports))).toMatchObject([[{ companyFlag: 'MV', workType: 'REPAIR' }]])
})

test('an order is handed over to others, and stays with its customer manager where he wants it', async () => {
  const { order, openAs, user } = await startWithArtOrder({ status: 'DISTRIBUTION' })
  order.storeId = 11289
  const centre = await openAs('artcentre')
  await centre.tap('效果单改派')
  const picker = await inView('qdrCommonView')
  await user.click(await picker.findByText('周调度'))
  await user.click(picker.getByText(/^确认/))
  await vi.waitFor(() => expect(order.dispatchers).toEqual([1501]))

  // Set before the seller opens the order, so that the view is built with the button.
  isShown.editionChange = true
  const seller = await openAs('seller')
  await seller.tap('客户经理跟单')
  await vi.waitFor(() => questions[0]!.answer('yes'))
  // This is the text of an `EDITION_CHANGE` record, so finding it shows that the view has loaded
  // the new record.
  await seller.view.findByText('切换到客户经理版')
  expect(order.sellerDispatch).toBe(true)
})

test('the customer can hope for an inspection on the first day of the work, not later', async () => {
  const { order, openAs } = await startWithArtOrder({ status: 'DISTRIBUTION' })
  // Any day that can be picked now lies after this one. The choice is refused, and the field must
  // stay empty instead of showing a day that wasn't saved.
  order.constructTime = '2020-01-01'
  const { view, pickToday } = await openAs('seller')
  await pickToday('期望基检日期')
  expect(toasts[0]?.text).toMatch('客户期望施工日期必须大于客户期望基检日期')
  expect(view.getByPlaceholderText('期望基检日期')).toHaveProperty('value', '')

  const again = await openAs('seller')
  // Waits until the form has loaded with the day in 2020. The work is then moved to today, so the
  // choice is only accepted if it is compared with the newest order. Equal days are allowed.
  await again.view.findByPlaceholderText('期望基检日期')
  // The day was chosen on another phone.
  order.constructTime = formatMoment()
  await again.pickToday('期望基检日期')
  await vi.waitFor(() => expect(order.baseInspectTime).toBe(order.constructTime))
})

test('both days that the customer would like can be chosen while the order is still on its way after the first', async () => {
  const { order, openAs, world } = await startWithArtOrder({ status: 'DISTRIBUTION' })
  const { view, pickToday } = await openAs('seller')
  await view.findByPlaceholderText('期望基检日期')
  const path = '/app/artLacquer/getAppArtLacquerOrderDetailInfo'
  world.answer(path, {})
  // The first prepared answer changes nothing about the reply, while the second never arrives. The
  // order that is loaded again after the first choice thus stays on its way, and the other day
  // must still be selectable.
  world.answer(path, { delay: Infinity })
  await pickToday('期望施工日期')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('客户期望日期修改成功！'))
  await pickToday('期望基检日期')
  await vi.waitFor(() =>
    expect([order.baseInspectTime, order.constructTime]).toEqual([formatMoment(), formatMoment()]),
  )
})
