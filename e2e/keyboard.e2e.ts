import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { startTouching, openByPush, stablePlace, signInAsSeller, test } from './app'

/** Opens a keyboard of this height, as on an iPhone: it only makes the view lower. */
const openKeyboard = (page: Page, height: number) =>
  page.setViewportSize({ width: 390, height: 844 - height })

test('the field with the focus stays above the keyboard, and what is in sight where it is', async ({
  page,
}) => {
  await signInAsSeller(page)
  await openByPush(page, 'page/guide/intentionCusVisit')
  const form = page.locator('[data-view=intentionCusVisit]')
  const [first, last] = [form.getByPlaceholder('请输入沟通内容'), form.getByPlaceholder('请输入下一步计划')]
  const isInSight = async (part: typeof first) => {
    const { y, height } = await stablePlace(part)
    return y > 100 && y + height <= (await stablePlace(form.getByRole('button', { name: '提交' }))).y
  }

  const place = await stablePlace(first)
  await first.tap()
  await openKeyboard(page, 260)
  expect(await stablePlace(first)).toEqual(place)
  await openKeyboard(page, 0)

  await last.tap()
  await openKeyboard(page, 336)
  await expect.poll(() => isInSight(last)).toBe(true)
  expect(await isInSight(form.getByText('下一步计划', { exact: true }))).toBe(true)

  // The arrows above the keyboard lead from field to field.
  await first.evaluate((field: HTMLElement) => field.focus({ preventScroll: true }))
  await expect.poll(() => isInSight(first)).toBe(true)

  // After the user has scrolled away from a field, the view must stay there, whatever the keyboard does.
  const touch = await startTouching(page)
  await touch('touchStart', [200, 400])
  for (const y of [350, 300, 200, 100]) await touch('touchMove', [200, y])
  await touch('touchEnd')
  await expect.poll(() => isInSight(first)).toBe(false)
  const away = await stablePlace(first)
  await openKeyboard(page, 380)
  expect(await stablePlace(first)).toEqual(away)

  // Above a high keyboard, there is no room for the whole text. The view must show the last line, which the user has
  // tapped.
  await openKeyboard(page, 0)
  await first.fill('客户想要浅一点的颜色，'.repeat(18))
  await first.blur()
  const { width, height } = await stablePlace(first)
  await first.tap({ position: { x: width / 2, y: height - 10 } })
  await openKeyboard(page, 530)
  const submit = form.getByRole('button', { name: '提交' })
  const isEndInSight = async () => {
    const text = await stablePlace(first)
    return text.y < 100 && text.y + text.height <= (await stablePlace(submit)).y
  }
  await expect.poll(isEndInSight).toBe(true)
})
