/*
 * Drives the two list pages the way a user does and checks the answer that the opener receives.
 * `openPicker` starts the app, asks the question and returns small helpers, so each test reads as
 * a series of taps and searches that ends with awaiting `answer`.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'

async function openPicker(view: string, extrasobj: object) {
  const app = await startTestApp()
  const { popup: picker, answer } = await app.ask({ view, extrasobj })
  const row = (name: string) => picker.findByRole('button', { name })
  return {
    picker,
    // Taps one after another, because the order of the choices shows in the answer.
    tap: async (...names: string[]) => {
      for (const name of names) await app.user.click(await row(name))
    },
    search: async (text: string) => {
      const field = picker.getByPlaceholderText(/^请输入/)
      await app.user.clear(field)
      await app.user.type(field, text)
      await app.user.click(picker.getByText('搜索'))
    },
    marked: () =>
      picker.queryAllByRole('button', { pressed: true }).map(({ textContent }) => textContent?.trim()),
    // `pressed: false` finds only buttons that declare `aria-pressed="false"`, so plain buttons
    // such as "确定" are left out.
    rows: () =>
      picker.queryAllByRole('button', { pressed: false }).map(({ textContent }) => textContent?.trim()),
    answer,
  }
}

const stores = [
  { id: 1, name: '武侯店' },
  { id: 2, name: 'Ab 店' },
  { id: 3, name: '成华店' },
]

// The preset choice has the id `'1'` and the list has `1`, yet they count as the same store. "ab"
// doesn't find "Ab 店", since case matters. A choice hidden by a search is kept, and the answer
// follows the order of the taps: 3, then 2.
test('several stores are chosen across searches, which compare exactly and on demand', async () => {
  const picker = await openPicker('page/sortItemList', {
    title: '门店信息',
    // The list also works with a record that has no name.
    list: [...stores, { id: 4 }],
    chosen: [{ id: '1', name: '武侯店' }],
    several: true,
  })
  await picker.tap('成华店')
  expect(picker.marked()).toEqual(['成华店', '武侯店'])
  await picker.search('ab')
  picker.picker.getByText('没有搜索到 "ab" 相关的门店信息信息!')
  await picker.search('武')
  expect(picker.marked()).toEqual(['武侯店'])
  await picker.tap('武侯店')
  await picker.search('  ')
  expect(picker.rows()).toEqual(['Ab 店', '武侯店', '--'])
  await picker.tap('Ab 店', '确定')

  expect(await picker.answer).toEqual([stores[2], stores[1]])
})

// The answer is an empty list, which the opener can tell from no answer.
test('a reset chooses nothing, and that can be the answer', async () => {
  const regions = [{ id: '1', name: '川西' }]
  const picker = await openPicker('page/sortItemList', {
    title: '区域信息',
    list: regions,
    chosen: regions,
    several: true,
  })
  await picker.tap('重置', '确定')
  expect(await picker.answer).toEqual([])
})

// No "确定" is needed here. Tapping the store that is already chosen answers with it again.
test.each([
  ['page/sortItemList', { title: '门店', list: stores, chosen: [stores[0]] }, '武侯店', [stores[0]]],
  ['page/selectItem', { title: '门店' }, '金牛体验店', expect.objectContaining({ id: '3' })],
])('in %s one is chosen with a tap', async (view, extras, name, item) => {
  const picker = await openPicker(view, extras)
  await picker.tap(name)
  expect(await picker.answer).toEqual(item)
})
