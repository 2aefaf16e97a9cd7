import { parseList } from '@/core/server/answers'
import { formatKnownMoment } from '@/core/texts/dates'
import type { Amount } from '@/core/texts/format'
import { post, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'

/** A change of an account's balance, in the form in which the log shows it. */
export interface AccountChange {
  /** The number of the order, top-up or other record that has changed the balance. */
  orderNumber?: string
  time?: string
  money?: Amount
  type?: string
  customerName?: string
  remarks?: string
}

/** A log of an account: its path on the server, and the labels of the facts that the screen shows. */
export interface LogKind {
  path: string
  labels: Partial<Record<keyof AccountChange, string>>
  fields?: object
}

/** The fields that the server sends for a change in every log. */
export interface SentAccountChange {
  id?: number | string
  /** Milliseconds, or the date and time as text. */
  createTime?: number | string
  changeMoney?: number
  /** The part of a top-up that has been refunded. */
  returnMoney?: Amount
}

/** A line of a log with a key, because the server doesn't send an id for every line. */
export type WithKey<Line> = Line & { key: string }

/** Loads a page of an account's log. `read` turns a change from the server into a line for the screen. */
export async function loadAccountLog<Sent extends SentAccountChange, Line extends AccountChange>(
  { path, fields }: Pick<LogKind, 'path' | 'fields'>,
  page: number,
  read: (sent: Sent) => Line,
): Promise<ListPage<WithKey<Line>>> {
  const reply = await post<ListPage<Sent> | undefined>(path, { ...me(), page, size: 10, ...fields })
  const lines = parseList(reply?.list ?? []).map(sent => ({
    ...read(sent),
    // Without an id, all fields that never change are the key: two lines can have the same time.
    key: String(sent.id ?? JSON.stringify({ ...sent, returnMoney: undefined })),
  }))
  return { ...reply, list: lines }
}

export const changeTimeText = ({ createTime }: SentAccountChange) =>
  formatKnownMoment(createTime, 'isHMS') || undefined
