/*
 * Edits a customer on his page as a seller would, and checks the messages, the requests and what
 * the backend holds afterwards. It covers the tags, the profession, the step to membership and the
 * papers of a company. `openCentre` returns `sectionOf`, which finds one section of the page, and
 * `tap`, which presses buttons within it one after the other. Failures are prepared with
 * `world.answer` before the tap that meets them, and `findCustomer` gives the backend's own
 * record, so a test can read it or change it as a colleague would.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, readAlert, startTestApp } from '../../../test/app'
import { loseAnswersOf } from '../../../test/lost-answer'
import { lastCode, signInAs } from '../../../test/sign-in'
import { findCustomer } from '../../../backend/customers/book'
import { questions, toasts } from '@/platform/dialogs'
import type { ExtrasOf } from '@/platform/views'
import type { CustomerKind } from '../customer'
import { mayBecomeMember } from './conversion'
import type { CustomerPageVersion } from './version'

type Extras = ExtrasOf<'page/guide/customerHomeInfo'>

async function openCentre(extrasobj: Extras = { cusid: 600, cusType: '6' }) {
  const app = await startTestApp()
  await signInAs('seller')
  const page = await app.open({ view: 'page/guide/customerHomeInfo', extrasobj })
  // The sections for tags and profession have buttons with the same names, such as 编辑. Searching
  // within the group around a title keeps them apart.
  const sectionOf = async (title: string) =>
    within((await page.findByText(title)).closest<HTMLElement>('.van-cell-group')!)
  async function tap(section: Awaited<ReturnType<typeof sectionOf>>, ...names: string[]) {
    // Waits for each button before it clicks, so a list of names may go through several states of
    // the editor. Names must match in full: 别墅 adds the tag, 删除别墅 removes it.
    for (const name of names) await app.user.click(await section.findByRole('button', { name }))
  }
  return { ...app, page, sectionOf, tap }
}

const label = '/app/user/customer/update/label'
const profession = '/app/user/customer/update/profession'
/**
 * The fields that both kinds of change send about the seller. All values arrive as text.
 */
const changes = { userId: '100', identityType: '0', isAppSource: 'true' }

test('a seller changes the tags of a customer', async () => {
  const { sectionOf, tap, user, sent } = await openCentre()
  const tags = await sectionOf('Ta的标签')
  // Finishing without a change sends nothing.
  await tap(tags, '编辑', '完成')
  expect(sent(label)).toEqual([])

  await tap(tags, '编辑', '别墅')
  expect(toasts.at(-1)?.text).toBe('您选择的标签“别墅”已存在，请换一个吧！')
  await tap(tags, '确定')
  expect(toasts.at(-1)?.text).toBe('请您输入的标签！')
  await tap(tags, '删除别墅', '爱环保')
  // Tags are saved as one text with commas between them, so a comma within a tag would split it.
  // The comma and the space are dropped: `急, 单` becomes 急单.
  await user.type(tags.getByPlaceholderText('请输入标签（不超过6个字）'), '急, 单')
  // With a text in the field, 确定 adds the tag and saves at once; 完成 is not needed.
  await tap(tags, '确定')
  await tags.findByRole('button', { name: '编辑' })
  // The customer had 老客户 and 别墅. The second was removed, then 爱环保 and 急单 were added at the end.
  // His kind `6` is sent as `HY`.
  expect(sent(label)).toEqual([{ ...changes, cusId: '600', cusType: 'HY', label: '老客户,爱环保,急单' }])
  expect(tags.getByText('急单')).toBeTruthy()
})

test('a customer has eight tags at most', async () => {
  const { sectionOf, tap, user, sent, world } = await openCentre({ cusid: 4007, cusType: '6' })
  const tags = await sectionOf('Ta的标签')
  // He has no tags yet, so this text stands in place of 编辑. Four proposed tags are chosen but not
  // saved here.
  await tap(tags, '为Ta添加标签吧！', '老客户', '爱环保', '别墅', '二次装修')
  for (const tag of ['一', '二', '三', '四']) {
    await user.type(tags.getByPlaceholderText('请输入标签（不超过6个字）'), tag)
    // 确定 saves and 编辑 opens the editor again. The first round saves five tags, the fourth saves
    // eight.
    await tap(tags, '确定', '编辑')
  }
  // The field is empty now, but the message is about the limit: that is checked before the missing
  // text.
  await tap(tags, '确定')
  expect(toasts.at(-1)?.text).toBe('标签数量不能超过8个哦！')
  expect(sent(label)).toHaveLength(4)
  expect(findCustomer(world, 4007, '6').cusLabel).toBe('老客户,爱环保,别墅,二次装修,一,二,三,四')
})

test('a tag that a colleague has given him meanwhile stays; together they are eight at most', async () => {
  const { sectionOf, tap, world } = await openCentre()
  const customer = findCustomer(world, 600, '6')
  const tags = await sectionOf('Ta的标签')
  await tap(tags, '编辑', '删除别墅', '爱环保')
  // The colleague's tags go straight into the backend, and the page does not know of them. They
  // are eight already, including 别墅, which the user has just removed on his screen.
  customer.cusLabel = '老客户,别墅,欠款慎赊,一,二,三,四,五'
  // Saving reads the record again first. If that fails, no tags have been sent, so the user gets a
  // message and no question about a lost confirmation.
  world.answer('/app/user/homeSalas', { status: 504 })
  await tap(tags, '完成')
  await vi.waitFor(() => expect(toasts.at(-1)?.text).toMatch('504'))
  expect(questions).toEqual([])
  // The user's changes are applied to the colleague's list: eight less 别墅, plus 爱环保 and 二次装修,
  // makes nine. The save is refused, and the editor now shows the colleague's tags as well.
  await tap(tags, '二次装修', '完成')
  await tags.findByText('欠款慎赊')
  expect(toasts.at(-1)?.text).toBe('标签数量不能超过8个哦！')
  // Without 二次装修 there are eight, which is allowed. The last 编辑 waits until the save is done.
  await tap(tags, '删除二次装修', '完成', '编辑')
  expect(customer.cusLabel).toBe('老客户,爱环保,欠款慎赊,一,二,三,四,五')
})

test('what was changed stays until it is known to be saved, or refused', async () => {
  const { sectionOf, tap, world } = await openCentre()
  const tags = await sectionOf('Ta的标签')
  await tap(tags, '编辑', '删除别墅')
  // With status 503 it is unknown whether the tags were saved. The editor stays open with the
  // change, so the removed tag must not come back.
  world.answer(label, { status: 503 })
  await tap(tags, '完成')
  expect(await readAlert()).toContain('没有收到服务器的确认')
  expect(tags.queryByRole('button', { name: '删除别墅' })).toBeNull()

  // An answer with a code of -1 is a clear refusal, so here the page returns to the saved tags.
  world.answer(label, { body: { code: -1 } })
  await tap(tags, '完成')
  await tags.findByText('别墅')
  expect(toasts.at(-1)?.text).toBe('标签更新失败！')

  await tap(tags, '编辑', '删除别墅')
  world.answer(label, { status: 503 })
  // The server saved the tags, but its answer was lost.
  const customer = findCustomer(world, 600, '6')
  customer.cusLabel = '老客户'
  await tap(tags, '完成')
  await readAlert()
  // Compared with the tags that were loaded at first, adding 别墅 changes nothing. It must still be
  // sent, because the server holds 老客户 alone by now.
  await tap(tags, '别墅', '完成')
  await tags.findByRole('button', { name: '编辑' })
  expect(customer.cusLabel).toBe('老客户,别墅')
})

test('a tag whose saving got no answer can be taken off again', async () => {
  const { sectionOf, tap, world } = await openCentre()
  const customer = findCustomer(world, 600, '6')
  const tags = await sectionOf('Ta的标签')
  await tap(tags, '编辑', '二次装修')
  const reconnect = loseAnswersOf(label)
  // The empty answer lets the first read of the record through, the one before saving. The next
  // read gets 504, so the page cannot find out whether the tag was saved.
  for (const answer of [{}, { status: 504 }]) world.answer('/app/user/homeSalas', answer)
  await tap(tags, '完成')
  await readAlert()
  reconnect()
  expect(customer.cusLabel).toBe('老客户,别墅,二次装修')
  // The tag was saved although the page got no answer. Taking it off leads back to the tags known
  // at first, and yet has to reach the server.
  await tap(tags, '删除二次装修', '完成')
  await vi.waitFor(() => expect(customer.cusLabel).toBe('老客户,别墅'))
})

test('a member has one profession of those that the server names', async () => {
  const { sectionOf, tap, sent, world } = await openCentre()
  const section = await sectionOf('Ta的身份')
  // Refuses the list of professions once. After 完成 and 编辑 it is asked for again, and 工长 can be
  // chosen.
  world.answer('/app/customer/get/customerProfession', { body: { code: -1 } })
  await tap(section, '编辑')
  await section.findByText('没有找到身份信息哦！')
  expect(toasts.at(-1)?.text).toBe('无身份信息，请咨询客服！')

  await tap(section, '完成', '编辑', '工长')
  expect(toasts.at(-1)?.text).toBe('只能添加一个身份哦！')
  await tap(section, '删除业主', '工长', '完成')
  // Removing the one profession is saved, too, as two empty texts.
  await tap(section, '编辑', '删除工长', '完成')
  await section.findByText('为Ta添加身份吧！')
  const ofCustomer = { ...changes, cusId: '600', cusType: 'HY' }
  expect(sent(profession)).toEqual([
    { ...ofCustomer, profession: '3', professionDesc: '工长' },
    { ...ofCustomer, profession: '', professionDesc: '' },
  ])
})

test('a decoration company is one of two kinds', async () => {
  const { sectionOf, tap, sent } = await openCentre({ cusid: 30001, cusType: '2' })
  const section = await sectionOf('Ta的身份')
  await tap(section, '编辑', '删除装饰公司', '设计师工作室', '完成')
  await section.findByRole('button', { name: '编辑' })
  // The two kinds of company are known to the page, so the server is not asked for professions.
  expect(sent('/app/customer/get/customerProfession')).toEqual([])
  expect(sent(profession)).toMatchObject([{ cusType: 'XZ', profession: 'SJSGZS' }])
})

// The columns are the type, the page version, the kind and the result. A missing type or a
// membership refuses on every version. 装饰公司 of kind `2` is refused on the centre page but allowed
// on the older one, which does not look at small firms.
test.each<[string | undefined, CustomerPageVersion, CustomerKind, boolean]>([
  ['零售', 'centre', '6', true],
  ['会员', 'centre', '6', false],
  ['专供会员', 'older', '6', false],
  [undefined, 'older', '6', false],
  ['装饰公司', 'centre', '2', false],
  ['装饰公司', 'older', '2', true],
  ['家装公司', 'purchases', '21', true],
])('a customer of type %s may become a member (%s, %s): %s', (customerType, version, kind, expected) => {
  expect(mayBecomeMember({ customerType }, { version, kind })).toBe(expected)
})

test('a retail customer of the book becomes a member with the code that he was sent', async () => {
  // The row has no `acctId`, which is why the dialog asks for a code.
  const cusInfo = { cusId: 4002, empId: 100 }
  const { page, user, sent } = await openCentre({ cusid: 4002, cusType: '6', cusInfo })
  const confirm = async (code: string) => {
    await user.click(await page.findByText('转为会员'))
    const dialog = await inView('qdrCustomInputAlertView')
    await user.click(await dialog.findByText('获取验证码'))
    await vi.waitFor(() => expect(toasts.at(-1)?.text).toBe('验证码已发送'))
    // An empty `code` stands for the one that was really sent, which is known only after the tap
    // on 获取验证码.
    await user.type(dialog.getByPlaceholderText('输入验证码'), code || (await lastCode()))
    await user.click(dialog.getByText('确认'))
  }
  await confirm('000')
  await vi.waitFor(() => expect(toasts.at(-1)?.text).toContain('验证码错误'))
  await confirm('')
  await page.findByText('会员')
  expect(page.queryByText('转为会员')).toBeNull()
  // Index 1 is the second attempt; the first was sent with `000` and refused.
  expect(sent('/app/customer/update/type')[1]).toEqual({
    userId: '4002',
    identityType: '6',
    mobileCode: await lastCode(),
  })
})

test('a large company becomes a member as what it is', async () => {
  const { page, user, sent } = await openCentre({ cusid: 30002, cusType: '21' })
  await user.click(await page.findByText('转为会员'))
  await user.click(await (await inView('qdrCustomInputAlertView')).findByText('确认'))
  await vi.waitFor(() => expect(toasts.at(-1)?.text).toBe('修改成功'))
  // Opened without a row of the book, so no code is needed. Both kinds of company are sent as `2`,
  // not the `21` of this one.
  expect(sent('/app/customer/update/type')).toEqual([{ userId: '30002', identityType: '2' }])
})

/**
 * The form in which the server sends a day. Months count from 1: 3 is shown as 03.
 */
const day = (year: number, monthValue: number, dayOfMonth: number) => ({ year, monthValue, dayOfMonth })
const none = {
  attribute1: null,
  attribute2: null,
  attribute3: null,
  attribute4: null,
  startTime: null,
  endTime: null,
}

// A missing start is shown as a dash, and an end is added behind a tilde. With a start alone,
// there is no tilde.
test.each([
  [none, ['（未上传身份证）', '还没有提交营业执照信息！', '还没有提交合同文件信息！'], '-'],
  [
    { ...none, attribute4: 'https://a/b.png', endTime: day(2027, 3, 5) },
    ['（已上传身份证）'],
    '- ~ 2027-03-05',
  ],
  [
    { ...none, startTime: day(2026, 12, 1), salesManagerName: '何经理', attribute5: 'HT1' },
    ['（签订人：何经理）', 'HT1'],
    '2026-12-01',
  ],
])('papers of a company: %o', async (content, texts, validity) => {
  const app = await startTestApp()
  await signInAs('seller')
  app.world.answer('/app/user/homeSalas', { body: { code: 0, content: { name: '晨光', ...content } } })
  const page = await app.open({
    view: 'page/guide/customerHomeInfo',
    extrasobj: { cusid: 30001, cusType: '2' },
  })
  for (const text of texts) await page.findByText(text)
  // Reads the value next to its label, since a dash alone would not tell which field it belongs
  // to.
  expect(page.getByText('合同有效期').nextElementSibling?.textContent).toBe(validity)
})
