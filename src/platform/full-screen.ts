import { Capacitor } from '@capacitor/core'
import { StatusBar } from '@capacitor/status-bar'
import { onScopeDispose } from 'vue'

/** Hides an iPhone's status bar for as long as the calling component stands. */
export function useWholeScreen() {
  if (Capacitor.getPlatform() !== 'ios') return
  void StatusBar.hide()
  onScopeDispose(() => void StatusBar.show())
}
