/*
 * Fills in the card form and the feedback form as a seller would and checks through `app.sent`
 * what reaches the server. The card test is one continuous story: a refused save names the next
 * thing that is missing, and later steps rely on what earlier ones typed or uploaded, so their
 * order matters.
 */
import { expect, test, vi } from 'vitest'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'
import { inView, pressBack, screen, startTestApp } from '../../test/app'
import { givePhotos } from '../../test/photos'
import { signInAs } from '../../test/sign-in'
import type { BusinessCard } from './card'

// Tests have no layout, so nothing can be cut: the square contains the whole picture.
vi.mock('cropperjs', () => ({
  default: class {
    /**
     * `ready` runs in a microtask, after the constructor has returned, so a callback that uses the
     * new cropper finds it already assigned.
     */
    constructor(_: HTMLImageElement, { ready }: { ready: () => void }) {
      queueMicrotask(ready)
    }
    getCroppedCanvas = () => document.createElement('canvas')
    destroy() {}
  },
}))

const uploadPath = '/app/goods/uploadImg'
type App = Awaited<ReturnType<typeof startTestApp>>

async function chooseFromAlbum(app: App) {
  await app.user.click(await screen.findByText('从相册选择'))
  await givePhotos('photo.jpg')
}

/**
 * The button can be there before it is enabled, so the click has to wait. Waiting for the view to
 * close lets the next step act on the form again.
 */
async function crop(app: App) {
  const editor = await inView('editPicture')
  const done = await editor.findByRole<HTMLButtonElement>('button', { name: '确定裁剪' })
  await vi.waitFor(() => expect(done.disabled).toBe(false))
  await app.user.click(done)
  await vi.waitFor(() => expect(findView('editPicture')).toBeUndefined())
}

test('a card is saved once it is complete; a picture that was lost is all that is sent again', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  const card = await post<BusinessCard>('/app/applets/getAppletsEmployeeCard', me())
  // The word "null" counts as a missing name, so the first save is refused although the text isn't
  // empty. The space in the position must survive, while "王 小明" is saved as "王小明" and "wang 88" as
  // "wang88".
  const info = { ...card, name: 'null', mobile: null, position: '客户 经理', wechatNumber: '' }
  const page = await app.open({ view: 'page/guide/myBusinessCardEdit', extrasobj: { info } })
  const save = async () => app.user.click(await page.findByRole('button', { name: '保存' }))
  const saved = () => app.sent('/app/applets/saveAppletsEmployeeCard')

  await save()
  await screen.findByText('请输入姓名！')
  await app.user.type(page.getByPlaceholderText('姓名'), '王 小明')
  await save()
  await screen.findByText('请上传头像！')
  // Nothing is tapped after the message, so the refused save itself has to offer the photo
  // sources.
  await chooseFromAlbum(app)
  await crop(app)
  await page.findByAltText('头像')
  await save()
  await screen.findByText('请输入微信号！')
  await app.user.type(page.getByPlaceholderText('输入微信号'), 'wang 88')
  await save()
  await screen.findByText('请上传微信二维码！')
  await chooseFromAlbum(app)
  // If the user goes back, no picture is chosen.
  await (await inView('editPicture')).findByAltText('要裁剪的图片')
  pressBack()
  await save()
  await chooseFromAlbum(app)
  await crop(app)

  // Fails one of the two uploads that this save starts, for the portrait and the QR code. The
  // other is kept, so the next save uploads one file: 2 + 1 = 3 requests in all.
  app.world.answer(uploadPath, { status: 503 })
  await save()
  await screen.findByText('上传图片较大，请修改图片再试！！')
  expect(saved()).toEqual([])
  // Meanwhile, the seller has changed the e-mail address on another phone.
  const content = { ...info, eamil: 'new@quendry.example' }
  // `saveCardChanges` loads the card again before saving. The new e-mail address is in this answer
  // but not in the `info` that the form received, so finding it in the request proves that fresh
  // data was used.
  app.world.answer('/app/applets/getAppletsEmployeeCard', { body: { code: 0, content } })
  await save()
  await screen.findByText('保存成功')
  expect(app.sent(uploadPath)).toHaveLength(3)
  expect(saved()).toEqual([
    expect.objectContaining({
      id: String(card.id),
      name: '王小明',
      wechatNumber: 'wang88',
      position: '客户 经理',
      eamil: 'new@quendry.example',
      detailedAddress: card.detailedAddress,
      picUrl: expect.stringContaining('http'),
      wechatQrUrl: expect.stringContaining('http'),
    }),
  ])
  expect(saved()[0]!.mobile).toBeUndefined()
  await vi.waitFor(() => expect(findView('myBusinessCardEdit')).toBeUndefined())
})

test('what a seller thinks of something goes out with the addresses of its pictures', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  store.set('permissionGallery', '1')
  const form = await app.open({ view: 'page/guide/myBusinessCardFeedBack' })
  // `{Enter}` presses the key. The brackets are dropped and the line break becomes a space, so
  // "名片很好 看" is sent.
  await app.user.type(await form.findByPlaceholderText(/请输入反馈内容/), '名片(很)好{Enter}看')
  await app.user.type(form.getByPlaceholderText('请输入电话号码'), '13900000000')
  await app.user.click(form.getByRole('button', { name: '添加图片' }))
  await app.user.click(await screen.findByText('相册选择'))
  await givePhotos('a.jpg', 'b.jpg')
  await vi.waitFor(() => expect(form.getAllByRole('img')).toHaveLength(2))
  expect(form.queryByRole('button', { name: '添加图片' })).toBeNull()

  await app.user.click(form.getByRole('button', { name: '提交' }))
  await screen.findByText('反馈成功！')
  // The pattern for `imgUrls` accepts exactly two addresses joined by a comma, both starting with
  // "http". The path of a file on the phone would not match.
  expect(app.sent('/app/user/setting/feedback/add')).toEqual([
    expect.objectContaining({
      type: 'CP',
      phone: '13900000000',
      content: '名片很好 看',
      imgUrls: expect.stringMatching(/^http[^,]+,http[^,]+$/),
    }),
  ])
})
