import { Capacitor, SystemBars, SystemBarType } from '@capacitor/core'
import { onScopeDispose } from 'vue'

/** Hides an iPhone's status bar while the calling component is open. */
export function useHiddenStatusBar() {
  if (Capacitor.getPlatform() !== 'ios') return
  const bar = SystemBarType.StatusBar
  void SystemBars.hide({ bar })
  onScopeDispose(() => void SystemBars.show({ bar }))
}
