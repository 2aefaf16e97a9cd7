import { registerPlugin } from '@capacitor/core'
import { loadSimulation } from './simulation'

/** Functions of the phone that no package offers. Each native project has a class for them. */
export interface PhonePlugin {
  /** Returns the generation of the mobile network, "2G" to "5G". Missing if the phone doesn't know it. */
  getGeneration(): Promise<{ generation?: string }>
  /** Returns the number on an iPhone's app icon. */
  getBadge(): Promise<{ count: number }>
  /**
   * Returns whether an Android app was built with the company's key for push messages. Without this key, the app
   * crashes when it registers for push messages.
   */
  canReceivePush(): Promise<{ value: boolean }>
}

export const Phone = registerPlugin<PhonePlugin>('Phone', { web: loadSimulation })
