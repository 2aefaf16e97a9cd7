import { getDateDiff } from '@/core/texts/date-diff'
import { shortenedMoment } from '@/core/texts/dates'
import type { Target } from '@/core/app/destinations'
import { refreshUnread } from '@/core/server/feeds'
import { post } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'

/** A notice from the back office. */
export interface Notice {
  id: number
  title?: string
  messageType?: string
  createTime?: number | string
  /** HTML. */
  detailed?: string
}

/** Something has happened to an order on its way. */
export interface DeliveryNews {
  orderNo: string
  createTime?: string
}

/** A message as its list shows it. */
export interface Message {
  id: number | string
  title: string
  kind?: string
  time: string
  /** Where it leads. */
  to: Target
}

interface MessageKind {
  title: string
  list: 'page/personal/infoList' | 'page/personal/deliveryInform'
  icon: string
  /** Said in place of an empty list. */
  empty: string
  load: () => Promise<Message[]>
}

/** The server takes the messages of a list for read, once it has sent them. */
const read = async <T>(path: string, fields: object) =>
  (await post<T[] | undefined>(path, fields).finally(refreshUnread)) ?? []

export const messageKinds: Record<'notices' | 'deliveries', MessageKind> = {
  notices: {
    title: '通知消息',
    list: 'page/personal/infoList',
    icon: 'volume-o',
    empty: '暂无通知消息',
    async load() {
      const notices = await read<Notice>('/app/user/message/list', me())
      return notices.map(({ id, title = '', messageType: kind, createTime }) => ({
        id,
        title,
        kind,
        time: getDateDiff(createTime),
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
      const news = await read<DeliveryNews>('/app/delivery/message', meAsUserID())
      return news.map(({ orderNo, createTime }, place) => ({
        // An order can have several: they are counted from the oldest, for new ones come on top.
        id: `${orderNo} ${news.slice(place).filter(one => one.orderNo === orderNo).length}`,
        title: `订单${orderNo ?? '--'}`,
        kind: `物流有更新 ${shortenedMoment('isHM', createTime)}`,
        time: createTime ? getDateDiff(createTime) : '',
        to: { view: 'page/personal/myOrderWL', extrasobj: { orderNo } },
      }))
    },
  },
}
