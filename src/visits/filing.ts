import { changed } from '@/core/server/changes'
import { useCreation } from '@/core/server/create'
import { useView } from '@/platform/use-view'

const kinds = { work: 'attendance', visit: 'visit' } as const

/**
 * Sends clock-ins or visits, none of them twice: `if (!(await filing.send(() => addVisit(…)))) return`, in an action whose
 * `reload` is `filing.leaveOpen`. That shows the records when no answer has come.
 */
export function useFiling(type: keyof typeof kinds) {
  const view = useView()
  const kind = kinds[type]
  const { isWanted, sendPictures, leaveOpen } = useCreation(kind, {
    question: '上次打卡可能已经成功，请先核对打卡记录，以免重复打卡！',
    yes: '再次打卡',
    no: '查看记录',
    show: () => view.open({ view: 'page/guide/visitMyCustomerList', extrasobj: { type } }),
  })

  return {
    leaveOpen,
    async send(request: () => Promise<unknown>) {
      if (!(await isWanted())) return false
      await sendPictures(request)
      changed(kind)
      return true
    },
  }
}
