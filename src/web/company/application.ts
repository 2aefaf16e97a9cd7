import type { Envelope } from '@/core/server/exchange'
import { backstage } from '@/core/app/servers'
import { withoutSpaces } from '@/core/texts/text'
import { readJson } from '@/platform/json'
import { upload } from '@/platform/transfer'

export type Company = '分公司' | '集团'

/** What an applicant tells, in the order of the request, and what he reads while it is missing. */
const demands = {
  workIntention: '请选择意向工作岗位',
  name: '请输入姓名',
  mobile: '请输入正确的手机号码',
  sex: '请选择性别',
  birthday: '请选择出生日期',
  education: '请选择最高学历',
  graduationTime: '请选择毕业时间',
  expectedWorkingCity: '请选择期望工作城市',
}
type Name = keyof typeof demands
const names = Object.keys(demands) as Name[]

export type Application = Record<Name, string>

export const newApplication = () => Object.fromEntries(names.map(name => [name, ''])) as Application

const isGiven = (name: Name, text: string) => (name === 'mobile' ? /^1[3-9]\d{9}$/ : /./).test(text)

/** What the applicant has to mend first; nothing when all is there. */
export function problemOf(application: Application, resume?: File) {
  const wrong = names.find(name => !isGiven(name, withoutSpaces(application[name])))
  if (wrong) return demands[wrong]
  return resume ? undefined : '请选择上传的简历！'
}

/** Sends an application. The answer is what the applicant reads when it has not arrived, or perhaps not. */
export async function send(companyName: Company, application: Application, resume: File) {
  const form = new FormData()
  form.append('companyName', companyName)
  for (const name of names) form.append(name, withoutSpaces(application[name]))
  form.append('file', resume)

  const address = `${backstage.release}/rest/productPromotion/add`
  const { status, text } = await upload(address, form, { timeout: 60_000 })
  const { code = 0, message } = readJson<Partial<Envelope>>(text) ?? {}
  if (status >= 200 && status < 300 && Number(code) === 0) return undefined
  if (message) return message
  if (status === 413) return '附件太大，请换一个较小的文件！'
  if (status && status < 500) return '提交失败，请重试！'
  return '没有收到服务器的确认，申请可能已经送达。您填写的内容都还在，可以再次提交，也可以先联系我们核对。'
}
