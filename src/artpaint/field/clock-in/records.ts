import { formatKnownMoment, type DateForm } from '@/core/texts/dates'
import { readJson } from '@/platform/json'
import type { Fact } from '@/ui/facts'

// The records of an order's site: clock-ins with their photos, and reports.

export interface ClockInRecord {
  /** What the worker has recorded, such as "每日打卡" or "基检报告". Older records have a code instead. */
  workStatus?: string
  signinTime?: number | string
  name?: string
  mobile?: string
  signinPosition?: string
  /** What the worker has noted, or a report as JSON. */
  remarks?: string
  /** The addresses of the photos, joined by commas. */
  signinImgUrl?: string
}

interface Report {
  baseDate?: string
  worker?: string
  /** What has to be corrected. */
  opinion?: string
  /** The areas of the site. An area with a status needs no work. */
  remarkList?: { name?: string; status?: unknown }[]
  remarkListDesc?: string
  /** The photos of what has not passed, joined by commas. */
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

const inspectionLines = ({ baseDate, worker, opinion, remarkList = [] }: Report): Line[] => {
  const untouched = remarkList.flatMap(({ name, status }) => (status && name) || [])
  return [
    ['基检日期', baseDate],
    ['基检人员', worker],
    ['整改意见', opinion],
    ['备注', untouched.length ? `不需要施工区域-${untouched.join('、')}` : ''],
  ]
}

const visitLines = ({ worker, opinion, remarkListDesc }: Report, day: string): Line[] => [
  ['巡检日期', day],
  ['基检人员', worker],
  ['整改意见', opinion],
  ['备注', remarkListDesc],
]

const deliveryLines = ({ baseDate, foremanName = '', foremanPhone = '', ...report }: Report): Line[] => [
  ['进场日期', baseDate],
  ['工长信息', foremanName + foremanPhone],
  ['工艺要求', report.craftDesc],
  ['细节要求', report.detailDesc],
]

const acceptanceLines = ({ doneDate, checkDate, infoList = [] }: Report): Line[] => {
  const told = (title: string) => infoList.findLast(one => one.title === title)?.desc
  return [
    ['完工日期', doneDate],
    ['验收日期', checkDate],
    ['维修说明', told('免费维修说明')],
    ['其它', told('其它')],
  ]
}

const reportLines: Partial<Record<string, (report: Report, day: string) => Line[]>> = {
  基检报告: inspectionLines,
  现场巡检: visitLines,
  巡检: visitLines,
  交付通知书: deliveryLines,
  完工验收: acceptanceLines,
  完工验收单: acceptanceLines,
}

const toFact = ([label, value]: Line): Fact => ({ label, value: value || '-' })
const pictureList = (joined = '') => joined.split(',').filter(Boolean)

/** Returns the facts and the photos of a clock-in or a report. A report has its first photo beside the facts. */
export function recordCard(record: ClockInRecord, form: DateForm) {
  const { workStatus = '', signinTime, name, mobile, signinPosition, remarks = '' } = record
  const day = formatKnownMoment(signinTime, form)
  // Only a report is JSON. Workers can type any text as a remark.
  const report = remarks.includes('{"') ? readJson<Report>(remarks) : undefined
  const pictures = pictureList(record.signinImgUrl)
  const linesOf = reportLines[workStatus]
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
