import { withAnswer } from '@/core/server/answers'
import { stringToDate } from '@/core/texts/dates'
import { byField, sum } from '@/core/texts/format'
import { Refusal } from '@/core/server/request'
import { tellsResults } from '@/core/rules'
import { toast } from '@/platform/dialogs'
import type { Card } from '@/ui/document-card'
import { facts, type Fact } from '@/ui/facts'
import type { Visited } from '../targets'
import { askForVisits, type Visit, type VisitHistory } from '../visit'
import { isOnSpot } from '../ways'

// Whom somebody has visited, in words.

const isFirm = ({ memberType }: Visited) => memberType === 'ZS' || memberType === 'DZ'
export const isProspect = ({ memberType }: Visited) => memberType === 'YX'

/** What is known of somebody visited, with what the visits brought in. What has not come yet is a dash. */
export const visitedCard = (history: VisitHistory, results: Fact[] = []) => {
  const { memberName, memberPhone, totalVisitNumber, lastVisitTime } = history
  return {
    title: memberName || '-',
    badges: isProspect(history) ? ['外部客户'] : isFirm(history) ? ['公司'] : [],
    facts: facts([
      { label: isFirm(history) ? '拜访电话' : '电话', value: memberPhone || '-' },
      { label: '累计拜访次数', value: String(totalVisitNumber ?? '-') },
      ...results,
      { label: '上次拜访日期', value: lastVisitTime?.slice(0, 16) || '-' },
    ]),
  } satisfies Card
}

/** A visit as its customer's page shows it. */
export interface ShownVisit extends Visit {
  /** How much is told of it. */
  tells: 'talk' | 'results' | 'remarks'
  /** What it brought in can be corrected now. */
  isOpen?: boolean
}

/** How long what a visit brought in can be corrected. */
export const hoursToCorrect = 4

export function isOpen({ createTime, source }: Pick<Visit, 'createTime' | 'source'>) {
  const noted = stringToDate(createTime?.slice(0, 16))
  const isNotedHere = !source || source === 'APP'
  return isNotedHere && noted !== undefined && Date.now() - noted.getTime() <= hoursToCorrect * 3_600_000
}

/**
 * All visits to somebody, the newest first. Where the server knows none, these are `known`: a building site brings its
 * own.
 */
export async function findHistory(visited: VisitHistory, known: Visit[] = []) {
  const { content, message } = await askForVisits(visited).catch((error: unknown) => {
    // Of a prospect whom nobody has visited the server knows nothing.
    if (!isProspect(visited) || !(error instanceof Refusal)) throw error
    return { content: undefined, message: '' }
  })
  if (!content && message && !isProspect(visited)) toast(message)

  const tells = isProspect(visited) ? 'talk' : content && tellsResults() ? 'results' : 'remarks'
  const visits = [...(content ? (content.detailsrDOList ?? []) : known)]
    .sort(byField('visitTime'))
    .map((visit): ShownVisit => ({ ...visit, tells, isOpen: tells === 'results' && isOpen(visit) }))
  const history = withAnswer(visited, content)
  const { totalVisitNumber = visits.length, lastVisitTime = visits[0]?.visitTime } = history
  return { ...history, totalVisitNumber, lastVisitTime, visits }
}

export function visitFacts(visit: ShownVisit) {
  const { tells, createName, visitType, remarks, ...answers } = visit
  const { attribute3: type, attribute4: owners, attribute5: chances, attribute6: referrals } = answers
  // Beside a photo also what is missing is named.
  const [isTyped, isCounted] = [type || owners, chances || referrals].map(
    told => tells === 'results' && (told || pictureOf(visit)),
  )
  return facts([
    { label: '拜访方式', value: [createName, visitType].filter(Boolean).join(' • ') || '-' },
    isTyped && { label: '客户类型', value: type || '-' },
    isTyped && { label: '业主信息收集数', value: owners || '-' },
    isCounted && { label: '双包生意机会数', value: chances || '-' },
    isCounted && { label: '转介绍信息收集数', value: referrals || '-' },
    isOnSpot(visitType) && { label: '拜访地址', value: visit.visitPosition || '-' },
    { label: tells === 'talk' ? '沟通内容' : '拜访备注', value: remarks || '-' },
    tells === 'talk' && { label: '客户反馈', value: answers.attribute1 || '-' },
    tells === 'talk' && { label: '下一步计划', value: answers.attribute2 || '-' },
  ])
}

/** What all these visits brought in together, as far as that is anything. */
export function resultFacts(visits: ShownVisit[]) {
  const results = visits.filter(({ tells }) => tells === 'results')
  const total = (name: 'attribute4' | 'attribute5' | 'attribute6') =>
    String(sum(results.map(visit => visit[name])))
  return [
    { label: '累计业主信息收集数', value: total('attribute4') },
    { label: '累计双包生意机会数', value: total('attribute5') },
    { label: '累计转介绍信息收集数', value: total('attribute6') },
  ].filter(({ value }) => value !== '0')
}

/** The server keeps the addresses of several pictures in one text, and some that are none. */
export const pictureOf = ({ visitImgUrl = '' }: Visit) =>
  visitImgUrl.includes('http') ? visitImgUrl.split(',').find(part => part.includes('http')) : visitImgUrl
