import { useCreationWithoutDuplicates } from '@/core/server/create'
import { useView } from '@/platform/use-view'

const kinds = { work: 'attendance', visit: 'visit' } as const

/** Creates clock-ins or visits, but none twice. If the server doesn't answer, the list of existing records opens. */
export function useClockInOrVisitCreation(type: keyof typeof kinds) {
  const view = useView()
  return useCreationWithoutDuplicates(kinds[type], {
    question: '上次打卡可能已经成功，请先核对打卡记录，以免重复打卡！',
    yes: '再次打卡',
    no: '查看记录',
    show: () => view.open({ view: 'page/guide/visitMyCustomerList', extrasobj: { type } }),
  })
}
