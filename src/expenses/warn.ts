import { alert } from '@/platform/dialogs'

/** What the user has to close before he goes on: he has asked for something that can't be. */
export const warn = (text: string) => alert(text, { title: '提示', button: '确定' })
