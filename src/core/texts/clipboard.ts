import { Clipboard } from '@capacitor/clipboard'
import { toast } from '@/platform/dialogs'

/** Copies a text and tells the user so. Returns `false` if this fails. */
export async function copyText(text: string, done = '复制成功') {
  try {
    await Clipboard.write({ string: text })
  } catch {
    toast('复制失败，请重试！')
    return false
  }
  toast(done)
  return true
}
