import { knownMoment, type DateForm } from '@/core/texts/dates'
import { readJson } from '@/platform/json'
import type { Fact } from '@/ui/facts'

// What was filed for the site of an order: clock-ins with their photos, and reports.

export interface ClockInRecord {
  /** The title of its kind; older ones have a code. */
  workStatus?: string
  signinTime?: number | string
  name?: string
  mobile?: string
  signinPosition?: string
  /** What the worker noted, or a report as JSON. */
  remarks?: string
  /** Pictures, joined by commas. */
  signinImgUrl?: string
}

interface Report {
  baseDate?: string
  worker?: string
  /** What has to be put right. */
  opinion?: string
  /** Areas of the site; those with a status need no work. */
  remarkList?: { name?: string; status?: unknown }[]
  remarkListDesc?: string
  /** Of what did not pass; joined by commas. */
  inspectionImgUrl?: string
  foremanName?: string
  foremanPhone?: string
  craftDesc?: string
  detailDesc?: string
  doneDate?: string
  checkDate?: string
  infoList?: { title?: string; desc?: string }[]
}

type Line = [label: string, value: string | undefined]

const inspection = ({ baseDate, worker, opinion, remarkList = [] }: Report): Line[] => {
  const untouched = remarkList.flatMap(({ name, status }) => (status && name) || [])
  return [
    ['基检日期', baseDate],
    ['基检人员', worker],
    ['整改意见', opinion],
    ['备注', untouched.length ? `不需要施工区域-${untouched.join('、')}` : ''],
  ]
}

const visit = ({ worker, opinion, remarkListDesc }: Report, day: string): Line[] => [
  ['巡检日期', day],
  ['基检人员', worker],
  ['整改意见', opinion],
  ['备注', remarkListDesc],
]

const delivery = ({ baseDate, foremanName = '', foremanPhone = '', ...report }: Report): Line[] => [
  ['进场日期', baseDate],
  ['工长信息', foremanName + foremanPhone],
  ['工艺要求', report.craftDesc],
  ['细节要求', report.detailDesc],
]

const acceptance = ({ doneDate, checkDate, infoList = [] }: Report): Line[] => {
  const told = (title: string) => infoList.findLast(one => one.title === title)?.desc
  return [
    ['完工日期', doneDate],
    ['验收日期', checkDate],
    ['维修说明', told('免费维修说明')],
    ['其它', told('其它')],
  ]
}

const reports: Partial<Record<string, (report: Report, day: string) => Line[]>> = {
  基检报告: inspection,
  现场巡检: visit,
  巡检: visit,
  交付通知书: delivery,
  完工验收: acceptance,
  完工验收单: acceptance,
}

const toFact = ([label, value]: Line): Fact => ({ label, value: value || '-' })
const pictureList = (joined = '') => joined.split(',').filter(Boolean)

/** A record as its card shows it; a report has a picture beside its facts. */
export function recordCard(record: ClockInRecord, form: DateForm) {
  const { workStatus = '', signinTime, name, mobile, signinPosition, remarks = '' } = record
  const day = knownMoment(signinTime, form)
  // Whoever writes a remark by hand may write what he likes.
  const report = remarks.includes('{"') ? readJson<Report>(remarks) : undefined
  const pictures = pictureList(record.signinImgUrl)
  const linesOf = reports[workStatus]
  if (linesOf) {
    const [picture = '', ...others] = pictures
    return {
      facts: linesOf(report ?? {}, day).map(toFact),
      picture,
      pictures: others.length ? others : pictureList(report?.inspectionImgUrl),
    }
  }
  const phone: Fact = { label: '电话', value: mobile ? '' : '-', phone: mobile }
  const facts = [
    toFact(['打卡日期', day]),
    toFact(['打卡人', name]),
    phone,
    toFact(['打卡地址', signinPosition]),
    toFact(['备注', report ? '' : remarks]),
  ]
  return { facts, picture: undefined, pictures }
}
