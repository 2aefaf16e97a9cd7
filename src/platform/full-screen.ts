import { Capacitor, SystemBars, SystemBarType } from '@capacitor/core'
import { onScopeDispose } from 'vue'

/** Hides an iPhone's status bar for as long as the calling component stands. */
export function useWholeScreen() {
  if (Capacitor.getPlatform() !== 'ios') return
  const bar = SystemBarType.StatusBar
  void SystemBars.hide({ bar })
  onScopeDispose(() => void SystemBars.show({ bar }))
}
