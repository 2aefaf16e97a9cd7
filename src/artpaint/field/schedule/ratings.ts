import { knownMoment } from '@/core/texts/dates'
import { maskedPhone } from '@/core/texts/format'

// What owners and designers have answered when they were asked how satisfied they are.

export interface Answer {
  title?: string
  /** 10 is the best. */
  score: number | string
  /** What was ticked, joined by commas. */
  directions?: string
  /** Whom it rates: the customer manager or the worker. */
  objectType?: 'SELLER' | 'TECHNICIAN'
}

export interface Rating {
  mobile?: string
  /** Milliseconds. */
  createTime?: number
  questionnaireDetailList?: Answer[]
  satisfy?: string
  notSatisfy?: string
}

const words: Partial<Record<number, string>> = {
  6: '很不满意',
  7: '不满意',
  8: '相对满意',
  9: '满意',
  10: '很满意',
}

/** A rating as it is read. Whoever has rated the worker is quoted on him alone. */
export function ratingText({ questionnaireDetailList: answers = [], ...rating }: Rating) {
  const ofWorker = answers.filter(({ objectType }) => objectType === 'TECHNICIAN')
  const ratesWorker = ofWorker.length > 0
  const nothing = ratesWorker ? '无' : '-'
  return {
    phone: maskedPhone(rating.mobile) || '-',
    time: knownMoment(rating.createTime, 'isHMS') || '-',
    ratesWorker,
    answers: (ratesWorker ? ofWorker : answers).map(({ title, score, directions }) => ({
      title,
      score: score === undefined ? '-' : `${Number(score)}分${words[Number(score)] ?? ''}`,
      tags: directions?.split(',').filter(Boolean) ?? [],
    })),
    remarks: [
      { title: '最满意的地方', text: rating.satisfy || nothing },
      { title: '很不满意的地方', text: rating.notSatisfy || nothing },
    ],
  }
}
