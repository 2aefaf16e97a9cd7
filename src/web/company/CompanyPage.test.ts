/*
 * Uses the recruiting page as a reader would: he turns the slides, hears the music, applies for a
 * job and copies the e-mail address. Slides are turned by calling what the test setup has recorded
 * for each section, and applications go to the simulated back-end in `app`. `fillIn` completes the
 * form with the help of `submit` and `chooseCity`, and the test that sends applications builds on
 * that.
 */
import { fireEvent } from '@testing-library/dom'
import { h } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { startTestApp } from '../../../test/app'
import { observed } from '../../../test/setup'
import { findInOutbox } from '../../../test/sign-in'
import { openWebPage } from '../../../test/web-page'
import { emptyJobApplication, jobApplicationProblem, type HiringCompany } from './application'
import CompanyPage from './CompanyPage.vue'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  // The page reopens where the reader left it, so a place kept from one test would change where
  // the next one starts.
  sessionStorage.clear()
  app = await startTestApp()
})

const open = (companyName: HiringCompany = '集团', name = 'qdrhr') =>
  openWebPage(() => h(CompanyPage, { companyName, lastButOne: 'other.jpg' }), `/productPromotion/${name}`)

const slides = () => Array.from(document.querySelectorAll('section'))
/**
 * Slides are counted from 1 and the array from 0: slide 15 is `slides()[14]`.
 */
const turnTo = (number: number) => observed.get(slides()[number - 1]!)!()

test('pictures load as the reader nears them, and the page opens again where he was', async () => {
  const page = open()
  const pictures = () => page.queryAllByAltText(/第.*页/).map(picture => picture.getAttribute('alt'))
  turnTo(1)
  // A neighbouring picture loads along with the current one: 2 with 1, and 14 with 15. By then 1
  // and 2 have been dropped again.
  await vi.waitFor(() => expect(pictures()).toEqual(['第1页', '第2页']))
  page.getByAltText('向上滑动')
  turnTo(15)
  await vi.waitFor(() => expect(pictures()).toEqual(['第14页', '第15页']))
  expect(page.getByAltText<HTMLImageElement>('第14页').src).toMatch(/\/other.jpg$/)
  expect(page.queryByAltText('向上滑动')).toBeNull()

  fireEvent.error(page.getByAltText('第15页'))
  // The text appears some time after the error event, so the click is repeated until there is
  // something to click.
  await vi.waitFor(() => fireEvent.click(page.getByText('加载失败，点击刷新')))
  await page.findByAltText('第15页')

  const scroll = vi.spyOn(Element.prototype, 'scrollIntoView')
  open()
  expect(scroll.mock.contexts).toEqual([slides()[14]])
  // The place of one page must not carry over to another, which starts at its first slide.
  open('分公司', 'qdrcompany')
  expect(scroll.mock.contexts[1]).toBe(slides()[0])
})

test('the first touch starts the music, unless the reader has chosen himself', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  const page = open()
  const button = page.getByRole('button', { name: '背景音乐' })
  const tap = async (element: Element) => {
    // A tap is a touch followed by a click. If the touch on the button started the music by
    // itself, the click would stop it again at once.
    fireEvent.touchEnd(element)
    fireEvent.click(element)
    // Lets the promise of `play` settle and the button be redrawn before its state is read.
    await new Promise(resolve => setTimeout(resolve))
    return button.getAttribute('aria-pressed')
  }
  expect(await tap(button)).toBe('true')
  expect(await tap(button)).toBe('false')
  // The reader has switched the music off himself, so a touch elsewhere must not start it again.
  expect(await tap(slides()[0]!)).toBe('false')
  expect([play.mock.calls.length, pause.mock.calls.length]).toEqual([1, 1])

  open()
  // Browsers reject `play` with this name when they don't allow sound yet. The rejection holds for
  // one call, and the next touch must try again.
  play.mockRejectedValueOnce(Object.assign(new Error(), { name: 'NotAllowedError' }))
  const state = () => document.querySelector('[aria-label=背景音乐]')!.getAttribute('aria-pressed')
  await tap(slides()[0]!)
  expect(state()).toBe('false')
  await tap(slides()[0]!)
  expect(state()).toBe('true')
})

test.each([
  ['13800000001', true],
  ['12800000001', false],
  ['138 0000 00', false],
  ['1380000000a', false],
])('the phone number %s is right: %s', (mobile, isRight) => {
  // Everything checked before the phone number is filled in and the sex is still empty, so a right
  // number moves the message on to the sex. Without its spaces, '138 0000 00' has just 9 of the 11
  // digits.
  const application = { ...emptyJobApplication(), workIntention: '店经理', name: '李 四', mobile }
  expect(jobApplicationProblem(application)).toBe(isRight ? '请选择性别' : '请输入正确的手机号码')
})

const path = '/rest/productPromotion/add'

const inputOf = (page: ReturnType<typeof open>, label: string) =>
  page.getByText(label).closest('.van-field')!.querySelector('input')!

/** Fills in the whole form. Before each step, the form must name the next missing entry. */
async function fillIn(page: ReturnType<typeof open>) {
  const { user } = app
  const enter = (label: string, text: string) => user.type(inputOf(page, label), text)
  const choose = async (label: string, option: string) => {
    await user.click(inputOf(page, label))
    await user.click(await page.findByRole('button', { name: option }))
  }
  // The phone number typed here has twelve digits, 138000000019, and the request must contain
  // 13800000001. `withoutSpaces` doesn't shorten it, so the field has to.
  const steps: [missing: string, step: () => Promise<void>][] = [
    ['请选择意向工作岗位', () => choose('意向工作岗位', '店经理')],
    ['请输入姓名', () => enter('姓名', ' 欧阳 小明')],
    ['请输入正确的手机号码', () => enter('电话', '138 0000 00019')],
    ['请选择性别', () => choose('性别', '女')],
    ['请选择出生日期', () => enter('出生日期', '2000-02-03')],
    ['请选择最高学历', () => choose('最高学历', '大专')],
    ['请选择毕业时间', () => enter('毕业时间', '2022-07-01')],
    ['请选择期望工作城市', () => chooseCity(page)],
    [
      '请选择上传的简历！',
      () => user.upload(document.querySelector('[type=file]')!, new File(['12345'], '简历.pdf')),
    ],
  ]
  await user.click(page.getByText('投递简历'))
  await page.findByText('长期招聘岗位')
  // The steps must keep the order of `missingFieldTexts`, with the file last, because
  // `jobApplicationProblem` names the first gap it finds.
  for (const [missing, step] of steps) {
    await submit(page, missing)
    await step()
  }
}

async function submit(page: ReturnType<typeof open>, answer: string | RegExp) {
  await app.user.click(page.getByRole('button', { name: '提交' }))
  await page.findByText(answer)
  await app.user.click(page.getByRole('button', { name: '确认' }))
  // The old dialog must be gone, or the next call could find its 确认 button instead of the new one.
  await vi.waitFor(() => expect(page.queryByRole('button', { name: '确认' })).toBeNull())
}

/** Chooses a whole region, cancels the choice of a city, then opens the sheet again and confirms the city. */
async function chooseCity(page: ReturnType<typeof open>) {
  const { user } = app
  const field = inputOf(page, '期望工作城市')
  await user.click(field)
  await user.click(await page.findByText('自贡'))
  await user.click(page.getByText('陕西及地级市'))
  await user.click(page.getByText('确定'))
  expect(field.value).toBe('陕西及地级市')
  await user.click(field)
  await user.click(page.getByText('汉中'))
  await user.click(page.getByText('取消'))
  expect(field.value).toBe('陕西及地级市')
  // Cancelling left the field alone, but the sheet still has 汉中 chosen, so confirming without a
  // new choice takes it over.
  await user.click(field)
  await user.click(page.getByText('确定'))
  expect(field.value).toBe('汉中')
}

test('an application reports success once it has arrived, and keeps its values', async () => {
  const page = open('分公司')
  await fillIn(page)
  // A 500 leaves open whether the application was stored, and the message admits that, while a 404
  // is a plain failure. The last answer has status 200 but code 1, so the server's own message is
  // shown.
  const failures = [
    [{ status: 500 }, /申请可能已经送达/],
    [{ status: 404 }, '提交失败，请重试！'],
    [{ body: { code: 1, message: '暂停招聘' } }, '暂停招聘'],
  ] as const
  for (const [answer, words] of failures) {
    app.world.answer(path, answer)
    await submit(page, words)
    // Throws if the button is missing: after a failure the form must be ready to send again.
    page.getByRole('button', { name: '提交' })
  }
  app.world.log.splice(0)

  // The answer is held back until `answer()` is called. Meanwhile the second click of the double
  // click must not send another application.
  const answer = app.world.answer(path, { delay: Infinity })
  const button = page.getByRole('button', { name: '提交' })
  await app.user.dblClick(button)
  await page.findByText('提交中...')
  answer()
  await page.findByText('提交成功！')
  await vi.waitFor(() => expect(page.queryByRole('button', { name: '提交' })).toBeNull())
  // Entries are compared instead of objects because `toEqual` ignores the order of an object's
  // keys, and the order of the fields matters here.
  expect(app.sent(path).map(Object.entries)).toEqual([
    [
      ['companyName', '分公司'],
      ['workIntention', '店经理'],
      ['name', '欧阳小明'],
      ['mobile', '13800000001'],
      ['sex', '女'],
      ['birthday', '2000-02-03'],
      ['education', '大专'],
      ['graduationTime', '2022-07-01'],
      ['expectedWorkingCity', '汉中'],
    ],
  ])
  // The file isn't among the fields compared above, so its arrival is checked here. Its content
  // '12345' makes the five bytes.
  await findInOutbox(/附件 简历.pdf，5 字节/)

  await app.user.click(page.getByText('投递简历'))
  await submit(page, '提交成功！')
  // Nothing was entered again, so equal requests prove that the form has kept its values.
  expect(app.sent(path)[1]).toEqual(app.sent(path)[0])
})

test('the e-mail address is copied, or ready to be copied by hand', async () => {
  let copied = ''
  // Takes whatever is selected at the time of the call, so the page must select the address before
  // it gives the command.
  const copy = vi.fn(() => Boolean((copied = String(getSelection()))))
  Object.assign(document, { execCommand: copy })
  const page = open()
  await app.user.click(page.getByText('投递简历'))
  await app.user.click(await page.findByText(/邮箱：/))
  await page.findByText('已为您复制邮箱地址！')
  expect(copied).toBe('hr@example.com')
  copy.mockReturnValue(false)
  await app.user.click(page.getByText(/邮箱：/))
  await page.findByText('请长按复制邮箱地址：hr@example.com')
})
