import { vi } from 'vitest'
import { closeView, allOpenViews } from '@/platform/views'
import { toasts } from '@/platform/dialogs'
import type { ArtOrderExtras } from '@/artpaint/detail/draft'
import type { ArtOrderStatus } from '@/artpaint/order'
import { artOrders } from '../backend/artpaint/orders'
import { inView, startTestApp } from './app'
import { signInAs } from './sign-in'

interface WantedOrder {
  status: ArtOrderStatus
  /** The id of the user who created the order. */
  creator?: number
  isSellers?: boolean
  lines?: number
}

/** Starts the app with an art-paint order. `openAs` signs in as a user and opens this order. */
export async function startWithArtOrder({
  status,
  creator = 100,
  isSellers = false,
  lines = 2,
}: WantedOrder) {
  const app = await startTestApp()
  const order = artOrders(app.world).find(
    one =>
      one.status === status &&
      one.creator.userId === creator &&
      one.sellerDispatch === isSellers &&
      new Set(one.lines.map(({ companyFlag }) => companyFlag)).size === lines,
  )!

  async function openAs(name: string, extras: ArtOrderExtras = {}, opener?: string) {
    for (const { id } of allOpenViews()) closeView(id)
    await waitUntilClosed('')
    await signInAs(name)
    const extrasobj = { artLacquerNo: order.number, parentTitle: '我的工单', ...extras }
    const view = await app.open({ view: 'page/artPaint/artPaintDetail', extrasobj }, opener)
    return { view, ...userActions(view, app.user) }
  }
  return { ...app, order, openAs }
}

type App = Awaited<ReturnType<typeof startTestApp>>

/** Returns functions that do what a user does on the page of an order or of a repair. */
export function userActions(view: Awaited<ReturnType<App['open']>>, user: App['user']) {
  const tap = async (text: string | RegExp, index = 0) => user.click((await view.findAllByText(text))[index]!)
  return {
    tap,
    /** Taps a button and reads the toast. */
    async tapAndReadToast(text: string) {
      toasts.splice(0)
      await tap(text)
      return vi.waitFor(() => toasts[0]?.text ?? Promise.reject(new Error('No toast')))
    },
    async pickToday(field: string, index = 0) {
      await user.click((await view.findAllByPlaceholderText(field))[index]!)
      await user.click((await view.findAllByText('确认')).at(-1)!)
    },
    /** Chooses workers in the field with this placeholder. */
    async chooseWorkers(place: string, workers: string | string[], index = 0) {
      await user.click((await view.findAllByPlaceholderText(place))[index]!)
      const picker = await inView('qdrCommonView')
      for (const worker of [workers].flat()) await user.click(await picker.findByText(worker))
      await user.click(picker.getByText(/^确认/))
    },
    /** Answers the notice that has opened after a tap. */
    async answerNotice(answer: string) {
      await user.click(await (await inView('qdrCustomInputAlertView')).findByText(answer))
    },
  }
}

/** Waits until a view is closed. With an empty id, it waits until all views are. */
export const waitUntilClosed = (id: string) =>
  vi.waitFor(() => {
    const open = document.querySelector(id ? `[data-view="${id}"]` : '[data-view]')
    if (open) throw new Error(`Still open: ${open.getAttribute('data-view')}`)
  })
