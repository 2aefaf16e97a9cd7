import { registerPlugin } from '@capacitor/core'
import { simulation } from './simulation'

/** What no package tells of the phone: a class of each native project does. */
export interface PhonePlugin {
  /** Of the mobile network: "2G" to "5G", or nothing when the phone doesn't know. */
  getGeneration(): Promise<{ generation?: string }>
  /** The number on an iPhone's icon. */
  getBadge(): Promise<{ count: number }>
  /** Whether an Android app was built with the company's key for push messages; without one registering for them ends it. */
  canReceivePush(): Promise<{ value: boolean }>
}

export const Phone = registerPlugin<PhonePlugin>('Phone', { web: simulation })
