import { birthdayOf } from '@/core/texts/format'
import { confirm } from '@/platform/dialogs'

/** The birthday of somebody whose identity number has become known. Where it says another one, the user decides. */
export async function takeBirthday(idNumber: string, birthday: string) {
  const found = birthdayOf(idNumber)
  if (!found || found === birthday) return birthday
  const question = '身份证对应出生日期与选择出生日期不一致，是否以身份证日期为准？'
  const answers = { yes: '身份证日期为准', no: '选择日期为准' }
  return !birthday || (await confirm(question, answers)) === 'yes' ? found : birthday
}
