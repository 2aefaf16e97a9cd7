import { birthdayOf } from '@/core/texts/format'
import { askYesOrNo } from '@/platform/dialogs'

/**
 * Returns the birthday after the user has entered an identity number. If the number contains another birthday than
 * `birthday`, the user chooses one of the two.
 */
export async function askWhichBirthdayIsRight(idNumber: string, birthday: string) {
  const found = birthdayOf(idNumber)
  if (!found || found === birthday) return birthday
  const question = '身份证对应出生日期与选择出生日期不一致，是否以身份证日期为准？'
  const answers = { yes: '身份证日期为准', no: '选择日期为准' }
  return !birthday || (await askYesOrNo(question, answers)) === 'yes' ? found : birthday
}
