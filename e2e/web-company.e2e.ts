/*
 * Takes a job application on the qdrcompany page through a lost connection. The form is filled in
 * part, closed and reopened by going back, and only then completed with a city and a file. The
 * submission fails offline and succeeds online. The backend's log and its outbox show what has
 * arrived.
 */
import { expect } from 'vitest'
import { test } from './app'
import { webPageAddress } from './web-pages'

test('an application without a connection keeps its values, and arrives once when it is sent again', async ({
  page,
  backend,
}) => {
  await page.goto(webPageAddress(page, 'qdrcompany'))
  await page.getByAltText('第1页').waitFor()
  await page.mouse.move(200, 400)
  await page.mouse.wheel(0, 100)
  await page.getByAltText('第3页').waitFor({ state: 'attached' })
  await page.reload()
  await page.getByAltText('第2页').waitFor()
  // count() doesn't wait, so 第2页 has to be visible first. A missing 第4页 then means that the
  // pictures are added step by step, not all at once.
  expect(await page.getByAltText('第4页').count()).toBe(0)

  await page.getByText('投递简历').click()
  const fieldOf = (label: string) => page.locator('.van-field', { hasText: label })
  // Taps the end of the field. In the middle, the tap could count as the second part of a double tap, while the form
  // still rises.
  const openField = (label: string) => fieldOf(label).click({ position: { x: 330, y: 20 } })
  const choices = { 意向工作岗位: '店经理', 性别: '女', 最高学历: '大专' }
  for (const [label, option] of Object.entries(choices)) {
    await openField(label)
    await page.getByRole('button', { name: option, exact: true }).click()
  }
  const texts = { 姓名: '李四', 电话: '13800000001', 出生日期: '2000-02-03', 毕业时间: '2022-07-01' }
  for (const [label, text] of Object.entries(texts)) await fieldOf(label).locator('input').fill(text)

  // The back key closes one popup after another. The page stays open, and keeps what was entered.
  await page.getByRole('button', { name: '提交' }).click()
  // The city is still empty, so this message comes instead of a submission.
  await page.getByText('请选择期望工作城市').waitFor()
  await page.goBack()
  await page.getByText('请选择期望工作城市').waitFor({ state: 'hidden' })
  await openField('性别')
  await page.getByText('选择性别').waitFor()
  await page.goBack()
  await page.getByText('选择性别').waitFor({ state: 'hidden' })
  // With no popup left, this step back closes the form itself. The values aren't entered again
  // after it reopens, so the last check of the log also proves that they were kept.
  await page.goBack()
  await fieldOf('性别').waitFor({ state: 'hidden' })
  await page.getByText('投递简历').click()

  await openField('期望工作城市')
  await page.getByText('自贡').click()
  await page.getByText('确定').click()
  const file = { name: '简历.pdf', mimeType: 'application/pdf', buffer: Buffer.from('12345') }
  await page.locator('[type=file]').setInputFiles(file)

  const arrived = () => backend.world.log.filter(({ path }) => path.endsWith('/productPromotion/add'))
  await page.context().setOffline(true)
  await page.getByRole('button', { name: '提交' }).click()
  await page.getByText('申请可能已经送达').waitFor()
  await page.getByRole('button', { name: '确认' }).click()
  expect(arrived()).toEqual([])

  await page.context().setOffline(false)
  await page.getByText('简历.pdf').waitFor()
  // The second click must not send a second application: toMatchObject also compares the length of
  // the array, so two entries would fail below.
  await page.getByRole('button', { name: '提交' }).dblclick()
  await page.getByText('提交成功！').waitFor()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByText('提交成功！').waitFor({ state: 'hidden' })
  expect(arrived()).toMatchObject([
    {
      fields: { workIntention: '店经理', name: '李四', birthday: '2000-02-03', expectedWorkingCity: '自贡' },
    },
  ])
  await page.goto(new URL('/servers/main/outbox', page.url()).href)
  await page.getByText('附件 简历.pdf，5 字节').waitFor()
})
