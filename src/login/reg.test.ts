/*
 * Tests how a new member registers, from the checks of the form to the login that follows.
 * `openForm` starts the app at the form and returns helpers that fill it in, and `world` supplies
 * or withholds the server's answers. Many tests end by checking what was sent to `/registryOfTwo`,
 * because a member must be registered once only, even if an answer is lost and the user taps
 * again. The last part covers the signed agreement on promoting the stores.
 */
import { waitFor } from '@testing-library/dom'
import { describe, expect, test, vi } from 'vitest'
import { inView, screen, startTestApp } from '../../test/app'
import { loseAnswersOf } from '../../test/lost-answer'
import { lastCode, signInAs } from '../../test/sign-in'
import { isShown } from '@/core/app/hidden'
import { getToken } from '@/core/server/request'
import { renewToken } from '@/core/user/sign-in'
import { currentUser } from '@/core/user'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, findView, replyAndClose, viewStack } from '@/platform/views'

type Form = Awaited<ReturnType<typeof inView>>

/**
 * `extrasobj` is what the caller of the form hands over, such as a phone number or an identity
 * from WeChat.
 */
async function openForm(extrasobj = {}) {
  const app = await startTestApp()
  const form = await app.open({ view: 'reg', extrasobj })
  const tap = async (name: string | RegExp, role = 'button', where: Form = form) =>
    app.user.click(await where.findByRole(role, { name }))
  const write = async (field: string, text: string) => {
    const input = await form.findByPlaceholderText(field)
    await app.user.clear(input)
    await app.user.type(input, text)
  }
  // The options appear outside the form, so they are looked up on the whole screen.
  const choose = async (field: string, option: string) => {
    await app.user.click(form.getByPlaceholderText(field))
    await tap(option, 'button', screen)
  }
  return {
    ...app,
    form,
    tap,
    write,
    choose,
    value: (field: string) => form.getByPlaceholderText<HTMLInputElement>(field).value,
    // The countdown shows that the code was sent, so `lastCode` is read only after it.
    async verifyPhone(phone: string) {
      await write('请输入手机号', phone)
      await tap('获取验证码')
      await form.findByText('倒计时60s')
      await write('请输入验证码', await lastCode())
    },
    // Leaves out the phone number and the manager, which the tests vary. The space in the name is
    // deliberate input: the server must get 王小美.
    async fillIn() {
      await write('请输入姓名', '王 小美')
      await choose('请选择城市', '成都市')
      await choose('请选择身份', '业主')
      await tap(/用户注册协议/, 'checkbox')
    },
    /** Taps 注册 and waits until the user reads this message. */
    async submit(answer: string) {
      await tap('注册')
      await waitFor(() => expect(toasts[0]?.text).toBe(answer))
    },
  }
}

/**
 * The views must all be closed, and a renewed token shows that the new login can go on.
 */
const expectSignedIn = async (name: string) => {
  await waitFor(() => expect(currentUser()?.name).toBe(name))
  expect(viewStack).toEqual([])
  expect(await renewToken()).toBe(true)
}

test('a new member names his customer manager and is signed in', async () => {
  const { write, verifyPhone, fillIn, submit, sent } = await openForm({ phone: '13700000001' })
  // On an empty form the agreement is the first thing asked for.
  await submit('请勾选注册协议！')
  await fillIn()
  await submit('请输入正确的验证码')
  await verifyPhone('13700000001')
  // A code counts only for the number it was sent to, so changing the number demands a new one.
  await write('请输入手机号', '13700000002')
  await submit('请重新获取验证码')
  await verifyPhone('13700000002')
  // These are 11 Chinese characters where 5 are allowed.
  await write('请输入姓名', '一二三四五六七八九十一')
  await submit('姓名最多输入5个汉字或者10个字母')
  await write('请输入姓名', '王 小美')
  await write('请输入客户经理手机号', '13900000100')
  await submit('绑定成功！')
  await expectSignedIn('王小美')
  // `toMatchObject` also compares the length of the list, so exactly one registration was sent.
  // Without an identity from WeChat, `openId` is made of the final phone number, an underscore and
  // 13 digits.
  expect(sent('/app/customer/registryOfTwo')).toMatchObject([
    {
      phone: '13700000002',
      openId: expect.stringMatching(/^13700000002_\d{13}$/),
      name: '王小美',
      cityId: '1',
      profession: '1',
      guidePhone: '13900000100',
      type: 'SELLER',
      sex: '',
    },
  ])
})

// Once the number is verified, the server's data fill in name, city and manager. The manager can't
// be edited then.
test('what the stores know of a number is filled in, and goes with the number', async () => {
  const { verifyPhone, value, form, submit, tap, sent, choose, world } = await openForm()
  await verifyPhone('13800004001')
  await waitFor(() => expect(value('请输入姓名')).toBe('王女士'))
  expect([value('请选择城市'), value('请输入客户经理手机号')]).toEqual(['成都市', '13900000100'])
  expect(form.getByPlaceholderText<HTMLInputElement>('请输入客户经理手机号').readOnly).toBe(true)

  // With the answer held back, the fields must be empty already: they may not show the former
  // person's data under a new number.
  const answer = world.answer('/app/customer/get/customer/info', { delay: Infinity })
  await verifyPhone('13700000003')
  expect(['请输入姓名', '请选择城市', '请输入客户经理手机号'].map(value)).toEqual(['', '', ''])
  answer()

  const known = { name: '王女士', salesPhone: '13900000100', cityId: 1, customerProfession: 99 }
  world.answer('/app/customer/get/customer/info', { body: { code: 0, content: known } })
  await verifyPhone('13800004001')
  await waitFor(() => expect(value('请输入姓名')).toBe('王女士'))
  await tap(/用户注册协议/, 'checkbox')
  // The server offers no profession with the code 99.
  await submit('请选择身份')
  await choose('请选择身份', '设计师')
  await submit('绑定成功！')
  expect(sent('/app/customer/registryOfTwo')).toMatchObject([{ guidePhone: '13900000100', profession: '2' }])
  await expectSignedIn('王女士')
})

// The first lookup fails with 502, and verifying the same number again must ask once more. City 2
// is 郑州市 until the scanned manager, id 100, replaces it with his own, 成都市.
test('the stores are asked again after a failure; a scanned manager brings his own city', async () => {
  isShown.invitationScanner = true
  const { verifyPhone, value, world, tap } = await openForm()
  const lookUp = '/app/customer/get/customer/info'
  world.answer(lookUp, { status: 502 })
  world.answer(lookUp, { body: { code: 0, content: { name: '王女士', cityId: 2 } } })
  await verifyPhone('13700000008')
  await verifyPhone('13700000008')
  await waitFor(() => expect([value('请输入姓名'), value('请选择城市')]).toEqual(['王女士', '郑州市']))
  await tap('扫一扫')
  await inView('scanCodeTest')
  replyAndClose(findView('scanCodeTest'), 'http://backstage/qrcode/register/100/SELLER')
  await waitFor(() => expect(value('请选择城市')).toBe('成都市'))
  expect(value('请输入客户经理手机号')).toBe('13900000100')

  // This answer names a manager but no city. The city of the scanned manager must not remain
  // beside him.
  world.answer(lookUp, { body: { code: 0, content: { salesPhone: '13900000101' } } })
  await verifyPhone('13700000009')
  await waitFor(() => expect(value('请输入客户经理手机号')).toBe('13900000101'))
  expect(value('请选择城市')).toBe('')
})

// The form gets an identity from WeChat, so `oNew` is sent as `openId` instead of one made from
// the phone number.
test('the scanned code of a member brings his manager and names him as the referrer', async () => {
  isShown.invitationScanner = true
  const { form, verifyPhone, fillIn, submit, tap, value, sent } = await openForm({
    openid: 'oNew',
    picurl: 'http://picture',
    nick: '小美',
    sex: 2,
  })
  const scan = async (text: string) => {
    await tap('扫一扫')
    await inView('scanCodeTest')
    replyAndClose(findView('scanCodeTest'), text)
  }
  await fillIn()
  // An address of another form is refused with a message, and the form can scan again.
  await scan('http://elsewhere/12')
  await waitFor(() => expect(toasts[0]?.text).toBe('解析二维码信息失败，请咨询客服！'))
  // The quotation marks belong to the scanned text and must do no harm. Id and kind are the last
  // two parts of the address: 600 and `CUSTOMER`.
  await scan('"http://backstage/qrcode/register/600/CUSTOMER"')
  await form.findByText('李业主')
  expect(value('请输入客户经理手机号')).toBe('13900000100')

  await verifyPhone('13700000004')
  await submit('绑定成功！')
  // The referrer decides `type` and `cusId`, although a manager is filled in too. The sex 2 is
  // sent as the text `false`.
  expect(sent('/app/customer/registryOfTwo')).toMatchObject([
    {
      openId: 'oNew',
      picUrl: 'http://picture',
      nickName: '小美',
      sex: 'false',
      type: 'CUSTOMER',
      cusId: '600',
    },
  ])
  await expectSignedIn('王小美')
})

test('a manager of another city is questioned; without one the user can still become a member', async () => {
  const { write, verifyPhone, fillIn, tap, choose, sent } = await openForm()
  await verifyPhone('13700000005')
  await fillIn()
  await choose('请选择城市', '郑州市')
  await write('请输入客户经理手机号', '13900000100')
  // Both warnings end in the same words, so the helper adds them. The outcome `no` stops before
  // anything is sent, while `yes` registers the user without the manager, as `CUSTOMER`.
  const answer = async (text: string, outcome: 'yes' | 'no') => {
    await tap('注册')
    await waitFor(() => expect(questions[0]?.text).toBe(`${text}，没绑定成功！请跟您的客户经理联系！`))
    questions[0]!.answer(outcome)
  }
  await answer('此客户经理不在郑州市（在成都市）', 'no')
  expect(sent('/app/customer/registryOfTwo')).toEqual([])
  await write('请输入客户经理手机号', '13900009999')
  await answer('此客户经理不存在', 'yes')
  await expectSignedIn('王小美')
  expect(sent('/app/customer/registryOfTwo')).toMatchObject([{ type: 'CUSTOMER' }])
})

// The registration succeeds and only the login after it fails. The second tap must repeat just the
// login, so one registration is sent in all.
test('a new member whose login got no answer only has to log in again', async () => {
  const { write, verifyPhone, fillIn, submit, world, sent } = await openForm()
  await verifyPhone('13700000006')
  await fillIn()
  await write('请输入客户经理手机号', '13900000100')
  world.answer('/app/customer/login', { status: 502 })
  await submit('网络链接失败:502')
  await submit('绑定成功！')
  await expectSignedIn('王小美')
  expect(sent('/app/customer/registryOfTwo')).toHaveLength(1)
})

test('a registration counts although the connection broke: the new member only has to log in', async () => {
  const { write, verifyPhone, fillIn, tap, submit, sent } = await openForm()
  await verifyPhone('13700000006')
  await fillIn()
  await write('请输入客户经理手机号', '13900000100')
  // The original `fetch` is kept before it is replaced, since the replacement still needs it.
  const { fetch } = globalThis
  let isCutOff = false
  vi.stubGlobal('fetch', async (address: string, options: RequestInit) => {
    // The request is passed on before the connection is cut, so the server has registered the
    // member although the app sees a failure. Once cut off, later requests fail without being
    // passed on.
    const answer = isCutOff || (await fetch(address, options))
    isCutOff ||= address.endsWith('/registryOfTwo')
    if (isCutOff) throw new TypeError('Failed to fetch')
    return answer
  })
  await tap('注册')
  await screen.findByText(/操作可能已经成功/)
  await tap('知道了', 'button', screen)
  // The connection is back. The next tap must end in a login, not in a second registration.
  isCutOff = false
  await submit('绑定成功！')
  await expectSignedIn('王小美')
  expect(sent('/app/customer/registryOfTwo')).toHaveLength(1)
})

// Goes one step further than the test before: the form that knew of the registration is closed.
// The member must be able to log in by code like anybody else.
test('who has left the form after a registration without an answer is a member, and not registered twice', async () => {
  const { open, user, write, verifyPhone, fillIn, tap, world, sent } = await openForm()
  await verifyPhone('13700000009')
  await fillIn()
  await write('请输入客户经理手机号', '13900000100')
  // The server registers the member, but its answers to the registration and to the login are lost.
  loseAnswersOf('/registryOfTwo')
  world.answer('/app/customer/login', { status: 502 })
  await tap('注册')
  await screen.findByText(/操作可能已经成功/)
  await tap('知道了', 'button', screen)
  closeView('reg')

  const login = await open({ view: 'loginSMSCode', extrasobj: { loginType: 'cus' } })
  await user.type(await login.findByPlaceholderText('请输入手机号'), '13700000009')
  await tap('获取验证码', 'button', login)
  await login.findByText('倒计时60s')
  await user.type(login.getByPlaceholderText('请输入验证码'), await lastCode())
  await tap(/用户注册协议/, 'checkbox', login)
  await tap('验证码登录', 'button', login)
  await expectSignedIn('王小美')
  expect(sent('/app/customer/registryOfTwo')).toHaveLength(1)
})

describe('the agreement on promoting the stores', () => {
  /** Replaces the canvas of the signature pad, because tests can't draw. `draw` stands for a signature. */
  function mockSignaturePad() {
    // Empty until `draw` is called, which stands for a blank pad.
    let strokes = ''
    // Every property reads as a function that does nothing, so any drawing call passes.
    const context = new Proxy({}, { get: () => () => {} }) as GPUCanvasContext
    vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context)
    // A canvas in the page gives the strokes, a detached one gives an empty text. The two are
    // equal until `draw` is called and differ afterwards.
    vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockImplementation(function (this: HTMLCanvasElement) {
      return this.isConnected ? strokes : ''
    })
    vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation(done =>
      done(new Blob([strokes], { type: 'image/jpeg' })),
    )
    return { draw: () => (strokes = 'data:signature') }
  }

  test('is signed by hand, and counts only once the signature is stored', async () => {
    const { draw } = mockSignaturePad()
    const { form, verifyPhone, fillIn, write, tap, world, sent } = await openForm()
    // A staff member is signed in, so the test can show that signing the agreement leaves his
    // token alone.
    await signInAs('seller')
    const token = getToken()
    await tap(/推广协议/, 'checkbox')
    const agreement = await inView('cooperateDelegate')
    const submit = () => tap('提交', 'button', agreement)
    await submit()
    await waitFor(() => expect(toasts[0]?.text).toBe('请先手写签名'))
    draw()
    // The upload is refused once. The agreement must stay open and no signature be recorded, so
    // the user can submit again.
    world.answer('/app/goods/uploadImg', { body: { code: -1, message: '上传失败' } })
    await submit()
    await waitFor(() => expect(toasts[0]?.text).toBe('上传失败'))
    expect([viewStack.at(-1)?.id, store.record('cooperateSignInfo')]).toEqual([
      'cooperateDelegate',
      undefined,
    ])

    await submit()
    await waitFor(() => expect(viewStack.map(({ id }) => id)).toEqual(['reg']))
    expect(store.record('cooperateSignInfo')).toMatchObject({ signURL: expect.stringMatching(/^http/) })
    // `getByRole` throws unless the box is ticked, so this checks that the signature has ticked
    // it.
    form.getByRole('checkbox', { name: /推广协议/, checked: true })
    expect(sent('/app/goods/uploadImg')).toEqual([{ type: '5' }, { type: '5' }])
    expect(getToken()).toBe(token)

    await verifyPhone('13700000007')
    await fillIn()
    await write('请输入客户经理手机号', '13900000100')
    await tap('注册')
    // The new member replaces the staff member who was signed in, and the record of the signature
    // must survive the change.
    await expectSignedIn('王小美')
    expect(Number(store.get('cooperateDelegate'))).toBeGreaterThan(0)
    expect(store.record('cooperateSignInfo')).toBeDefined()
  })
})
