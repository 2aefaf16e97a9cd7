/*
 * Drives the application form in a running test app against a simulated server, `world`. Each test
 * fills in the form, submits it, and compares the alerts and questions on screen with the requests
 * that `sent` recorded for each path. `start` opens a new app with the form and returns the
 * helpers that the tests share. A reply set with `world.answer` serves one request; after that the
 * simulated server answers by itself again, and the tests about repeated submissions build on
 * this.
 */
import { expect, test } from 'vitest'
import { decorationCompanies } from '../../../backend/company/decoration-companies'
import { readAlert, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { isAcceptedEmail } from './application'

const inspection = '/app/customer/rest/subDesignerSharonOpinion/inspection'
const application = '/app/customer/rest/subDesignerSharonOpinion'
const registration = '/app/store/registryOfCashZS'
const search = '/app/customer/findEmpAndStore'

const created = '系统已自动创建装饰公司和下单人帐号！'
const thanks = '您已提交成功，感谢您的支持！'

async function start() {
  const app = await startTestApp()
  await signInAs('head')
  const { user } = app
  const page = await app.open({ view: 'page/other/qdrDesginOpinionInfo' })
  await page.findByText('公司信息')
  const field = (hint: string) => page.getByPlaceholderText<HTMLInputElement>(hint)
  const choose = async (name: string) => user.click(page.getByRole('radio', { name }))
  // Clears the field first, so that a second call replaces the text and doesn't add to it.
  async function type(hint: string, text: string) {
    await user.clear(field(hint))
    await user.type(field(hint), text)
  }

  return {
    ...app,
    page,
    field,
    choose,
    type,
    submit: () => user.click(page.getByRole('button', { name: '提交' })),
    answer: async (name: string) => user.click(await screen.findByRole('button', { name })),
    // Fills in everything that a submission without a trial needs. The keys are the placeholders
    // of the fields, so a test can replace one entry by its hint, as with `输入订单人手机号`.
    async fill(fields: Record<string, string> = {}) {
      await choose('装饰公司')
      const entries = {
        输入公司名称: '明日装饰',
        输入公司地址: '成都市 锦江区1号',
        输入负责人姓名: '方明',
        手机或固定电话: '028-86660001',
        输入订单人姓名: '方圆',
        输入订单人手机号: '13511112222',
        ...fields,
      }
      for (const [hint, text] of Object.entries(entries)) await type(hint, text)
      await choose('老板')
      await choose('不试用')
      // A typed name alone isn't enough: the click on the found phone number chooses the manager,
      // and with him comes the store, without which the form isn't sent.
      await type('输入姓名查找', '唐敏')
      await user.click(await page.findByText('13900001201'))
    },
  }
}

test.each([
  ['li.ming@quendry.com.cn', true],
  ['Li@qq.com', true],
  ['li.Ming@qq.com', false],
  ['li@QQ.com', false],
  ['li@q.com', false],
  ['li@qq', false],
  ['li@qq,com', false],
  ['li@ming@qq.com', false],
  ['.li@qq.com', false],
  [`${'a'.repeat(200)}@${'b-'.repeat(20_000)}`, false],
])('whether an account can go to %.30s: %s', (address, isFine) =>
  expect(isAcceptedEmail(address)).toBe(isFine),
)

// Submits too early several times. Each time the form names the first problem in the order of the
// checks, and the later ones wait.
test('a new company gets its account and is thanked; the next one finds the form empty', async () => {
  const { page, field, choose, type, submit, fill, sent, world } = await start()
  await submit()
  await screen.findByText('请选择身份类型！')
  await fill({ 输入订单人手机号: '1351111222' })
  expect(page.getByDisplayValue('高新旗舰店')).toBeTruthy()
  await submit()
  await screen.findByText('请您输入有效的APP下货品订单人电话！')
  // Has 11 digits once the spaces are removed, so it passes the length check that the 10 digits
  // before it failed.
  await type('输入订单人手机号', '135 1111 2222')
  await choose('同意试用')
  await type('输入玩家使用者姓名', '方圆')
  await type('输入邮箱地址', 'fang@QQ.com')
  await submit()
  await screen.findByText('请您输入有效的邮箱地址！')
  // The form's own checks come before the first request: so far the server hasn't been asked
  // anything.
  expect(sent(inspection)).toEqual([])

  await type('输入邮箱地址', 'fang@qq.com')
  await submit()
  expect(await readAlert()).toBe(created)
  expect(await readAlert()).toBe(thanks)
  // The values are compared as text, as they were sent: `true` as 'true' and the number of the
  // manager as '1201'. The address and the phone have lost the spaces that were typed.
  const record = {
    identityType: '装饰公司',
    isParticipate: 'true',
    companyName: '明日装饰',
    companyAddress: '成都市锦江区1号',
    headName: '方明',
    headMobile: '028-86660001',
    customerManager: '唐敏',
    customerManagerMobile: '13900001201',
    customerManagerId: '1201',
    storeId: '301',
    storeName: '高新旗舰店',
    orderPeopleName: '方圆',
    orderPeopleMobile: '13511112222',
    orderPeopleType: '老板',
    isTrial: 'true',
    accountName: '方圆',
    email: 'fang@qq.com',
    isTrialAgreement: 'true',
  }
  expect([inspection, registration, application].map(sent)).toEqual([[record], [record], [record]])
  expect(decorationCompanies(world).at(-1)?.storeName).toBe('明日装饰')
  expect(field('输入公司名称').value).toBe('')
  await submit()
  await screen.findByText('请选择身份类型！')
  // The person who places orders can sign in with the phone number from the form, so the
  // registration has created the account along with the company.
  expect(await signInAs('13511112222')).toMatchObject({ name: '方圆', storeName: '明日装饰' })
})

test('what belongs to a customer manager goes with him, and a late answer offers nobody after the choice', async () => {
  const { page, field, type, user, submit, fill, sent, world } = await start()
  await fill()
  // Typing a name again drops the manager chosen in `fill`, and his phone and store with him.
  // Otherwise the new name would be sent with the old manager's number.
  await type('输入姓名查找', '罗')
  expect(field('或输入电话查找').value).toBe('')
  expect(page.queryByDisplayValue('高新旗舰店')).toBeNull()
  await type('或输入电话查找', '1390000')
  await submit()
  await screen.findByText('门店信息为空，请选择对应的客户经理以填充门店名称！')

  await type('输入姓名查找', '某某')
  await page.findByText(/^没有找到/)
  await type('输入姓名查找', '罗')
  const match = await page.findByText('罗浩')
  // Holds the next search answer back until `answerLate` is called. Meanwhile the match from the
  // earlier search is still on screen and can be chosen.
  const answerLate = world.answer(search, { delay: Infinity })
  await user.type(field('输入姓名查找'), '浩')
  await user.click(match)
  answerLate()
  await submit()
  expect(await readAlert()).toBe(created)
  // The late answer mustn't open the list of matches again after the choice.
  expect(page.queryByText('罗浩')).toBeNull()
  expect(sent(registration)[0]).toMatchObject({ customerManager: '罗浩', customerManagerId: '1202' })
})

test('who applies for a known company corrects it; of two requests only the refused one is sent again', async () => {
  const { field, type, submit, answer, fill, sent } = await start()
  await fill({ 输入公司名称: '青禾装饰', 手机或固定电话: '13900000102' })
  await submit()
  await screen.findByText('公司名称已存在，是否需要修改？')
  await answer('修改')
  expect(document.activeElement).toBe(field('输入公司名称'))

  // A new company name makes the submission forget the earlier results, so the server inspects the
  // application again. Now it knows the phone of the head.
  await type('输入公司名称', '青禾空间')
  await submit()
  await screen.findByText('负责人电话已存在，是否需要修改？')
  await answer('继续提交')
  const report = await readAlert()
  expect(report).toMatch('创建失败：负责人电话已注册其他帐号')
  expect(report).toMatch('申请书提交成功')
  expect(field('输入公司名称').value).toBe('青禾空间')

  // The name stays the same, so the result of each step is remembered. Just the refused
  // registration is left, and it goes out without another inspection: 2 inspections, 2
  // registrations, 1 application.
  await type('手机或固定电话', '13511113333')
  await submit()
  expect(await readAlert()).toBe(created)
  expect(await readAlert()).toBe(thanks)
  expect([inspection, registration, application].map(path => sent(path).length)).toEqual([2, 2, 1])
})

test('who orders for a known company only files the application, whatever form the reply’s number has', async () => {
  const { submit, fill, sent, world } = await start()
  await fill()
  // The 4 comes as text here. It has to be turned into a number to count as "company known", which
  // leaves the application as the one step to send.
  world.answer(inspection, { body: { code: -1, content: '4' } })
  await submit()
  expect(await readAlert()).toBe(thanks)
  expect([registration, application].map(path => sent(path).length)).toEqual([0, 1])
})

test('an application without an answer is not sent again unasked, nor an account created that exists', async () => {
  const { submit, answer, fill, sent, world } = await start()
  await fill()
  world.answer(application, { status: 504 })
  await submit()
  // `[^]*` also matches the line break between the texts of the two steps.
  expect(await readAlert()).toMatch(/创建成功[^]*申请书提交没有收到服务器的确认/)

  await submit()
  await screen.findByText('该公司的申请书上次可能已经提交成功，确定再次提交吗？')
  // Refusing the question stops the submission before the request, so the count stays at 1.
  await answer('取消')
  expect(sent(application)).toHaveLength(1)
  await submit()
  await answer('再次提交')
  // The message about a created account doesn't come again, because the registration wasn't among
  // the steps sent this time.
  expect(await readAlert()).toBe(thanks)
  expect([registration, application].map(path => sent(path).length)).toEqual([1, 2])
})
