import { listedYear } from '@/core/texts/dates'
import { withoutSpaces } from '@/core/texts/format'
import { post, type Page } from '@/core/server/request'
import { isChannelSales } from '@/core/rules'
import { chosenPriceList } from '@/core/user/staff'
import { identities, me } from '@/core/user'
import type { ListedOrder } from '../order'

/** What the openers of the order list ask for. */
export interface OrderListExtras {
  /** 1: orders to be paid; 2: those to be received; "dai", "yi": those that staff pay for others; "cuspg": a firm's. */
  type?: 1 | 2 | '1' | '2' | 'dai' | 'yi' | 'cuspg' | 'jmsKeepAccounts'
  /** From the home only deliveries on their way are shown. */
  fromPage?: 'index'
  /** The member whose orders staff look at. */
  lookCusid?: number | string
  /** The decoration company whose orders they look at, or the store whose books. */
  storeid?: number | string
  cusName?: string
  /** 1: they only look. */
  isNoButton?: number | string
  /** "order": the checkout beneath is finished. */
  fromView?: 'order'
}

/** The tabs, with the code of their orders. */
export const tabs = { 全部: '', 待发货: 6, 待收货: 2, 已完成: 3, 已取消: 4 } as const
export type TabName = keyof typeof tabs

export interface Question {
  page: number
  tab: TabName
  /** As typed. */
  text: string
  /** Only orders of the last year are listed; a search finds them all. */
  isSearch: boolean
}

interface Mode {
  title: string
  /** In place of it when a customer is named, after his name. */
  ofCustomer?: string
  hasTabs?: boolean
  isSearched?: boolean
  /** Whatever the user orders stands in it. */
  hasNewest?: boolean
  ask: (question: Question) => Promise<OrderPage | undefined>
}

export type OrderPage = Page<ListedOrder> & {
  /** All lines belong to this contract. */
  contractNumber?: string
}

const size = 6

/** Whose orders are listed: the user's own, or those of the member whom staff look at. */
export const ownerOf = ({ lookCusid }: Pick<OrderListExtras, 'lookCusid'>) =>
  lookCusid ? { userId: lookCusid, identityType: identities.member } : me()

const lastYear = ({ isSearch }: Question) => (isSearch ? {} : listedYear())

/** Users of retail channels look at the store that they have chosen. */
const channelStore = () => {
  const storeId = isChannelSales() && chosenPriceList()?.store?.storeId
  return storeId ? { storeId } : {}
}

/** The list of an owner's orders, with a search of its own that answers without pages. */
export function ordersOf({ userId, identityType }: ReturnType<typeof ownerOf>, more: object = {}) {
  return async (question: Question, showStatus: number | string = tabs[question.tab]) => {
    const fields = { userID: userId, identityType, ...channelStore(), ...more }
    const condition = withoutSpaces(question.text)
    if (condition) {
      const found = await post<ListedOrder[] | OrderPage>('/app/order/search', {
        ...fields,
        showStatus: '',
        condition,
      })
      return Array.isArray(found) ? { list: found } : found
    }
    const { page } = question
    const asked = { ...fields, showStatus, page, size, ...lastYear(question) }
    return post<OrderPage | undefined>('/app/order/list', asked)
  }
}

/** What the list shows, and how it asks for it. Without extras it is the tab of the user's own orders. */
export function modeOf(extras?: OrderListExtras): Mode {
  const { type, fromPage, storeid = '' } = extras ?? {}
  const owner = ownerOf(extras ?? {})
  const deliveryType = extras ? { deliveryType: '' } : {}
  const orders = ordersOf(owner, deliveryType)
  const keyed =
    (path: string, fields: object = owner) =>
    ({ page, text }: Question, more: object = {}) =>
      post<OrderPage | undefined>(path, {
        ...fields,
        ...deliveryType,
        page,
        size,
        ...(text && { keywords: text }),
        ...more,
      })

  if (type === 'dai')
    return { title: '专供客户代付款清单', isSearched: true, ask: keyed('/app/order/payForAnother/list') }
  if (type === 'yi')
    return {
      title: '专供客户已付款清单',
      isSearched: true,
      ask: keyed('/app/order/list/sellerManager/payFor'),
    }
  if (type === 'cuspg') {
    const ask = keyed('/app/order/fitCompany/list', {
      storeId: storeid,
      identityType: identities.projectManager,
    })
    return {
      title: '我的订单',
      ofCustomer: '订单',
      hasTabs: true,
      isSearched: true,
      ask: question => ask(question, { showStatus: tabs[question.tab], ...lastYear(question) }),
    }
  }
  if (type === 'jmsKeepAccounts') {
    const books = ordersOf(owner, { deliveryType: 'SELF_TAKE', storeId: storeid })
    return { title: '门店出货记账', isSearched: true, ask: question => books(question) }
  }
  if (fromPage === 'index') {
    const ask = keyed('/app/delivery/logistics/list')
    return {
      title: '待收货',
      ofCustomer: '待收货订单',
      ask: question => (question.text ? orders(question) : ask(question)),
    }
  }
  if (String(type) === '1')
    return { title: '待付款', ofCustomer: '待付款订单', ask: question => orders(question, 1) }
  return {
    title: '我的订单',
    ofCustomer: '订单',
    hasTabs: true,
    isSearched: true,
    hasNewest: !extras?.lookCusid,
    ask: question => orders(question),
  }
}
