import { computed, reactive, shallowRef } from 'vue'
import { dateFromToday, today } from '../texts/dates'

/**
 * Returns a value that the app proposes until the user chooses another. A proposal that is computed from
 * `today` changes at midnight, the user's choice stays. Set `undefined` to return to the proposal.
 */
export function useDefaultUntilChosen<T>(propose: () => T) {
  const chosen = shallowRef<T>()
  return computed<T, T | undefined>({
    get: () => chosen.value ?? propose(),
    set: choice => (chosen.value = choice),
  })
}

/**
 * Returns the first and the last day of a filter. They begin as the last 365 days, and change at midnight until the
 * user changes one of them.
 */
export function usePastYearDates() {
  const days = useDefaultUntilChosen(() => ({ startTime: dateFromToday(-365), endTime: today() }))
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
