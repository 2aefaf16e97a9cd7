import { periodFromYearAgoOnward } from '@/core/texts/dates'
import { withoutSpaces } from '@/core/texts/format'
import { post, type ListPage } from '@/core/server/request'
import { isChannelSalesStaff } from '@/core/rules'
import { chosenPriceList } from '@/core/user/staff'
import { identities, me } from '@/core/user'
import type { OrderSummary } from '../order'

export interface OrderListExtras {
  /**
   * 1: unpaid orders. 2: orders to be received. "dai", "yi": unpaid and paid orders that staff pay for
   * customers. "cuspg": orders of a decoration company. "jmsKeepAccounts": goods that a store has handed out.
   */
  type?: 1 | 2 | '1' | '2' | 'dai' | 'yi' | 'cuspg' | 'jmsKeepAccounts'
  /** "index": the list was opened from the home, and only shows deliveries on their way. */
  fromPage?: 'index'
  /** The member whose orders staff look at. */
  lookCusid?: number | string
  /** The id of the decoration company or the store whose orders are listed. */
  storeid?: number | string
  cusName?: string
  /** 1: the user can only follow the deliveries. */
  isNoButton?: number | string
  /** "order": the checkout has opened the list after a new order. The other screens are then closed. */
  fromView?: 'order'
}

/** The tabs of the list, with the code that the server uses for their orders. */
export const orderListTabs = { 全部: '', 待发货: 6, 待收货: 2, 已完成: 3, 已取消: 4 } as const
export type OrderTab = keyof typeof orderListTabs

export interface OrderListQuestion {
  page: number
  tab: OrderTab
  /** The search text as the user has typed it. Empty if nothing is searched. */
  text: string
  /** A search finds orders of all years. Without it, the server only lists the last year. */
  isSearch: boolean
}

interface OrderListSettings {
  title: string
  /** The title after the name of a customer, such as "订单" in "【李业主】的订单". */
  ofCustomer?: string
  hasTabs?: boolean
  hasSearch?: boolean
  /**
   * The list contains every new order of the user. Once the user has seen it, the app stops asking whether an order is
   * a duplicate.
   */
  hasNewest?: boolean
  ask: (question: OrderListQuestion) => Promise<OrderPage | undefined>
}

export type OrderPage = ListPage<OrderSummary> & {
  /** The contract that all orders of the list belong to. Missing for other lists. */
  contractNumber?: string
}

const size = 6

/** Returns whose orders are listed: those of the member whom staff look at, or the user's own. */
export const orderListOwner = ({ lookCusid }: Pick<OrderListExtras, 'lookCusid'>) =>
  lookCusid ? { userId: lookCusid, identityType: identities.member } : me()

const lastYear = ({ isSearch }: OrderListQuestion) => (isSearch ? {} : periodFromYearAgoOnward())

/** Returns the store that a user of a retail channel has chosen. */
const channelStore = () => {
  const storeId = isChannelSalesStaff() && chosenPriceList()?.store?.storeId
  return storeId ? { storeId } : {}
}

/**
 * Returns a function that asks the server for the orders of `userId`. Search results come all at once, not in
 * pages.
 */
function orderListLoader({ userId, identityType }: ReturnType<typeof orderListOwner>, more: object = {}) {
  return async (question: OrderListQuestion, showStatus: number | string = orderListTabs[question.tab]) => {
    const fields = { userID: userId, identityType, ...channelStore(), ...more }
    const condition = withoutSpaces(question.text)
    if (condition) {
      const found = await post<OrderSummary[] | OrderPage>('/app/order/search', {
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

/** Returns what the list shows and how it asks the server. Without extras, it is the tab with the user's own orders. */
export function orderListSettings(extras?: OrderListExtras): OrderListSettings {
  const { type, fromPage, storeid = '' } = extras ?? {}
  const owner = orderListOwner(extras ?? {})
  const deliveryType = extras ? { deliveryType: '' } : {}
  const orders = orderListLoader(owner, deliveryType)
  const listLoader =
    (path: string, fields: object = owner) =>
    ({ page, text }: OrderListQuestion, more: object = {}) =>
      post<OrderPage | undefined>(path, {
        ...fields,
        ...deliveryType,
        page,
        size,
        ...(text && { keywords: text }),
        ...more,
      })

  if (type === 'dai')
    return {
      title: '专供客户代付款清单',
      hasSearch: true,
      ask: listLoader('/app/order/payForAnother/list'),
    }
  if (type === 'yi')
    return {
      title: '专供客户已付款清单',
      hasSearch: true,
      ask: listLoader('/app/order/list/sellerManager/payFor'),
    }
  if (type === 'cuspg') {
    const ask = listLoader('/app/order/fitCompany/list', {
      storeId: storeid,
      identityType: identities.projectManager,
    })
    return {
      title: '我的订单',
      ofCustomer: '订单',
      hasTabs: true,
      hasSearch: true,
      ask: question => ask(question, { showStatus: orderListTabs[question.tab], ...lastYear(question) }),
    }
  }
  if (type === 'jmsKeepAccounts') {
    const books = orderListLoader(owner, { deliveryType: 'SELF_TAKE', storeId: storeid })
    return { title: '门店出货记账', hasSearch: true, ask: question => books(question) }
  }
  if (fromPage === 'index') {
    const ask = listLoader('/app/delivery/logistics/list')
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
    hasSearch: true,
    hasNewest: !extras?.lookCusid,
    ask: question => orders(question),
  }
}
