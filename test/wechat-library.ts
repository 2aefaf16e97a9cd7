import { vi } from 'vitest'
import { simulateWeChatLibrary } from '../backend/wechat'
import { standInUrl } from '@/core/app/servers'
import { webSettings } from '@/web/settings'

export const signaturePath = '/wechat/signature'

/** Opens WeChat's library to the page. Gives what reaches WeChat through it, each with the function's name. */
export function useWeChatLibrary() {
  vi.spyOn(webSettings, 'shareSignature', 'get').mockReturnValue(standInUrl(`services${signaturePath}`))
  // The simulated browser loads no scripts.
  vi.spyOn(document.head, 'append').mockImplementation(script => {
    simulateWeChatLibrary()
    ;(script as HTMLScriptElement).onload?.(new Event('load'))
  })
  return vi.spyOn(console, 'info').mockReturnValue().mock.calls
}
