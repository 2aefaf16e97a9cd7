import { vi } from 'vitest'
import { simulateWeChatLibrary } from '../backend/wechat'
import { standInUrl } from '@/core/app/servers'
import { webSettings } from '@/web/settings'

export const signaturePath = '/wechat/signature'

/**
 * Lets the page load a simulation of WeChat's library. Returns the calls that reach WeChat, each with the name of the
 * function.
 */
export function useWeChatLibrary() {
  vi.spyOn(webSettings, 'shareSignature', 'get').mockReturnValue(standInUrl(`services${signaturePath}`))
  // The simulated browser loads no scripts.
  vi.spyOn(document.head, 'append').mockImplementation(script => {
    simulateWeChatLibrary()
    ;(script as HTMLScriptElement).onload?.(new Event('load'))
  })
  return vi.spyOn(console, 'info').mockReturnValue().mock.calls
}
