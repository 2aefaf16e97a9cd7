import { computed, ref, watch, type Ref } from 'vue'
import { listIn } from '@/core/server/answers'
import { useChanges } from '@/core/server/changes'
import { textOfMoment } from '@/core/texts/dates'
import { tidyRemark } from '@/core/texts/format'
import { postPictures } from '@/core/server/pictures'
import { orNothing, Refusal } from '@/core/server/request'
import { currentUser, me } from '@/core/user'
import { isTooRough, roughPosition, type Presence } from '@/maps/presence'
import { confirm } from '@/platform/dialogs'
import { openSettings } from '@/platform/permissions'
import { findClockIns } from '../clock-ins'
import { useFiling } from '../filing'

/** Where the user's store is; empty when his record doesn't say. */
export function storeAddress() {
  const { province = '', city = '', area = '', detailedAddress = '' } = currentUser() ?? {}
  return (city.includes(province) ? '' : province) + city + area + detailedAddress
}

const workStatus = { 上班: 1, 下班: 2, 外勤: 3 }

/** A server that refuses to tell, or names no list, knows of none: nobody is kept from coming to work by that. */
async function hasClockedIn(day: string) {
  try {
    return listIn((await findClockIns(day, 1, 99999)) ?? []).length > 0
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return false
  }
}

/**
 * The user's next clock-in: at his store he comes, or he leaves once there is one of the day; elsewhere he works outside.
 */
export function useClockIn(presence: Presence, day: Readonly<Ref<string>>) {
  const { here, isThere, refresh } = presence
  const clockIns = useFiling('work')
  /** The last day on which he is known to have clocked in. */
  const last = ref('')
  const kindNow = () => (!isThere.value ? '外勤' : last.value === day.value ? '下班' : '上班')

  async function look() {
    const asked = day.value
    if (last.value !== asked && (await hasClockedIn(asked))) last.value = asked
    return true
  }
  const lookQuietly = () => void orNothing(look)
  watch([here, day], lookQuietly)
  useChanges('attendance', lookQuietly)

  /** The day on which he has said that he works outside, for his next clock-in. */
  const saysOutside = ref('')

  return {
    kind: computed(kindNow),

    /** Where nobody can tell whether the user is at his store, he says himself that he works outside, or helps to find out. */
    async isDecided() {
      if (!here.value || isThere.value !== undefined || saysOutside.value === day.value) return true
      const [question, yes, help] = isTooRough(presence)
        ? [roughPosition, '去开启', () => openSettings('ApplicationDetails', '请在系统设置中开启权限')]
        : ['暂时无法确认您是否在打卡范围内！请刷新定位，或者按外勤打卡。', '刷新定位', refresh]
      const answer = await confirm(question, { yes, no: '外勤打卡' })
      if (answer === 'yes') void help()
      if (answer === 'no') saysOutside.value = day.value
      return answer === 'no'
    },

    /** At the store it takes an answer about the day's clock-ins: without any nothing is sent. */
    async send(remarks: string, photo: string) {
      if (isThere.value && !(await orNothing(look)))
        throw new Refusal({ code: 0, message: '未获取到今日打卡记录，请重试！' })
      const today = day.value
      const fields = {
        ...me(),
        isSigninRange: isThere.value ? '1' : '0',
        workStatus: workStatus[kindNow()],
        signinTime: textOfMoment(undefined, 'isHMS'),
        signinPosition: here.value?.addresses,
        remarks: tidyRemark(remarks),
      }
      await clockIns.create(() => postPictures('/app/employee/add/signin', fields, { file: photo }))
      last.value = today
      saysOutside.value = ''
    },
  }
}
