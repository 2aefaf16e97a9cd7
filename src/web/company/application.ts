import type { Envelope } from '@/core/server/exchange'
import { backOfficeUrls } from '@/core/app/servers'
import { withoutSpaces } from '@/core/texts/text'
import { readJson } from '@/platform/json'
import { uploadForm } from '@/platform/transfer'

export type HiringCompany = '分公司' | '集团'

/** The fields of an application in the order of the request, each with the message for a missing or wrong entry. */
const missingFieldTexts = {
  workIntention: '请选择意向工作岗位',
  name: '请输入姓名',
  mobile: '请输入正确的手机号码',
  sex: '请选择性别',
  birthday: '请选择出生日期',
  education: '请选择最高学历',
  graduationTime: '请选择毕业时间',
  expectedWorkingCity: '请选择期望工作城市',
}
type FieldName = keyof typeof missingFieldTexts
const fieldNames = Object.keys(missingFieldTexts) as FieldName[]

export type JobApplication = Record<FieldName, string>

export const emptyJobApplication = () =>
  Object.fromEntries(fieldNames.map(name => [name, ''])) as JobApplication

const isGiven = (name: FieldName, text: string) => (name === 'mobile' ? /^1[3-9]\d{9}$/ : /./).test(text)

export function jobApplicationProblem(application: JobApplication, resume?: File) {
  const wrong = fieldNames.find(name => !isGiven(name, withoutSpaces(application[name])))
  if (wrong) return missingFieldTexts[wrong]
  return resume ? undefined : '请选择上传的简历！'
}

/**
 * Sends an application. Returns nothing after a success, or else the message for the applicant. If no answer came, the
 * company may have got the application all the same.
 */
export async function sendApplication(companyName: HiringCompany, application: JobApplication, resume: File) {
  const form = new FormData()
  form.append('companyName', companyName)
  for (const name of fieldNames) form.append(name, withoutSpaces(application[name]))
  form.append('file', resume)

  const address = `${backOfficeUrls.release}/rest/productPromotion/add`
  const { status, text } = await uploadForm(address, form, { timeout: 60_000 })
  const { code = 0, message } = readJson<Partial<Envelope>>(text) ?? {}
  if (status >= 200 && status < 300 && Number(code) === 0) return undefined
  if (message) return message
  if (status === 413) return '附件太大，请换一个较小的文件！'
  if (status && status < 500) return '提交失败，请重试！'
  return '没有收到服务器的确认，申请可能已经送达。您填写的内容都还在，可以再次提交，也可以先联系我们核对。'
}
