import { timeAgo } from '@/core/texts/date-diff'
import { formatServerMoment } from '@/core/texts/dates'
import type { Target } from '@/core/app/destinations'
import { refreshUnreadMessages } from '@/core/server/feeds'
import { post } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'

export interface OfficeNotice {
  id: number
  title?: string
  messageType?: string
  createTime?: number | string
  /** The text of the message, as HTML. */
  detailed?: string
}

export interface DeliveryNews {
  orderNo: string
  createTime?: string
}

/** A row in a list of messages. */
export interface Message {
  id: number | string
  title: string
  kind?: string
  time: string
  /** The screen that a tap on the message opens. */
  to: Target
}

interface MessageKind {
  title: string
  list: 'page/personal/infoList' | 'page/personal/deliveryInform'
  icon: string
  empty: string
  load: () => Promise<Message[]>
}

/** The server marks the messages as read when it sends them, so the number of unread ones is loaded again. */
const loadAndMarkRead = async <T>(path: string, fields: object) =>
  (await post<T[] | undefined>(path, fields).finally(refreshUnreadMessages)) ?? []

export const messageKinds: Record<'notices' | 'deliveries', MessageKind> = {
  notices: {
    title: '通知消息',
    list: 'page/personal/infoList',
    icon: 'volume-o',
    empty: '暂无通知消息',
    async load() {
      const notices = await loadAndMarkRead<OfficeNotice>('/app/user/message/list', me())
      return notices.map(({ id, title = '', messageType: kind, createTime }) => ({
        id,
        title,
        kind,
        time: timeAgo(createTime),
        to: { view: 'page/personal/infoDetail', extrasobj: { infoid: id } },
      }))
    },
  },
  deliveries: {
    title: '物流消息',
    list: 'page/personal/deliveryInform',
    icon: 'logistics',
    empty: '暂无物流消息',
    async load() {
      const news = await loadAndMarkRead<DeliveryNews>('/app/delivery/message', meAsUserID())
      return news.map(({ orderNo, createTime }, place) => ({
        // An order can have several messages, so each id ends in a number. The oldest message has the number 1: its id
        // stays the same when new messages come.
        id: `${orderNo} ${news.slice(place).filter(one => one.orderNo === orderNo).length}`,
        title: `订单${orderNo ?? '--'}`,
        kind: `物流有更新 ${formatServerMoment('isHM', createTime)}`,
        time: createTime ? timeAgo(createTime) : '',
        to: { view: 'page/personal/myOrderWL', extrasobj: { orderNo } },
      }))
    },
  },
}
