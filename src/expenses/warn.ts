import { alert } from '@/platform/dialogs'

/** Shows a warning that the user must close before continuing. */
export const showWarning = (text: string) => alert(text, { title: '提示', button: '确定' })
