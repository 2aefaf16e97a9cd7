import { computed, ref, watch, type Ref } from 'vue'
import { parseList } from '@/core/server/answers'
import { renewAfterChanges } from '@/core/server/changes'
import { formatMoment } from '@/core/texts/dates'
import { tidyRemark } from '@/core/texts/format'
import { postPictures } from '@/core/server/pictures'
import { orNothing, Refusal } from '@/core/server/request'
import { currentUser, me } from '@/core/user'
import { isPositionTooRough, roughPositionText, type Presence } from '@/maps/presence'
import { askYesOrNo } from '@/platform/dialogs'
import { openPhoneSettings } from '@/platform/permissions'
import { findClockIns } from '../clock-ins'
import { useClockInOrVisitCreation } from '../filing'

/** Empty if the user's record contains no address. */
export function ownStoreAddress() {
  const { province = '', city = '', area = '', detailedAddress = '' } = currentUser() ?? {}
  return (city.includes(province) ? '' : province) + city + area + detailedAddress
}

const workStatus = { 上班: 1, 下班: 2, 外勤: 3 }

/** If the server refuses or sends no list, the answer is no: the user must still be able to clock in. */
async function hasClockedIn(day: string) {
  try {
    return parseList((await findClockIns(day, 1, 99999)) ?? []).length > 0
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return false
  }
}

/**
 * Prepares the user's next clock-in. Near the store, the first clock-in of a day means coming to work and all others
 * mean leaving. Elsewhere the user works outside.
 */
export function useClockIn(presence: Presence, day: Readonly<Ref<string>>) {
  const { here, isThere, refresh } = presence
  const clockIns = useClockInOrVisitCreation('work')
  /** The last day on which the user is known to have clocked in. */
  const lastDay = ref('')
  const currentKind = () => (!isThere.value ? '外勤' : lastDay.value === day.value ? '下班' : '上班')

  async function checkForClockIns() {
    const asked = day.value
    if (lastDay.value !== asked && (await hasClockedIn(asked))) lastDay.value = asked
    return true
  }
  const checkQuietly = () => void orNothing(checkForClockIns)
  watch([here, day], checkQuietly)
  renewAfterChanges('attendance', checkQuietly)

  /** The day for which the user has chosen to clock in as working outside. Empty again after the clock-in. */
  const outsideDay = ref('')

  return {
    kind: computed(currentKind),

    /**
     * If the app can't tell whether the user is near the store, asks whether to clock in as working outside. Returns
     * false if the user first wants a better position, or closes the question.
     */
    async confirmKind() {
      if (!here.value || isThere.value !== undefined || outsideDay.value === day.value) return true
      const [question, yes, help] = isPositionTooRough(presence)
        ? [
            roughPositionText,
            '去开启',
            () => openPhoneSettings('ApplicationDetails', '请在系统设置中开启权限'),
          ]
        : ['暂时无法确认您是否在打卡范围内！请刷新定位，或者按外勤打卡。', '刷新定位', refresh]
      const answer = await askYesOrNo(question, { yes, no: '外勤打卡' })
      if (answer === 'yes') void help()
      if (answer === 'no') outsideDay.value = day.value
      return answer === 'no'
    },

    /**
     * Sends the clock-in. Near the store, the app must know the day's earlier clock-ins: if the server doesn't answer,
     * nothing is sent.
     */
    async send(remarks: string, photo: string) {
      if (isThere.value && !(await orNothing(checkForClockIns)))
        throw new Refusal({ code: 0, message: '未获取到今日打卡记录，请重试！' })
      const today = day.value
      const fields = {
        ...me(),
        isSigninRange: isThere.value ? '1' : '0',
        workStatus: workStatus[currentKind()],
        signinTime: formatMoment(undefined, 'isHMS'),
        signinPosition: here.value?.addresses,
        remarks: tidyRemark(remarks),
      }
      await clockIns.create(() => postPictures('/app/employee/add/signin', fields, { file: photo }))
      lastDay.value = today
      outsideDay.value = ''
    },
  }
}
