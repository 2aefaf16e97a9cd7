import { computed, reactive, shallowRef } from 'vue'
import { daysFromToday, today } from '../texts/dates'

/**
 * What the app proposes until the user chooses something himself. A proposal that hangs on `today` follows the day; his
 * choice stays, and `undefined` takes it back.
 */
export function untilChosen<T>(propose: () => T) {
  const chosen = shallowRef<T>()
  return computed<T, T | undefined>({
    get: () => chosen.value ?? propose(),
    set: choice => (chosen.value = choice),
  })
}

/** The 365 days up to today, from which a choice of dates begins; whoever changes either of the two keeps both. */
export function usePastYear() {
  const days = untilChosen(() => ({ startTime: daysFromToday(-365), endTime: today() }))
  const day = (name: 'startTime' | 'endTime') =>
    computed({
      get: () => days.value[name],
      set: chosen => (days.value = { ...days.value, [name]: chosen }),
    })
  return {
    dates: reactive({ startTime: day('startTime'), endTime: day('endTime') }),
    reset: () => void (days.value = undefined),
  }
}
