import { formatKnownMoment } from '@/core/texts/dates'
import { maskedPhone } from '@/core/texts/format'

// The answers of owners and designers to the satisfaction survey.

export interface SurveyAnswer {
  title?: string
  /** The best score is 10. */
  score: number | string
  /** What the customer has ticked, joined by commas. */
  directions?: string
  /** Who is rated: the customer manager or the worker. */
  objectType?: 'SELLER' | 'TECHNICIAN'
}

export interface Rating {
  mobile?: string
  /** The time in milliseconds. */
  createTime?: number
  questionnaireDetailList?: SurveyAnswer[]
  satisfy?: string
  notSatisfy?: string
}

const scoreTexts: Partial<Record<number, string>> = {
  6: '很不满意',
  7: '不满意',
  8: '相对满意',
  9: '满意',
  10: '很满意',
}

/**
 * Returns the texts of a customer's rating. If it contains answers about the worker, the answers about the customer
 * manager are left out.
 */
export function surveyRatingTexts({ questionnaireDetailList: answers = [], ...rating }: Rating) {
  const ofWorker = answers.filter(({ objectType }) => objectType === 'TECHNICIAN')
  const ratesWorker = ofWorker.length > 0
  const nothing = ratesWorker ? '无' : '-'
  return {
    phone: maskedPhone(rating.mobile) || '-',
    time: formatKnownMoment(rating.createTime, 'isHMS') || '-',
    ratesWorker,
    answers: (ratesWorker ? ofWorker : answers).map(({ title, score, directions }) => ({
      title,
      score: score === undefined ? '-' : `${Number(score)}分${scoreTexts[Number(score)] ?? ''}`,
      tags: directions?.split(',').filter(Boolean) ?? [],
    })),
    remarks: [
      { title: '最满意的地方', text: rating.satisfy || nothing },
      { title: '很不满意的地方', text: rating.notSatisfy || nothing },
    ],
  }
}
