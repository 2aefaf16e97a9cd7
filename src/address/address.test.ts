/*
 * Takes the address screens through whole tasks in a started test app: choosing an address for an
 * order, adding, changing and deleting. `askForAddress` opens the address book on behalf of a
 * caller and `openForm` goes on from there to the form for a new address, so one of the two
 * openers must run before it. `app.world` is the simulated server: tests change its records
 * directly to play another person, and make single replies fail or wait. The results are read from
 * the requests sent, from those records, or from the address that the caller receives.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { isShown } from '@/core/app/hidden'
import { settings } from '@/core/app/settings'
import { questions, toasts } from '@/platform/dialogs'
import { closeView, findView } from '@/platform/views'
import { inView, pressBack, screen, startTestApp } from '../../test/app'
import { breakLineAfter } from '../../test/lost-answer'
import { storePosition, setPosition } from '../../test/position'
import { signInAs } from '../../test/sign-in'
import { turnBack } from '../../test/turn-back'
import { addressesOf } from '../../backend/address/addresses'
import { addressFromOrder, addressLine } from './address'
import type { AddressBookExtras } from './picking'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  // In the Geolocation API code 1 stands for a refused permission. Tests that need a position set
  // another one before they open the form.
  setPosition({ code: 1 })
  app = await startTestApp()
  await signInAs('member')
  // The form offers to paste what it finds on the clipboard, so a text copied by one test must not
  // reach the next.
  await navigator.clipboard.writeText('')
})

const openBook = () => app.open({ view: 'page/personal/address' })
/**
 * The promise for the chosen address is returned inside an object. Returned on its own, it would
 * make callers wait for a choice that they have yet to make.
 */
const askForAddress = async (extrasobj: AddressBookExtras = {}) => {
  const { popup: book, answer } = await app.ask({ view: 'page/personal/address', extrasobj })
  return { book, address: answer }
}

/** Waits for the app's next question, and taps this button. */
async function answer(text: string | RegExp, button: string) {
  await vi.waitFor(() => expect(questions[0]?.text).toMatch(text))
  const [question] = questions
  await app.user.click(await screen.findByRole('button', { name: button }))
  // Waits until the question is gone, so that the next call doesn't take the same one for a new
  // question.
  await vi.waitFor(() => expect(questions).not.toContain(question))
}

/** Opens the form for a new address. By default, the user doesn't let the app locate the phone. */
async function openForm(position = '禁止') {
  await app.user.click(await screen.findByText('新增收货地址'))
  // The form asks for the position as soon as it opens, and this question must be answered before
  // any other.
  await answer(/是否允许获取位置信息/, position)
  const form = await inView('add-address')
  const fill = async (placeholder: string, text: string) => {
    // The fields for the owner can have the same placeholder as those for the receiver, which come
    // first.
    const field = form.getAllByPlaceholderText(placeholder)[0]!
    await app.user.clear(field)
    await app.user.type(field, text)
  }
  // The double tap is deliberate: each test that saves this way also checks that one address
  // results from it.
  return { form, fill, save: () => app.user.dblClick(form.getByRole('button', { name: '保存' })) }
}

const added = () => app.sent('/app/user/setting/deliveryAddress/add')

test('an address taken from a copied text reaches the order that asked for one', async () => {
  const { book, address } = await askForAddress()
  // The text names no province and has spaces in the phone number. The app must add the one and
  // remove the others.
  await navigator.clipboard.writeText('陈晓明 138 0000 1001 成都市武侯区桂溪街道天府花园8栋501')
  const { form, save } = await openForm()
  await answer('粘贴版上存在信息，是否粘贴？', '确定')
  await app.user.click(form.getByText('识别'))
  await form.findByDisplayValue('天府花园8栋501')
  await save()
  await answer('添加地址成功', '知道了')

  // The book has loaded the new address by itself, and choosing it there answers the caller.
  await app.user.click(await book.findByText('四川省成都市武侯区桂溪街道天府花园8栋501'))
  expect(await address).toMatchObject({
    person: '陈晓明',
    phone: '13800001001',
    province1: '四川省',
    country: '武侯区',
    street: '桂溪街道',
    villageName: '',
  })
})

test('contacts and the map fill the form, and two taps save one address', async () => {
  await openBook()
  const { form, save } = await openForm()

  await app.user.click(form.getAllByText('通讯录')[0]!)
  await answer(/是否允许？/, '允许')
  await app.user.click(await screen.findByText('读取示例通讯录'))
  await app.user.click(await screen.findByText('+86 139-0000-1002'))
  // The question still shows the number with its country code 86, but the form must receive the 11
  // digits alone.
  await answer('重庆李工: 8613900001002', '确定')
  await form.findByDisplayValue('13900001002')
  // Going back from a form with entries asks first, and 取消 keeps the form open for the rest of the
  // test.
  pressBack()
  await answer(/数据将会丢失/, '取消')

  await app.user.click(form.getByText('地图选址'))
  await answer(/是否允许获取位置信息/, '允许')
  await answer('您还没有开启定位权限', '取消')
  const map = await inView('addressMap')
  await app.user.type(await map.findByPlaceholderText('输入地址关键字'), '益州家园')
  await app.user.click(map.getByText('搜索'))
  await app.user.click(await map.findByText('益州家园'))
  await form.findByDisplayValue('四川省 成都市 高新区 益州大道')

  // The delay keeps the first request under way while the second tap arrives. With an instant
  // reply, a missing lock might go unnoticed.
  app.world.answer('/app/user/setting/deliveryAddress/add', { delay: 50 })
  await save()
  await answer('添加地址成功', '知道了')
  // Against an array, `toMatchObject` also compares the length, so a second request would fail
  // here.
  expect(added()).toMatchObject([
    { deliveryName: '重庆李工', deliveryPhone: '13900001002', detailedAddress: '益州家园' },
  ])
})

// The columns are the title, whether the user chooses a region while the app is still locating,
// the region expected and the accuracy in metres. At 20 the street is filled in, at 2000 it is
// left out.
test.each([
  ['where the phone is', false, '四川省 成都市 武侯区 天府大道', 20],
  ['without a street where the phone is not sure', false, '四川省 成都市 武侯区', 2000],
  ['what the user has chosen meanwhile', true, '四川省 成都市 锦江区', 20],
])('the region is %s', async (_, chooses, region, accuracy) => {
  setPosition({ accuracy })
  // The reply is held back until `locate()` is called, so the user's choice surely comes before
  // it.
  const locate = app.world.answer('/map/geocoder', { delay: Infinity })
  await openBook()
  const { form } = await openForm('允许')
  if (chooses) {
    await app.user.click(form.getByPlaceholderText('请选择省市区'))
    await app.user.click(await form.findByText('确认'))
  }
  locate()
  // Gives the late reply time to arrive. In the row where the user has chosen, the right region is
  // there already, and a wrong replacement would otherwise come after the check.
  await new Promise(resolve => setTimeout(resolve, 20))
  await form.findByDisplayValue(region)
  // A region that the app has filled in doesn't count as an unsaved entry.
  expect(await turnBack()).toBe(chooses)
})

test('without a map and a position the region comes from the list', async () => {
  setPosition(storePosition)
  const { nationalMap } = settings
  vi.spyOn(nationalMap, 'key', 'get').mockReturnValue('')
  await openBook()
  const { form, fill, save } = await openForm('允许')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('定位失败，请重新获取定位信息！'))
  await fill('收货人姓名', '陈 晓明')
  await fill('11位手机号码', '138 0000 1001')
  // Saving without a region opens the list of regions instead of sending the form.
  await save()
  await app.user.click(await form.findByText('确认'))
  await form.findByDisplayValue('四川省 成都市 锦江区')
  await fill('小区、楼栋、单元、门牌号', '东大街1号')
  await save()
  await answer('添加地址成功', '知道了')
  // The spaces typed in name and phone are gone, and the street has come with the region, since
  // nobody typed one.
  expect(added()).toMatchObject([
    {
      deliveryName: '陈晓明',
      deliveryPhone: '13800001001',
      deliveryCounty: '锦江区',
      deliveryStreet: '城区',
    },
  ])
})

test('a saved address like the typed one completes the form', async () => {
  await openBook()
  const { form, fill, save } = await openForm()
  // Part of a saved address is enough to get it suggested. Tapping it fills in the region too,
  // which is why this test chooses none.
  await fill('小区、楼栋、单元、门牌号', '光华家')
  await app.user.click(await form.findByText('四川省成都市青羊区光华街道光华家园6栋1单元302'))
  await fill('收货人姓名', '陈晓明')
  await fill('11位手机号码', '13800001001')
  await save()
  await answer('添加地址成功', '知道了')
  expect(added()).toMatchObject([{ deliveryCounty: '青羊区', detailedAddress: '光华家园6栋1单元302' }])
})

test('an older address is changed: its compound becomes a part of the detailed address', async () => {
  // The caller names the address that its order already uses. This matters at the end, when the
  // book is closed without a choice.
  const { book, address } = await askForAddress({ chosen: 3 })
  await app.user.click(await book.findByText(/光华家园6栋/))
  await answer('「所在小区」已关闭，请更新详情地址！', '去更新')
  const form = await inView('address-edit')
  // `toAddressForm` has put the compound in front of the details, so a single field shows both.
  const detail = await form.findByDisplayValue('光华家园6栋1单元302')
  const save = () => app.user.click(form.getByRole('button', { name: '保存' }))

  await app.user.clear(detail)
  // The spaces count as nothing once the form is tidied, so this is the same mistake as an empty
  // field.
  await app.user.type(detail, '   ')
  await save()
  expect(toasts[0]?.text).toBe('详细地址不能为空!')
  // The cursor goes to the field that `addressFormProblem` names beside its text.
  expect(document.activeElement).toBe(detail)

  await app.user.type(detail, '光华家园7栋')
  // This reply applies to one request only, so the second attempt reaches the server normally.
  app.world.answer('/app/user/setting/deliveryAddress/edit', { status: 500 })
  await save()
  await answer(/^没有收到服务器的确认/, '知道了')
  await save()
  await answer('修改地址成功', '知道了')
  await book.findByText(/光华家园7栋/)
  expect(addressesOf(app.world, 600)).toContainEqual(
    expect.objectContaining({
      id: 3,
      villageName: '',
      detailedAddress: '光华家园7栋',
      deliveryStreet: '光华街道',
    }),
  )
  // The order gets the corrected address, although the user hasn't chosen it again.
  pressBack()
  expect(await address).toMatchObject({ address: '光华家园7栋', villageName: '' })
})

test('what two people correct in one address both stands, the place as one of them says it', async () => {
  const { book, address } = await askForAddress({ chosen: 1 })
  await book.findByText('李业主')
  // This is the server's own record, not a copy: what is assigned to it counts as saved by
  // somebody else.
  const own = addressesOf(app.world, 600)[0]!
  // Types a change but returns the saving as a function, so that the other person's change can
  // come between the two.
  const edit = async (from: string, to: string) => {
    await app.user.click(book.getAllByText('编辑')[0]!)
    const form = await inView('address-edit')
    const field = await form.findByDisplayValue(from)
    await app.user.clear(field)
    await app.user.type(field, to)
    return () => app.user.click(form.getByRole('button', { name: '保存' }))
  }

  const moved = { deliveryCounty: '锦江区', deliveryStreet: '城区', detailedAddress: '东大街1号' }
  const owned = { ownerName: '何女士', ownerPhone: '13800000056' }
  const rename = await edit('李业主', '李先生')
  Object.assign(own, moved, owned, { deliveryPhone: '13800001001', isDefault: false })
  // The form loads the newest version before it sends anything. If that fails, saving stops with a
  // message, and the user can try again.
  app.world.answer('/app/user/get/deliveryAddress', { status: 504 })
  await rename()
  await vi.waitFor(() => expect(toasts[0]?.text).toContain('504'))
  await rename()
  await answer('修改地址成功', '知道了')
  // This user changed only the name, so the place, the phone and the default mark of the other
  // person must stand.
  const both = { ...moved, deliveryName: '李先生', deliveryPhone: '13800001001', isDefault: false }
  expect(own).toMatchObject(both)

  await book.findByText(/东大街1号/)
  const move = await edit('东大街1号', '东大街2号')
  const noOwner = { ownerName: undefined, ownerPhone: undefined }
  Object.assign(
    own,
    { deliveryName: '李女士', deliveryCounty: '武侯区', deliveryStreet: '桂溪街道' },
    noOwner,
  )
  // Now both have changed the place. County, street and details belong together and come from this
  // user, so the result is 锦江区 with 东大街2号, not 武侯区 with a street of another district. The name and
  // the emptied owner come from the other person.
  await move()
  await answer('修改地址成功', '知道了')
  const last = { deliveryName: '李女士', ownerName: '', detailedAddress: '东大街2号' }
  expect(own).toMatchObject({ ...both, ...last })
  pressBack()
  expect(await address).toMatchObject({ person: '李女士', country: '锦江区', address: '东大街2号' })
})

test('who corrects an address leaves the default one to whoever has chosen another meanwhile', async () => {
  // The reply for the single address lacks `isDefault`, so `loadCurrentAddress` has to look for it
  // in the list of addresses.
  app.world.rough = [{ path: '/app/user/get/deliveryAddress', field: 'content.isDefault', as: 'missing' }]
  const book = await openBook()
  await app.user.click((await book.findAllByText('编辑'))[0]!)
  const form = await inView('address-edit')
  await app.user.type(await form.findByDisplayValue('李业主'), '一')
  const own = addressesOf(app.world, 600)
  // The default moves to the second address while the form for the first one is open. Sending the
  // mark as the form first loaded it would undo that.
  own.forEach((one, place) => (one.isDefault = place === 1))
  await app.user.click(form.getByRole('button', { name: '保存' }))
  await answer('修改地址成功', '知道了')
  expect(own.map(one => [one.deliveryName, one.isDefault])).toEqual([
    ['李业主一', false],
    ['李建国', true],
    ['王师傅', false],
  ])
})

test('what got no answer is looked up: nothing is added twice, and what was deleted is gone', async () => {
  const { book, address } = await askForAddress()
  const own = addressesOf(app.world, 600)
  const { form, fill } = await openForm()
  const save = () => app.user.click(form.getByRole('button', { name: '保存' }))
  await fill('收货人姓名', '陈晓明')
  await fill('11位手机号码', '13800001001')
  await app.user.click(form.getByPlaceholderText('请选择省市区'))
  await app.user.click(await form.findByText('确认'))
  await fill('小区、楼栋、单元、门牌号', '东大街1号')
  // Typing the details starts a search for similar addresses. It must be over before the failing
  // reply is set below, or it would use up the reply meant for the lookup after saving.
  await vi.waitFor(() => expect(app.sent('/app/user/setting/search/deliveryAddress')).toHaveLength(1))

  // The server saves the address, but its answers are lost.
  app.world.answer('/app/user/setting/deliveryAddress/add', { status: 504 })
  app.world.answer('/app/user/setting/search/deliveryAddress', { status: 504 })
  // Adds the record that the server would have saved before its answer was lost.
  own.unshift({
    ...own[1]!,
    id: 77,
    deliveryName: '陈晓明',
    deliveryPhone: '13800001001',
    detailedAddress: '东大街1号',
  })
  await save()
  await answer(/^没有收到服务器的确认/, '知道了')
  // The user corrects the details before trying again. The app must recognise the saved address
  // nevertheless and change it, so that one record with id 77 remains.
  await fill('小区、楼栋、单元、门牌号', '东大街1号附3号')
  await save()
  await answer('添加地址成功', '知道了')
  expect(own.filter(({ deliveryName }) => deliveryName === '陈晓明')).toMatchObject([{ id: 77 }])

  app.world.answer('/app/user/setting/deliveryAddress/delete', { status: 504 })
  await book.findByText(/东大街1号附3号/)
  // The new address stands first, so the second button belongs to the one after it.
  await app.user.click(book.getAllByText('删除')[1]!)
  // Plays the server that deletes the address although its answer gets lost. The book must notice
  // this by loading the list again.
  own.splice(1, 1)
  await answer('确认删除该地址？', '确认')
  await answer(/^没有收到服务器的确认/, '知道了')
  await vi.waitFor(() => expect(book.queryByText('李业主')).toBeNull())
  // Old records may lack the detailed address.
  own[0]!.detailedAddress = undefined
  // Searching again loads the changed record. Its line ends with the district, and the caller gets
  // an empty text instead of `undefined`.
  await app.user.click(book.getByText('搜索'))
  await app.user.click(await book.findByText('四川省成都市锦江区'))
  expect(await address).toMatchObject({ id: 77, address: '' })
})

test('who refuses to be located still finds places on the map, and adds to them', async () => {
  setPosition(storePosition)
  const book = await openBook()
  await app.user.type(await book.findByPlaceholderText(/收货人姓名/), '没有')
  await app.user.click(book.getByText('搜索'))
  await book.findByText('没有搜索结果！')
  const { form, fill, save } = await openForm()
  await app.user.click(form.getByText('地图选址'))
  await answer(/是否允许获取位置信息/, '禁止')
  const map = await inView('addressMap')
  await app.user.type(await map.findByPlaceholderText('输入地址关键字'), '益州家园')
  await app.user.click(map.getByText('搜索'))
  await app.user.click(await map.findByText('益州家园'))
  // The user has refused twice to be located, so the one request can't be for the phone's
  // position: it belongs to the place tapped on the map.
  expect(app.sent('/map/geocoder')).toHaveLength(1)

  await fill('收货人姓名', '陈晓明')
  await fill('11位手机号码', '13800001001')
  // Typing without clearing adds the building behind the name that came from the map.
  await app.user.type(await form.findByDisplayValue('益州家园'), '3栋')
  await save()
  await answer('添加地址成功', '知道了')
  await book.findByText('四川省成都市高新区益州大道益州家园3栋')
})

test('a form that is closed while its map is open leaves no error', async () => {
  await openBook()
  const { form } = await openForm()
  await app.user.click(form.getByText('地图选址'))
  await answer(/是否允许获取位置信息/, '禁止')
  await inView('addressMap')
  // The form disappears beneath the map, so going back from the map finds nobody waiting for a
  // place.
  closeView('add-address')
  pressBack()
  await vi.waitFor(() => expect(findView('addressMap')).toBeUndefined())
})

test('addresses are searched and deleted, also when the line breaks then, and a tap chooses none when no screen asked', async () => {
  const book = await openBook()
  // A heading holds more than the name, so only the part before the first space is compared.
  const names = () =>
    book.queryAllByRole('heading').map(({ textContent }) => textContent!.trim().split(' ')[0])
  await vi.waitFor(() => expect(names()).toEqual(['李业主', '李建国', '王师傅']))
  // The book was opened without a caller. The tap must neither close it nor fail, and the steps
  // below go on in the same book.
  await app.user.click(book.getByText('李建国'))

  await app.user.type(book.getByPlaceholderText(/收货人姓名/), ' 李 ')
  await app.user.click(book.getByText('搜索'))
  await vi.waitFor(() => expect(names()).toEqual(['李业主', '李建国']))
  // The server carries out the deletion, but its answer doesn't arrive. The app still reports
  // success, because it finds the address gone.
  breakLineAfter('/deliveryAddress/delete')
  await app.user.click(book.getAllByText('删除')[1]!)
  await answer('确认删除该地址？', '确认')
  await answer('删除成功！', '知道了')
  // The search stays in force after the deletion. The third address is missing from the book but
  // still on the server, which therefore holds two.
  await vi.waitFor(() => expect(names()).toEqual(['李业主']))
  expect(addressesOf(app.world, 600)).toHaveLength(2)
})

test('the addresses of product coupons stand above the others, each once', async () => {
  const address = { ...addressesOf(app.world, 600)[2]!, deliveryName: '陈晓明' }
  // The first two differ only in their id and must appear as one. The third has no compound and no
  // details, so it counts as another address, which makes two headings in all.
  const deliveryAddressResponse = [
    { ...address, id: 'coupon-0' },
    { ...address, id: 'coupon-1' },
    { ...address, id: 'coupon-2', villageName: undefined, detailedAddress: '' },
  ]
  const { book, address: chosen } = await askForAddress({ deliveryAddressResponse })
  expect(await book.findAllByText('陈晓明')).toHaveLength(2)
  await app.user.click(book.getAllByText('陈晓明')[0]!)
  // The first of the equal addresses is kept, with its compound joined to the details.
  expect(await chosen).toMatchObject({ id: 'coupon-0', address: '光华家园6栋1单元302' })
})

test('where workers come the owner must be named', async () => {
  const { book, address } = await askForAddress({ forArtPaint: true })
  // This address names no owner, so the tap gives a message and the book stays open for another
  // choice.
  await app.user.click(await book.findByText('李建国'))
  expect(toasts[0]?.text).toBe('请先填写业主信息 !')

  Object.assign(addressesOf(app.world, 600)[1]!, { ownerName: '何女士', ownerPhone: '13800000056' })
  // The book still shows what it loaded before, so a new search has to fetch the owner.
  await app.user.click(book.getByText('搜索'))
  await app.user.click(await book.findByText(/何女士/))
  expect(await address).toMatchObject({ ownerName: '何女士' })
})

test('switched on: an address for art paint gets its street before it is handed over', async () => {
  isShown.artPaintStreets = true
  const address = addressesOf(app.world, 600)[1]!
  Object.assign(address, { ownerName: '何女士', ownerPhone: '13800000056', detailedAddress: '天府花园3栋' })
  const { book, address: chosen } = await askForAddress({ forArtPaint: true })
  const question = '为提高地址的准确性，请先补充街道信息！'

  await app.user.click(await book.findByText('李建国'))
  await answer(question, '更新街道')
  const places = await inView('qdrAddressCheckStreet')
  await app.user.click(await places.findByText('天府花园（天府大道200号）'))
  // The phone changes on the server after the book has loaded the address. Adding the street must
  // not write the old number back.
  address.deliveryPhone = '13800001001'
  await app.user.click(places.getByText('更新街道'))
  expect(await chosen).toMatchObject({ id: 2, street: '天府大道200号', phone: '13800001001' })
  // Compared as a whole, so that a change to any field but the street would show.
  expect(addressesOf(app.world, 600)[1]).toEqual({ ...address, deliveryStreet: '天府大道200号' })

  await askForAddress({ forArtPaint: true })
  const { form, fill, save } = await openForm()
  await fill('收货人姓名', '陈晓明')
  await fill('业主姓名', '何女士')
  // Receiver and owner each have a phone field with this placeholder, and art paint needs both
  // filled in.
  for (const field of form.getAllByPlaceholderText('11位手机号码')) await app.user.type(field, '13800001001')
  await app.user.click(form.getByPlaceholderText('请选择省市区'))
  await app.user.click(await form.findByText('确认'))
  await fill('小区、楼栋、单元、门牌号', '天府花园')
  await save()
  await answer(question, '取消')
  // A new address without a street is held back before it is sent, so cancelling the question
  // leaves nothing on the server.
  expect(added()).toEqual([])
})

test("people of the partner firm choose one of the firm's projects, for art paint too", async () => {
  const { book, address } = await askForAddress({ forArtPaint: true, isCorvaleStore: true })
  const search = async (name: string) => {
    const field = book.getByPlaceholderText('请输入项目名称')
    await app.user.clear(field)
    await app.user.type(field, name)
    await app.user.click(book.getByText('搜索'))
  }
  await search('没有')
  await book.findByText(/没有找到【没有】相关信息/)
  await search('天府')
  // A project without a detailed address can't be delivered to. The message leaves the book open,
  // and the next tap chooses a complete one.
  await app.user.click(await book.findByText('天府大厦样板间'))
  await answer('【天府大厦样板间】没有详细地址，请联系Corvale工作人员维护详细地址！', '知道了')
  await app.user.click(book.getByText('天府花园精装一期'))
  // Art paint needs an owner. The project brings one along, so the question for the owner doesn't
  // come up here.
  expect(await address).toMatchObject({
    id: '',
    person: '李业主',
    phone: '13800000006',
    ownerName: '天府置业',
    street: '城区',
    address: '天府花园精装一期',
  })
})

test('switched on: people of the partner firm also find their own addresses', async () => {
  isShown.partnersOwnAddresses = true
  const { book, address } = await askForAddress({ isCorvaleStore: true })
  await app.user.type(await book.findByPlaceholderText('请输入项目名称'), '天府')
  await app.user.click(book.getByText('Quendry地址'))
  await app.user.click(await book.findByText('李建国'))
  expect(await address).toMatchObject({ id: 2, person: '李建国' })
})

test('the older editor saves the street that was chosen', async () => {
  const addressInfo = { ...addressesOf(app.world, 600)[2], deliveryStreet: '城区' }
  const extrasobj = { userId: 600, addressInfo }
  const form = await app.open({ view: 'page/personal/address-edit', extrasobj })
  await app.user.click(await form.findByPlaceholderText('请选择街道'))
  await app.user.click(await screen.findByText('光华街道'))
  await app.user.click(form.getByText('保存'))
  await answer('修改地址成功', '知道了')
  // The older form has a field of its own for the compound, so `toAddressForm` doesn't join it to
  // the details, and both are saved apart.
  expect(addressesOf(app.world, 600)[2]).toMatchObject({
    deliveryStreet: '光华街道',
    villageName: '光华家园',
    detailedAddress: '6栋1单元302',
  })
})

test('the sheet of delivery ways takes an own address and a place to collect the goods', async () => {
  const sheet = await app.open({ view: 'qdrSelectAddress' })
  await app.user.click(await sheet.findByText('地址管理'))
  await app.user.click(await screen.findByText('李建国'))
  await sheet.findByDisplayValue('四川省 成都市 锦江区')
  // `getByDisplayValue` throws if the field is missing, so this line is a check although nothing
  // is compared.
  sheet.getByDisplayValue('13800000016')
  await app.user.click(sheet.getByText('确定'))
  await vi.waitFor(() => expect(sheet.queryByDisplayValue('李建国')).toBeNull())

  await app.user.click(sheet.getByText('门店自提'))
  await app.user.click(sheet.getByText('请选择提货门店'))
  await app.user.click(await screen.findByText('武侯体验店'))
  await sheet.findByText('成都市武侯区武侯大道200号')
  // Stores and warehouses are chosen separately: after the change the sheet asks for a warehouse,
  // although a store was chosen before.
  await app.user.click(sheet.getByText('仓库自提'))
  await sheet.findByText('请选择提货仓库')
})

// Orders may repeat the compound at the start of the details, as in the first row, or leave it
// out, as in the second. Both must give the same line, and a missing compound must not leave the
// word "undefined" in it.
test.each([
  ['益州名邸', '益州名邸6栋1801', '成都市武侯区益州名邸6栋1801'],
  ['益州名邸', '6栋1801', '成都市武侯区益州名邸6栋1801'],
  [undefined, '6栋1801', '成都市武侯区6栋1801'],
])('the compound %s before %s stands on the line once', (residenceName, detailedAddress, line) => {
  const place = { deliveryCity: '成都市', deliveryCounty: '武侯区', residenceName, detailedAddress }
  expect(addressLine(addressFromOrder(place))).toBe(line)
})
