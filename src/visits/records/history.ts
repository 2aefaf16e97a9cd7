import { mergeAnswer } from '@/core/server/answers'
import { stringToDate } from '@/core/texts/dates'
import { byField, sum } from '@/core/texts/format'
import { Refusal } from '@/core/server/request'
import { needsVisitResults } from '@/core/rules'
import { toast } from '@/platform/dialogs'
import type { Card } from '@/ui/document-card'
import { facts, type Fact } from '@/ui/facts'
import type { VisitedPerson } from '../targets'
import { findVisitsWithMessage, type Visit, type VisitHistory } from '../visit'
import { isVisitInPerson } from '../ways'

// Texts about visits, and about the people who were visited.

const isCompany = ({ memberType }: VisitedPerson) => memberType === 'ZS' || memberType === 'DZ'
export const isProspect = ({ memberType }: VisitedPerson) => memberType === 'YX'

/** `results` is what all visits to the person brought in total. A dash stands for a missing value. */
export const visitedPersonCard = (history: VisitHistory, results: Fact[] = []) => {
  const { memberName, memberPhone, totalVisitNumber, lastVisitTime } = history
  return {
    title: memberName || '-',
    badges: isProspect(history) ? ['外部客户'] : isCompany(history) ? ['公司'] : [],
    facts: facts([
      { label: isCompany(history) ? '拜访电话' : '电话', value: memberPhone || '-' },
      { label: '累计拜访次数', value: String(totalVisitNumber ?? '-') },
      ...results,
      { label: '上次拜访日期', value: lastVisitTime?.slice(0, 16) || '-' },
    ]),
  } satisfies Card
}

/** A visit as the page of a customer or prospect shows it. */
export interface ShownVisit extends Visit {
  /** Which texts the page shows: those of a talk with a prospect, the results, or only the remarks. */
  tells: 'talk' | 'results' | 'remarks'
  /** Whether the user can still correct the results of the visit. */
  isCorrectable?: boolean
}

/** For how many hours the user can correct the results of a visit. */
export const correctionHours = 4

export function canCorrectVisit({ createTime, source }: Pick<Visit, 'createTime' | 'source'>) {
  const noted = stringToDate(createTime?.slice(0, 16))
  const isNotedHere = !source || source === 'APP'
  return isNotedHere && noted !== undefined && Date.now() - noted.getTime() <= correctionHours * 3_600_000
}

/**
 * Loads all visits to a person, the newest first. If the server has none, returns `known`: the visits that came with a
 * building site.
 */
export async function loadVisitHistory(visited: VisitHistory, known: Visit[] = []) {
  const { content, message } = await findVisitsWithMessage(visited).catch((error: unknown) => {
    // The server refuses this request for a prospect whom nobody has visited.
    if (!isProspect(visited) || !(error instanceof Refusal)) throw error
    return { content: undefined, message: '' }
  })
  if (!content && message && !isProspect(visited)) toast(message)

  const tells = isProspect(visited) ? 'talk' : content && needsVisitResults() ? 'results' : 'remarks'
  const visits = [...(content ? (content.detailsrDOList ?? []) : known)]
    .sort(byField('visitTime'))
    .map((visit): ShownVisit => ({
      ...visit,
      tells,
      isCorrectable: tells === 'results' && canCorrectVisit(visit),
    }))
  const history = mergeAnswer(visited, content)
  const { totalVisitNumber = visits.length, lastVisitTime = visits[0]?.visitTime } = history
  return { ...history, totalVisitNumber, lastVisitTime, visits }
}

export function visitFacts(visit: ShownVisit) {
  const { tells, createName, visitType, remarks, ...answers } = visit
  const { attribute3: type, attribute4: owners, attribute5: chances, attribute6: referrals } = answers
  // Two results belong together. If both are missing, they are only shown for a visit with a photo, as dashes.
  const [showsTypeAndOwners, showsChancesAndReferrals] = [type || owners, chances || referrals].map(
    told => tells === 'results' && (told || visitPhotoUrl(visit)),
  )
  return facts([
    { label: '拜访方式', value: [createName, visitType].filter(Boolean).join(' • ') || '-' },
    showsTypeAndOwners && { label: '客户类型', value: type || '-' },
    showsTypeAndOwners && { label: '业主信息收集数', value: owners || '-' },
    showsChancesAndReferrals && { label: '双包生意机会数', value: chances || '-' },
    showsChancesAndReferrals && { label: '转介绍信息收集数', value: referrals || '-' },
    isVisitInPerson(visitType) && { label: '拜访地址', value: visit.visitPosition || '-' },
    { label: tells === 'talk' ? '沟通内容' : '拜访备注', value: remarks || '-' },
    tells === 'talk' && { label: '客户反馈', value: answers.attribute1 || '-' },
    tells === 'talk' && { label: '下一步计划', value: answers.attribute2 || '-' },
  ])
}

/** Totals of 0 are left out. */
export function visitResultTotals(visits: ShownVisit[]) {
  const results = visits.filter(({ tells }) => tells === 'results')
  const total = (name: 'attribute4' | 'attribute5' | 'attribute6') =>
    String(sum(results.map(visit => visit[name])))
  return [
    { label: '累计业主信息收集数', value: total('attribute4') },
    { label: '累计双包生意机会数', value: total('attribute5') },
    { label: '累计转介绍信息收集数', value: total('attribute6') },
  ].filter(({ value }) => value !== '0')
}

/**
 * Returns the address of a visit's first photo. The server separates several addresses with commas, and some parts of
 * its text are no addresses.
 */
export const visitPhotoUrl = ({ visitImgUrl = '' }: Visit) =>
  visitImgUrl.includes('http') ? visitImgUrl.split(',').find(part => part.includes('http')) : visitImgUrl
