/*
 * Takes photos through the watermark view and checks the written texts and the answered picture.
 * The drawing and camera modules are mocked, so the texts are read from the picture's label and
 * each test through the view decides whether the camera opens by itself. openFor opens the view
 * for a worker or a seller; its answeredPicture waits for the answer and reads the file it names.
 * The last test calls sellerWatermark directly.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { givePhotos } from '../../test/photos'
import { readFile } from '@/platform/files'
import { canOpenCameraWithoutTap } from '@/platform/live-camera'
import { drawPhoto } from './photo/drawing'
import { sellerWatermark, type PhotoOccasion } from './photo/watermark'

// Tests can't draw pictures. They read the texts of the watermark in the picture's label.
vi.mock('./photo/drawing')
vi.mock('@/platform/live-camera')

const place = {
  poiName: '天府花园',
  addressInfo: '四川省成都市高新区天府大道88号',
  province: '四川省',
  city: '成都市',
}

async function openFor(by: PhotoOccasion['by'], extras: object) {
  const app = await startTestApp()
  // The extras come last, so a test can replace parts of the place.
  const extrasobj = { by, ...place, ...extras }
  const { popup: view, answer } = await app.ask({ view: 'qdrPhotoWaterMark', extrasobj })
  return {
    view,
    tap: async (text: string) => app.user.click(await view.findByText(text)),
    answeredPicture: async () => readFile((await answer) as string),
  }
}

test('a worker chooses what is written on his photo, or gives it as it is', async () => {
  vi.mocked(canOpenCameraWithoutTap).mockReturnValue(true)
  // The list of goods may contain null, which has to be passed over.
  const { view, tap, answeredPicture } = await openFor('worker', {
    userName: '吴师傅',
    goodsList: [null, { skuName: '主题墙绘', companyFlag: 'SN', styleNumber: 'SN-018', area: 12 }],
  })
  // Rejects while there is no file input, because waitFor would accept a null as the result and
  // stop trying.
  const findCamera = () => document.querySelector('input[type=file]') ?? Promise.reject()
  const camera = await vi.waitFor(findCamera, 5000)
  // A cancelled camera brings up the hint about the permission, but the view stays usable.
  fireEvent(camera, new Event('cancel'))
  await screen.findByText('请检查并开启您的相机权限！')
  await tap('选择水印')
  await givePhotos('site.jpg')
  await view.findByRole('img', { name: /工程记录 施工技师： 吴师傅 [\d.]+ [\d:]+ 天府花园$/ })
  await tap('选择水印')
  await tap('拍照水印')
  // This watermark adds the area and the work to the worker's name, with the style number directly
  // behind the name of the goods.
  await view.findByRole('img', { name: /施工区域： 12 施工内容： 主题墙绘SN-018 施工技师： 吴师傅/ })
  await tap('选择水印')
  await tap('无水印')
  await view.findByRole('img', { name: '照片' })
  await tap('确定')
  // The picture without a watermark is answered as a JPEG file as well.
  expect((await answeredPicture()).type).toBe('image/jpeg')
})

test('a browser without a camera takes a file', async () => {
  vi.mocked(canOpenCameraWithoutTap).mockReturnValue(false)
  const { view, tap, answeredPicture } = await openFor('seller', { userName: '林晓' })
  await tap('选择图片')
  await givePhotos('site.jpg')
  await view.findByRole('img', { name: /打卡记录 客户经理： 林晓/ })
  await tap('确定')
  expect((await answeredPicture()).type).toBe('image/jpeg')
})

test('a photo whose watermark could not be drawn is no proof', async () => {
  vi.mocked(canOpenCameraWithoutTap).mockReturnValue(false)
  vi.spyOn(console, 'error').mockReturnValue()
  // Fails for one drawing only; later ones use the mock again.
  vi.mocked(drawPhoto).mockImplementationOnce(() => {
    throw new Error('No canvas')
  })
  const { view, tap } = await openFor('seller', { userName: '林晓' })
  await tap('选择图片')
  await givePhotos('site.jpg')
  await screen.findByText('图片处理失败，请重试！')
  // Confirming must not give out the photo after the failure, since it would lack its watermark.
  await tap('确定')
  await screen.findByText('图片信息错误，请重新拍照！')
  expect(view.queryByRole('img', { name: /打卡记录/ })).toBeNull()
})

test.each([
  [
    'a visit',
    {
      count: '第3次',
      visitType: '上门拜访',
      visitList: [{ memberName: '王女士' }, {}, { memberName: '张先生' }],
    },
    false,
    '打卡记录|打卡次数：第3次|打卡方式：上门拜访|拜访客户：王女士,张先生|客户经理：林晓|高新区天府大道88号',
  ],
  [
    'clocking in',
    { count: '', visitType: '上下班打卡' },
    false,
    '打卡记录|打卡方式：上下班打卡|客户经理：林晓|高新区天府大道88号',
  ],
  [
    'a prospect in a city that is its own province',
    { userName: '', addressInfo: '重庆市渝北区', province: '重庆市', city: '重庆市' },
    true,
    '拜访记录|拜 访 人：-|渝北区',
  ],
])('the watermark of %s', (_, occasion, isProspect, texts) => {
  // The occasion overrides the place, as in the last row. Province and city are cut from the
  // address: 重庆市渝北区 becomes 渝北区, although both have the same name. Visited people without a name
  // are skipped, an empty count loses its line, and a missing user name becomes a hyphen.
  const { title, lines, address } = sellerWatermark(
    { by: 'seller', userName: '林晓', ...place, ...occasion },
    isProspect,
  )
  // Turns any kind of white space into a plain space, so the expected texts can be written with
  // ordinary ones.
  expect([title, ...lines.map(line => line.join('')), address].join('|').replace(/\s/g, ' ')).toBe(texts)
})
