import { copy, sameData } from '@/platform/copy'
import { confirm } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'

/** Whoever turns back is asked first while he would lose what he has entered. */
export function useUnsaved(isUnsaved: () => boolean) {
  const view = useView()
  view.onBack(async () => {
    if ((await confirm('您已编辑信息，关闭后数据将会丢失！', { yes: '关闭' })) === 'yes') view.close()
  }, isUnsaved)
}

/** The same for a form that opens with something in it: `entered` tells what of it the user would miss. */
export function useUnsavedForm(entered: () => unknown) {
  const before = copy(entered())
  useUnsaved(() => !sameData(entered(), before))
}
