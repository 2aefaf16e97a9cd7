/*
 * Shows notices of two types and checks how closing them is answered. Acknowledging the holiday
 * notice or closing the colour list with the cross gives true, while going back gives undefined,
 * so a caller can tell a notice that was read from one that was left.
 */
import { expect, test } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { goBack } from '@/platform/views'

async function openNotice(tempInfo: object) {
  const app = await startTestApp()
  const { popup: notice, answer } = await app.ask({ view: 'qdrCustomNoticeView', extrasobj: { tempInfo } })
  return { app, notice, answer }
}

test('only who has read the holiday notice answers it', async () => {
  const holiday = { noticeType: 'isNewYear', title: '暂停发货', bgImageURL: '' }
  const { app, notice, answer } = await openNotice(holiday)
  const picture = await notice.findByAltText<HTMLImageElement>('暂停发货')
  expect(picture.src).toContain('NewYear')
  await app.user.click(notice.getByText('知道了'))
  expect(await answer).toBe(true)

  // Starts a second app with the same notice, since the first answer is already settled.
  const again = await openNotice(holiday)
  await again.notice.findByText('知道了')
  goBack()
  expect(await again.answer).toBeUndefined()
})

test('colours that go together are closed by the cross', async () => {
  const card = { id: 1, backgroundColor: 'rgb(1, 2, 3)', cardName: '陶土', cardNumber: 'TC-1' }
  const { app, notice, answer } = await openNotice({ noticeType: 'isColorDetail', collocationList: [card] })
  await notice.findByText('陶土')
  // The cross is looked up on the whole screen, not just inside the notice.
  await app.user.click(screen.getByRole('button', { name: '关闭' }))
  expect(await answer).toBe(true)
})
