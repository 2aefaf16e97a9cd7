import { Capacitor, type PermissionState } from '@capacitor/core'
import { confirm, toast } from './dialogs'
import { systemName } from './device'
import { Ended } from './ended'
import { PhoneFailure } from './phone-failure'
import { store } from './store'
import { endByUser, openViews, type View } from './views'

declare module './store' {
  interface Stored {
    /** The user has read what the service is for, and allows it. */
    permissionCamera: '1'
    permissionContacts: '1'
    permissionGallery: '1'
    permissionLocation: '1'
    permissionPhone: '1'
    permissionWriteGallery: '1'
  }
}

/**
 * Android users read once what a service of the phone is for. Their consent is kept under the key; a refusal is not, so
 * the question comes again.
 */
export async function consent(
  key:
    | 'permissionCamera'
    | 'permissionGallery'
    | 'permissionWriteGallery'
    | 'permissionLocation'
    | 'permissionPhone',
  question: string,
) {
  if (systemName() !== 'Android' || store.get(key)) return true
  const answer = await confirm(question, { title: '温馨提示', yes: '允许', no: '禁止' })
  if (answer === 'yes') store.set(key, '1')
  return answer === 'yes'
}

/** A page of an Android phone's settings: the app's own, that of a service, or the first. */
type SettingsPage = 'ApplicationDetails' | 'Location' | 'Settings'

/**
 * After a refusal only the system's settings help. True: the user has gone there. He is asked first while he would lose
 * entries in one of the views that could end meanwhile.
 */
export async function offerAppSettings(
  text: string,
  title = '请选择',
  androidPage: SettingsPage = 'ApplicationDetails',
  ending: View[] = [],
) {
  let hasGone = Promise.resolve(false)
  const go = () => (hasGone = openSettings(androidPage, '请在系统设置中开启权限'))
  if ((await confirm(text, { title, yes: '去开启' })) === 'yes') await endByUser(ending, go)
  return hasGone
}

/** The same for camera, album, microphone and contacts: an iPhone ends the app when the user changes what it may use. */
export const offerServiceSettings = (text: string, title?: string) =>
  offerAppSettings(text, title, undefined, Capacitor.getPlatform() === 'ios' ? openViews() : [])

/**
 * For what a plugin was not allowed, by what it tells of the permission then. After a no for good the user is offered the
 * settings, and what was to follow ends; after any other he reads it, and is asked anew the next time.
 */
export async function endRefused(permission: PermissionState | 'limited', service: string): Promise<never> {
  if (permission !== 'denied') throw new PhoneFailure('refused')
  await offerServiceSettings(`您还没有开启${service}权限`)
  throw new Ended()
}

/**
 * Opens the phone's settings, an iPhone's always at the app's own page. False: the user must find them himself, and is
 * told so.
 */
export async function openSettings(androidPage: SettingsPage, hint: string) {
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  try {
    await NativeSettings.open({ optionAndroid: AndroidSettings[androidPage], optionIOS: IOSSettings.App })
    return true
  } catch {
    toast(hint)
    return false
  }
}

/** Offers the way there when an iPhone shows no messages of the app. */
export async function isOpenPush() {
  if (Capacitor.getPlatform() !== 'ios') return
  const { PushNotifications } = await import('@capacitor/push-notifications')
  if ((await PushNotifications.checkPermissions()).receive === 'granted') return
  await offerAppSettings('推送设置没有开启，是否去开启？', '提示')
}
