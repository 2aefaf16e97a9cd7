/*
 * Runs `usePagedList` and `PagedList.vue` together against a server that the tests play by hand.
 * `showList` mounts a list, which asks for page 1 at once, and each request waits in `questions`
 * until a test answers it. So a test can answer late, out of order or with an error, and then read
 * the items, the state, the rows or the toasts. Further pages come from scrolling, repeated ones
 * from `refresh`, `renew` or a retry.
 */
import { fireEvent, screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { createApp, h, ref } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { scrollToEnd } from '../../test/app'
import { Refusal, TransportFailure, type ListPage } from '@/core/server/request'
import { toasts } from '@/platform/dialogs'
import { usePagedList, type PagedListOptions } from './paged-list'
import PagedList from './PagedList.vue'

type Answer = (reply: ListPage<string> | Error) => void

/**
 * Shows a list whose pages come from the test. `questions` holds the pages that were requested, each with a
 * function that answers. Each row has a text field.
 */
function showList(options?: Partial<PagedListOptions<string>>) {
  const questions: { page: number; answer: Answer }[] = []
  const ask = (page: number) =>
    new Promise<ListPage<string>>((resolve, reject) =>
      questions.push({ page, answer: reply => (reply instanceof Error ? reject(reply) : resolve(reply)) }),
    )
  let list!: ReturnType<typeof usePagedList<string>>
  const ticked = ref('')
  const drawn: string[] = []
  const app = createApp({
    setup() {
      // The text of a line is its number here, unless a test passes another `key`.
      list = usePagedList(ask, { key: item => item, ...options })
      const row = ({ item }: { item: string }) => {
        drawn.push(item)
        return h('label', [ticked.value === item ? `${item} ✓` : item, h('input')])
      }
      return () => h(PagedList<string>, { pages: list }, { default: row })
    },
  })
  app.mount(document.body.appendChild(document.createElement('div')))
  // Answers the newest request and waits until the list has left the loading state. Older requests
  // are answered through `questions` directly.
  const answer = async (reply: ListPage<string> | Error) => {
    questions.at(-1)!.answer(reply)
    await vi.waitFor(() => expect(list.state.value).not.toBe('loading'))
  }
  return { ...list, questions, answer, ticked, drawn }
}

afterEach(() => void vi.useRealTimers())

// In the case of `total`, the line left out counts too: 2 of 3 lines after page 1, then 3 of 3.
// Counting only the kept ones would give 2 of 3 at the end, and the list would never finish.
test.each([
  ['pages', { pages: 2 }, { pages: 0 }],
  ['hasNextPage', { hasNextPage: true }, { hasNextPage: false }],
  ['total', { total: 3 }, { total: 3 }],
] as const)('a list that ends by %s asks until then', async (end, first, last) => {
  const { state, answer, items, questions } = showList({ end, keep: item => item !== '停售' })
  await answer({ list: ['漆', '停售'], ...first })
  scrollToEnd()
  await answer({ list: ['砂纸'], ...last })
  expect(state.value).toBe('finished')
  expect(items.value).toEqual(['漆', '砂纸'])
  expect(questions.map(({ page }) => page)).toEqual([1, 2])
})

test('several pages are asked for at once, and stand in their order', async () => {
  const { state, answer, items, questions } = showList({ pagesAtOnce: 3 })
  await answer({ list: ['1'], pages: 5 })
  const asked = () => questions.map(({ page }) => page)
  // Four of five pages are still to come, so three are asked for together. The next scroll finds
  // only one left.
  scrollToEnd()
  await vi.waitFor(() => expect(asked()).toEqual([1, 2, 3, 4]))
  // `questions[1]` is page 2, and so on. Page 4 answers first, but `Promise.all` keeps the order
  // of the requests.
  for (const page of [3, 2, 1]) questions[page]!.answer({ list: [`${page + 1}`] })
  await vi.waitFor(() => expect(state.value).toBe('idle'))
  scrollToEnd()
  await vi.waitFor(() => expect(asked()).toEqual([1, 2, 3, 4, 5]))
  await answer({ list: ['5'] })
  expect(state.value).toBe('finished')
  expect(items.value).toEqual(['1', '2', '3', '4', '5'])
})

test('a new page leaves the rows before it as they are, and a tick reaches them all the same', async () => {
  const { answer, ticked, drawn } = showList()
  await answer({ list: ['漆'], pages: 2 })
  scrollToEnd()
  await answer({ list: ['砂纸'] })
  await screen.findByText('砂纸')
  expect(drawn).toEqual(['漆', '砂纸'])
  ticked.value = '漆'
  await screen.findByText('漆 ✓')
})

test('a page that failed is asked for again at the next scroll, once', async () => {
  vi.useFakeTimers()
  const { answer, items, questions } = showList()
  await answer({ list: ['漆'], pages: 2 })
  scrollToEnd()
  await answer(new TransportFailure('abort'))
  fireEvent.scroll(document)
  expect(questions).toHaveLength(2)
  await vi.advanceTimersByTimeAsync(1000)
  fireEvent.scroll(document)
  // By now the list is loading, so `loadMore` does nothing and page 2 is asked for just once more.
  fireEvent.scroll(document)
  expect(questions.map(({ page }) => page)).toEqual([1, 2, 2])
  await answer({ list: ['砂纸'] })
  expect(items.value).toEqual(['漆', '砂纸'])
})

test('only a first page that is refused without a reason reads as a list without lines', async () => {
  const { answer, failure, items, refresh, renew } = showList({ refused: '没有记录' })
  await answer(new Refusal({ code: -1 }))
  expect(failure.value).toBe('没有记录')
  void refresh()
  await answer({ list: ['漆'] })
  // When the last line has gone, the server refuses without a reason. A busy server gives a reason: then the line
  // stays.
  void renew()
  await answer(new Refusal({ code: -1, message: '系统繁忙' }))
  expect(items.value).toEqual(['漆'])
  void renew()
  await answer(new Refusal({ code: -1 }))
  await screen.findByText('没有记录')
  expect(items.value).toEqual([])
  void refresh()
  await answer({ list: ['漆'], pages: 2 })
  scrollToEnd()
  // `refused` replaces the missing reason for page 1 only. Page 2 gets the general message, and
  // the lines stay.
  await answer(new Refusal({ code: -1 }))
  expect(failure.value).toBe('操作失败，请重试！')
})

test('a page that has lost its last line may be refused: the list ends before it', async () => {
  const { renew, answer, items, questions, state } = showList({ refused: '没有记录' })
  await answer({ list: ['漆', '砂纸'], pages: 2 })
  scrollToEnd()
  await answer({ list: ['滚筒'] })
  void renew()
  questions[2]!.answer({ list: ['漆', '砂纸'], pages: 1 })
  // Counts as a page without lines. If it were thrown, `Promise.all` would fail and the new page 1
  // would be lost too.
  questions[3]!.answer(new Refusal({ code: -1 }))
  await vi.waitFor(() => expect(state.value).toBe('finished'))
  expect(items.value).toEqual(['漆', '砂纸'])
})

test('the answer to an older question is dropped', async () => {
  const { reload, answer, questions } = showList()
  void reload()
  // Answers the request of `reload`. The one from mounting is still open and gets its reply last.
  await answer({ list: ['新'] })
  questions[0]!.answer({ list: ['旧'] })
  await screen.findByText(/新/)
  expect(screen.queryByText(/旧/)).toBeNull()
})

test('after a change the pages shown are asked for again, and the user keeps his place, also when that fails', async () => {
  const { renew, answer, items, questions, state } = showList()
  await answer({ list: ['漆', '砂纸'], pages: 3 })
  scrollToEnd()
  await answer({ list: ['滚筒'], pages: 3 })
  const renewed = renew()
  // Fails page 2, the newest request. Page 1 is still open, but one failure is enough to end the
  // renewal, and no line is touched.
  await answer(new TransportFailure('abort'))
  expect(await renewed).toBe(false)
  expect(items.value).toEqual(['漆', '砂纸', '滚筒'])
  expect(toasts).toHaveLength(0)
  await userEvent.click(await screen.findByText('加载失败，点击重试'))
  // The retry asks for both pages together, so the last two requests are pages 1 and 2. The new
  // count of 2 pages replaces the 3 from before and ends the list.
  const [first, second] = questions.slice(-2)
  second!.answer({ list: ['刷子'] })
  first!.answer({ list: ['漆', '滚筒'], pages: 2 })
  await vi.waitFor(() => expect(state.value).toBe('finished'))
  expect(questions.map(({ page }) => page)).toEqual([1, 2, 1, 2, 1, 2])
  expect(items.value).toEqual(['漆', '滚筒', '刷子'])
})

test('a line that comes again stands in the list once, and keeps what was typed in its row', async () => {
  const { refresh, answer, items } = showList()
  await answer({ list: ['漆', '砂纸'], pages: 2 })
  scrollToEnd()
  await answer({ list: ['砂纸', '刷子'] })
  expect(items.value).toEqual(['漆', '砂纸', '刷子'])

  await userEvent.type(screen.getByLabelText('漆'), '12')
  void refresh()
  await answer({ list: ['新品', '漆'] })
  await screen.findByText('新品')
  const typed = screen.getAllByRole<HTMLInputElement>('textbox').map(({ value }) => value)
  // 漆 is now the second row. Its field must move with it: a field bound to the position would
  // leave 12 beside 新品.
  expect(typed).toEqual(['', '12'])
})

// Each case gives page 1, page 2 and the joined list. 2 布 takes the place of 2 砂纸. Two equal lines
// in one page both stay, and the one on page 2 replaces the latter of them. If a page uses a
// number twice, that number identifies no line, and whole lines are compared.
test.each([
  [
    'with a number comes again, changed or not',
    ['1 漆', '2 砂纸'],
    ['2 布', '3 刷子'],
    ['1 漆', '2 布', '3 刷子'],
  ],
  ['without a number comes again as it was', ['漆', '漆'], ['漆', '刷子'], ['漆', '漆', '刷子']],
  ['shares its number with others', ['1 漆', '1 布'], ['1 布', '1 刷子'], ['1 漆', '1 布', '1 刷子']],
])('no line vanishes when one %s', async (_, first, second, all) => {
  const { answer, items } = showList({ key: item => /\d/.exec(item)?.[0] })
  await answer({ list: first, pages: 2 })
  scrollToEnd()
  await answer({ list: second })
  expect(items.value).toEqual(all)
  expect(screen.getAllByRole('textbox')).toHaveLength(all.length)
})

test('a failure is told where it can be read: on an empty page, otherwise in a toast', async () => {
  const { refresh, answer } = showList()
  await answer(new TransportFailure('abort'))
  await screen.findByText('网络连接中断，请重试！')
  expect(toasts).toHaveLength(0)
  await userEvent.click(screen.getByText('重试'))
  await answer({ list: ['漆'] })
  // 漆 stays on the screen during the refresh, so there is no empty page to hold the message.
  void refresh()
  await answer(new TransportFailure('timeout'))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('网络连接超时，请重试！'))
  screen.getByText('漆')
})
