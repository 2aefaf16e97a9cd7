/*
 * Checks how the app treats taps, long presses, swipes and keys that come at awkward moments. Most
 * clicks go to fixed coordinates, so that whatever lies under the point receives them, as with a
 * finger. The first two tests put elements of their own into the page, and the others use the
 * app's screens. The fixed waits between taps are part of what is tested, while polls and
 * `waitFor` wait for results.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { startTouching, openByPush, stablePlace, signInAsSeller, test } from './app'

/** Slows the processor down, as on a phone. */
async function slowDown(page: Page, rate: number) {
  // A rate of 4 makes the page's scripts run four times slower, and 1 is the normal speed.
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate })
}

interface Tap {
  /** The name of the button that was hit. */
  hit: string
  /** How long the user had seen the button, in milliseconds. */
  seen: number
  /**
   * When the click happened, on the page's own clock, so that two taps can be subtracted from each
   * other.
   */
  time: number
}

test('the second of two quick taps never hits what has just come under the finger', async ({ page }) => {
  await page.getByRole('button', { name: '立即体验' }).click()
  // Shows a button that another one replaces after a while, as when a sheet opens or the next record comes.
  await page.evaluate(() => {
    const frame = document.createElement('div')
    frame.style.cssText = 'position: fixed; inset: 0; z-index: 9999; background: white'
    const taps: Tap[] = []
    const show = (name: string) => {
      const button = document.createElement('button')
      button.style.cssText = 'position: absolute; top: 200px; width: 200px; height: 60px'
      button.textContent = name
      frame.replaceChildren(button)
      // The browser has drawn the button two frames later.
      let drawn = Infinity
      // The frame's time and a click's `timeStamp` are on the same clock. A click before the
      // second frame is subtracted from Infinity, and the resulting minus Infinity fails every
      // check of `seen` below.
      requestAnimationFrame(() => requestAnimationFrame(time => (drawn = time)))
      button.onclick = ({ timeStamp }) => {
        taps.push({ hit: name, seen: timeStamp - drawn, time: timeStamp })
        if (name !== 'first') return
        // The layer covers the button while the app seems to work. When it goes, the first button
        // is free again for `rest` milliseconds. With a wait of 150 and a rest of 60, the second
        // button comes about 210 ms after the tap.
        if (works)
          frame.insertAdjacentHTML('beforeend', '<div class="waiting" style="position: fixed; inset: 0">')
        setTimeout(() => {
          frame.querySelector('.waiting')?.remove()
          setTimeout(() => show('second'), rest)
        }, wait)
      }
    }
    // `begin` sets these three before it shows the first button, and the click on that button
    // reads them.
    let [wait, rest] = [0, 0]
    let works = false
    Object.assign(window, {
      taps,
      begin: (delay: number, isWork: boolean, moment: number) => {
        ;[wait, rest, works] = [delay, moment, isWork]
        // Empties the array in place, because `window.taps` refers to this same array.
        taps.length = 0
        show('first')
      },
    })
    document.body.append(frame)
  })
  const hits = () => page.evaluate(() => (window as unknown as { taps: Tap[] }).taps)
  const begin = (...how: [delay: number, isWork?: boolean, moment?: number]) =>
    page.evaluate(how => (window as unknown as { begin: (...how: unknown[]) => void }).begin(...how), how)

  // With `isWork`, the app is covered after the first tap, and the user needs longer to read the result. With `moment`,
  // the first button shows again for this number of milliseconds before the second one comes.
  for (const [rate, delay, gap, isWork = false, moment = 0] of [
    [1, 0, 100],
    [1, 0, 700],
    [1, 500, 700],
    [4, 0, 300],
    [4, 500, 700],
    [1, 100, 900, true],
    [4, 300, 1100, true],
    [1, 150, 850, true, 60],
  ] as [rate: number, delay: number, gap: number, isWork?: boolean, moment?: number][]) {
    await slowDown(page, rate)
    await begin(delay, isWork, moment)
    // The first button must have been in sight for long enough, or the first tap would have no
    // effect and the second button would never come.
    await page.waitForTimeout(800)
    await page.mouse.click(100, 230)
    await page.waitForTimeout(gap)
    await page.mouse.click(110, 225)
    const [first, ...others] = await hits()
    // On a busy machine, the second tap can still hit the first button.
    const second = others.find(({ hit }) => hit === 'second')
    // No tap reached the second button, so nothing was hit too early and there is nothing to
    // measure.
    if (!second) continue
    const text = `${delay} ms, ${gap} ms, slowed ${rate} times`
    // With a delay of 500 and a gap of 700, the second button has been in sight for only about 200
    // ms, so that tap must not get through. After work the bound is higher: a delay of 100 and a
    // gap of 900 leave about 800 ms, which is still too short.
    expect(second.seen, text).toBeGreaterThan(isWork ? 950 : 450)
    // Having seen the button isn't enough. With no delay and a gap of 700, the user has seen it
    // for almost 700 ms, but the tap follows the first one too closely.
    expect(second.time - first!.time, text).toBeGreaterThan(740)
  }

  // A button reacts only after the user has seen it for a while. Taps that come too early have no effect, and this time
  // begins anew.
  await slowDown(page, 1)
  await begin(0)
  await page.waitForTimeout(800)
  // The first of these taps brings the second button, and the other three come too early for it.
  // Only the pause after the loop gives it enough time, so the last tap must hit it.
  for (let tap = 0; tap < 4; tap++) {
    await page.mouse.click(100, 230)
    await page.waitForTimeout(150)
  }
  await page.waitForTimeout(800)
  await page.mouse.click(100, 230)
  expect((await hits()).at(-1)).toMatchObject({ hit: 'second' })
})

test('a field that comes under the finger does not take the focus of a second quick tap', async ({
  page,
}) => {
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.evaluate(() => {
    const [button, field] = [document.createElement('button'), document.createElement('input')]
    button.style.cssText = field.style.cssText =
      'position: fixed; inset: 200px auto auto 0; z-index: 9999; width: 200px; height: 60px'
    // The field has the same style as the button, so it appears exactly under the finger.
    button.onclick = () => button.replaceWith(field)
    document.body.append(button)
  })
  const tap = () => page.mouse.click(100, 230)
  const focused = () => page.evaluate(() => document.activeElement?.tagName)
  await page.waitForTimeout(800)
  await tap()
  await page.waitForTimeout(300)
  await tap()
  expect(await focused()).not.toBe('INPUT')
  // After a pause the same tap must work, which shows that the field was only protected for a
  // while and isn't blocked for good.
  await page.waitForTimeout(800)
  await tap()
  expect(await focused()).toBe('INPUT')
})

test('an alert closes for whoever taps on and on, and what lies beneath it hears nothing', async ({
  page,
}) => {
  await signInAsSeller(page)
  await openByPush(page, 'page/personal/address')
  const addresses = page.locator('[data-view=address]')
  await addresses.getByText('删除', { exact: true }).first().click()
  await page.waitForTimeout(800)
  // The view marks itself as soon as any click bubbles up to it. The listener comes after the tap
  // on the delete button, so that this one doesn't count.
  await addresses.evaluate(view => view.addEventListener('click', () => view.setAttribute('data-hit', '')))
  await page.getByRole('button', { name: '确认', exact: true }).click()
  const alert = page.getByText('删除成功！')
  await alert.waitFor()
  // The place is measured once, while the button is there. The later taps go on hitting the same
  // point after the alert has closed.
  const { x, y, width, height } = await stablePlace(page.getByRole('button', { name: '知道了' }))
  for (let tap = 0; tap < 6; tap++) {
    await page.mouse.click(x + width / 2, y + height / 2)
    await page.waitForTimeout(600)
  }
  expect(await alert.isVisible()).toBe(false)
  // The attribute would be an empty text after a hit, and is null only if no click arrived.
  expect(await addresses.getAttribute('data-hit')).toBeNull()
})

test('ten quick taps on a stepper count as ten', async ({ page }) => {
  await signInAsSeller(page)
  await page.getByText('为您推荐').click()
  const row = page.locator('[data-view=hotGoods] article').first()
  await row.getByRole('button', { name: '加入下料清单' }).click()
  const plus = await stablePlace(row.locator('.van-stepper__plus'))
  await page.waitForTimeout(600)
  for (let tap = 0; tap < 10; tap++) {
    await page.mouse.click(plus.x + plus.width / 2, plus.y + plus.height / 2)
    await page.waitForTimeout(40)
  }
  // The button that adds the goods has already put 1 there, and ten taps make 11. A tap taken for
  // a repeated one would leave the number lower.
  await expect.poll(() => row.getByRole('spinbutton').inputValue()).toBe('11')
})

test('a thumb that rests on a plus counts on, and one that scrolls the list from there orders nothing', async ({
  page,
}) => {
  await signInAsSeller(page)
  await page.getByText('为您推荐').click()
  const row = page.locator('[data-view=hotGoods] article').nth(2)
  await row.getByRole('button', { name: '加入下料清单' }).click()
  const quantity = async () => Number(await row.getByRole('spinbutton').inputValue())
  const plus = row.getByRole('button', { name: '增加' })
  const touch = await startTouching(page)
  // Puts a finger on the middle of the plus and returns a function that moves it. The place is
  // measured anew on each call, and the offsets count from there. An upward move is subtracted,
  // because y grows downwards.
  const put = async () => {
    const { x, y, width, height } = await stablePlace(plus)
    const [middle, top] = [x + width / 2, y + height / 2]
    await touch('touchStart', [middle, top])
    return (across: number, up: number) => touch('touchMove', [middle + across, top - up])
  }

  const tremble = await put()
  // The finger rests for about 1.5 seconds and trembles by at most 2 px across and 3 px up. Such
  // small moves must not end the counting.
  for (let time = 0; time < 30; time++) {
    await tremble(time % 3, time % 4)
    await page.waitForTimeout(50)
  }
  await touch('touchEnd')
  const counted = await quantity()
  expect(counted).toBeGreaterThan(4)

  const { y } = await stablePlace(plus)
  const scroll = await put()
  // The finger moves up 3 px at a time, to 117 px after about 1.2 seconds. It is slow enough that
  // the start could pass for a resting thumb.
  for (let up = 0; up < 120; up += 3) {
    await scroll(0, up)
    await page.waitForTimeout(30)
  }
  await touch('touchEnd')
  // The plus has to have moved up with the list, or the unchanged quantity would prove nothing
  // about scrolling.
  expect(y - (await stablePlace(plus)).y).toBeGreaterThan(60)
  expect(await quantity()).toBe(counted)
})

test('a finger on a text of a card opens the card, and calls nobody whose number stands beside it', async ({
  page,
}) => {
  await signInAsSeller(page)
  await openByPush(page, 'page/guide/debateAudit')
  const { x, y, width } = await stablePlace(
    page.locator('[data-view=debateAudit]').getByText('欠款金额').first(),
  )
  const touch = await startTouching(page)
  await page.waitForTimeout(800)
  await touch('touchStart', [x + width / 2, y + 4, 16])
  await touch('touchEnd')
  // The order can only open if the touch counted for the card, not for the number beside the text.
  await page.locator('[data-view=myOrderDetail]').waitFor({ timeout: 5000 })
})

test('whoever turns back can tap the next row at once', async ({ page }) => {
  await signInAsSeller(page)
  await page.getByText('为您推荐').click()
  const firstRow = page.locator('[data-view=hotGoods] article h3').first()
  await firstRow.waitFor()
  // The page has slid in, and the user has read it.
  await page.waitForTimeout(1500)
  // Measured once and used for all three rounds, so the list must also come back to the same
  // scroll position each time.
  const row = await stablePlace(firstRow)
  const detail = page.locator('[data-view=goodsDetails]')
  for (let time = 0; time < 3; time++) {
    await page.mouse.click(row.x + 20, row.y + 10)
    await detail.waitFor({ timeout: 5000 })
    await page.goBack()
    // The next round taps as soon as the detail has left the page, without a further pause.
    await detail.waitFor({ state: 'detached' })
  }
})

test('quick taps on the next value turn a date wheel on', async ({ page }) => {
  await signInAsSeller(page)
  for (const name of ['我的', '欠款查询', '还款记录'])
    await page.getByText(name, { exact: true }).last().click()
  const month = page.locator('[data-view=repayment] .month')
  // `parseInt` keeps only the number at the beginning of the text, here the year.
  const before = parseInt(await month.innerText())
  await month.click()
  const years = page.locator('.van-picker-column').first()
  await years.waitFor()
  await page.waitForTimeout(800)
  const { x, y, width, height } = await stablePlace(years)
  for (let tap = 0; tap < 3; tap++) {
    // The point 44 px above the middle lies on the value before the chosen one. Each tap must turn
    // the wheel by one, so three taps lead from 2024 to 2021.
    await page.mouse.click(x + width / 2, y + height / 2 - 44)
    await page.waitForTimeout(300)
  }
  await page.getByText('确认', { exact: true }).click()
  await expect.poll(async () => parseInt(await month.innerText())).toBe(before - 3)
})

test('a colour that is tapped while a swipe still runs on stays chosen', async ({ page }) => {
  await page.getByRole('button', { name: '立即体验' }).click()
  await page.getByText('空间用色').click()
  await page.getByRole('button', { name: '天空灰' }).click()
  const detail = page.locator('[data-view=qdrColorDetail]')
  await detail.getByText('(3/18)').waitFor()

  const touch = await startTouching(page)
  await touch('touchStart', [330, 150])
  // The finger moves left in six steps, from 290 to 90, which leads to the next colour.
  for (let x = 290; x > 80; x -= 40) await touch('touchMove', [x, 150])
  await touch('touchEnd')
  await detail.getByText('(4/18)').waitFor()
  // The event goes straight to the button. An ordinary click would first wait until the button
  // stands still, and the swipe would be over by then.
  await detail.getByRole('button', { name: /^鼠尾草 W/ }).dispatchEvent('click')
  // By now the swipe has come to rest.
  await page.waitForTimeout(800)
  expect(await detail.getByRole('strong').innerText()).toBe('鼠尾草')
  // The name alone could be right while the pictures have slid on, so the panorama of the chosen
  // colour must also stand at the left edge.
  expect(await stablePlace(detail.getByRole('button', { name: '鼠尾草全景图' }))).toMatchObject({ x: 0 })
})

test('a swipe that begins on a map scrolls its page; two fingers move the map', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 568 })
  await signInAsSeller(page)
  await openByPush(page, 'page/guide/visitMyCustomer2')
  await page.getByRole('button', { name: '允许' }).click()
  const map = page.locator('.leaflet-container')
  const pin = map.locator('.van-icon-location')
  await pin.waitFor()
  const at = async (place: typeof map) => (await place.boundingBox())!
  // Returns the pin's place within the map. Scrolling the page moves both alike and leaves it
  // unchanged, while moving the map changes it.
  const onMap = async () => {
    const [box, { x, y }] = [await at(map), await at(pin)]
    return [Math.round(x - box.x), Math.round(y - box.y)]
  }

  const touch = await startTouching(page)
  const swipe = async (...fingers: number[]) => {
    const { y: top } = await at(map)
    // All fingers are at the same height, 100 px below the map's upper edge, and move up together
    // by `by` pixels.
    const places = (by: number) => fingers.map((x): [number, number] => [x, top + 100 - by])
    await touch('touchStart', ...places(0))
    for (let by = 10; by <= 90; by += 10) await touch('touchMove', ...places(by))
    await touch('touchEnd')
    await page.waitForTimeout(600)
    // Tells how far the map has risen on the screen, which is how far the page has scrolled.
    return top - (await at(map)).y
  }
  // The permission's dialog fades away over the map.
  await page.locator('.van-overlay:visible').waitFor({ state: 'hidden' })
  const before = await onMap()
  expect(await swipe(200)).toBeGreaterThan(50)
  expect(await onMap()).toEqual(before)
  // Two fingers must leave the page where it is. The pin then has to rise by more than 50 px
  // within the map.
  expect(await swipe(120, 280)).toBe(0)
  expect((await onMap())[1]).toBeLessThan(before[1]! - 50)
})

test('a key answers no question that has only just come', async ({ page }) => {
  await signInAsSeller(page)
  await openByPush(page, 'page/guide/intentionCusVisit')
  await page.getByPlaceholder('请输入沟通内容').fill('浅色')
  const question = page.getByText('您已编辑信息，关闭后数据将会丢失！')
  await page.goBack()
  await question.waitFor()
  // A barcode scanner types as fast as this.
  for (const key of ['6', '9', 'Enter']) await page.keyboard.press(key)
  // The question has now been in sight for a while, so the same key that was ignored before must
  // answer it.
  await page.waitForTimeout(900)
  expect(await question.isVisible()).toBe(true)
  await page.keyboard.press('Enter')
  await page.locator('[data-view=intentionCusVisit]').waitFor({ state: 'detached' })
})
