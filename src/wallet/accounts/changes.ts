import { listIn } from '@/core/server/answers'
import { knownMoment } from '@/core/texts/dates'
import type { Amount } from '@/core/texts/format'
import { post, type Page } from '@/core/server/request'
import { me } from '@/core/user'

/** A change of an account's balance, as its log shows it. */
export interface Change {
  /** The order, the top-up or whatever else changed it. */
  orderNumber?: string
  time?: string
  money?: Amount
  type?: string
  customerName?: string
  remarks?: string
}

/** A log of the server; the labels are those of the facts that it shows. */
export interface LogKind {
  path: string
  labels: Partial<Record<keyof Change, string>>
  fields?: object
}

/** What the servers' lines have in common. */
export interface SentChange {
  id?: number | string
  /** Milliseconds or a text. */
  createTime?: number | string
  changeMoney?: number
  /** What the user has given back of it since. */
  returnMoney?: Amount
}

/** Of the lines of a log not all have a number. */
export type Numbered<Line> = Line & { key: string }

/** A page of a log, with its lines made ready to be shown. */
export async function changesOf<Sent extends SentChange, Line extends Change>(
  { path, fields }: Pick<LogKind, 'path' | 'fields'>,
  page: number,
  read: (sent: Sent) => Line,
): Promise<Page<Numbered<Line>>> {
  const reply = await post<Page<Sent> | undefined>(path, { ...me(), page, size: 10, ...fields })
  const lines = listIn(reply?.list ?? []).map(sent => ({
    ...read(sent),
    // Without a number a line goes by all that stays as it is: others can have its place or its moment.
    key: String(sent.id ?? JSON.stringify({ ...sent, returnMoney: undefined })),
  }))
  return { ...reply, list: lines }
}

export const timeOf = ({ createTime }: SentChange) => knownMoment(createTime, 'isHMS') || undefined
