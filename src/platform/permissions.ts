import { Capacitor, type PermissionState } from '@capacitor/core'
import { askYesOrNo, toast } from './dialogs'
import { systemName } from './device'
import { ActionEnded } from './ended'
import { PhoneFailure } from './phone-failure'
import { store } from './store'
import { askBeforeLosingEntries, allOpenViews, type View } from './views'

declare module './store' {
  interface Stored {
    /**
     * Set once an Android user has allowed the camera. The other keys are for other services of the phone.
     * `permissionContacts` is set even if the user says no.
     */
    permissionCamera: '1'
    permissionContacts: '1'
    permissionGallery: '1'
    permissionLocation: '1'
    permissionPhone: '1'
    permissionWriteGallery: '1'
  }
}

/**
 * Asks an Android user to allow a service of the phone, and returns whether the user allows it. `key` stores a yes;
 * after a no, the question comes again. On an iPhone, returns true without a question.
 */
export async function askToAllowPhoneService(
  key:
    | 'permissionCamera'
    | 'permissionGallery'
    | 'permissionWriteGallery'
    | 'permissionLocation'
    | 'permissionPhone',
  question: string,
) {
  if (systemName() !== 'Android' || store.get(key)) return true
  const answer = await askYesOrNo(question, { title: '温馨提示', yes: '允许', no: '禁止' })
  if (answer === 'yes') store.set(key, '1')
  return answer === 'yes'
}

/** A page of an Android phone's settings: the page of this app, the page for the location, or the first page. */
type SettingsPage = 'ApplicationDetails' | 'Location' | 'Settings'

/**
 * Asks whether to open the phone's settings: after a refusal, the user can allow a service only there. Returns whether
 * the settings were opened. `viewsAtRisk` are views that could close meanwhile: if they have unsaved entries, the user
 * is asked first.
 */
export async function offerAppSettings(
  text: string,
  title = '请选择',
  androidPage: SettingsPage = 'ApplicationDetails',
  viewsAtRisk: View[] = [],
) {
  let hasOpened = Promise.resolve(false)
  const open = () => (hasOpened = openPhoneSettings(androidPage, '请在系统设置中开启权限'))
  if ((await askYesOrNo(text, { title, yes: '去开启' })) === 'yes')
    await askBeforeLosingEntries(viewsAtRisk, open)
  return hasOpened
}

/**
 * Offers the settings for the camera, the album, the microphone or the contacts. An iPhone closes the app when the user
 * changes these settings, so the user is asked first if there are unsaved entries.
 */
export const offerPermissionSettings = (text: string, title?: string) =>
  offerAppSettings(text, title, undefined, Capacitor.getPlatform() === 'ios' ? allOpenViews() : [])

/**
 * Ends an action for which a plugin has no permission. If the user has refused for good, offers the phone's settings.
 * Otherwise throws a `PhoneFailure`: the phone asks the user again at the next try.
 */
export async function endBecausePermissionMissing(
  permission: PermissionState | 'limited',
  service: string,
): Promise<never> {
  if (permission !== 'denied') throw new PhoneFailure('refused')
  await offerPermissionSettings(`您还没有开启${service}权限`)
  throw new ActionEnded()
}

/**
 * Opens the phone's settings; an iPhone always opens the page of this app. If this fails, returns false and shows
 * `hint`, which tells the user to find the settings.
 */
export async function openPhoneSettings(androidPage: SettingsPage, hint: string) {
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  try {
    await NativeSettings.open({ optionAndroid: AndroidSettings[androidPage], optionIOS: IOSSettings.App })
    return true
  } catch {
    toast(hint)
    return false
  }
}

/** Offers the phone's settings if an iPhone doesn't show the app's push messages. */
export async function offerPushSettings() {
  if (Capacitor.getPlatform() !== 'ios') return
  const { PushNotifications } = await import('@capacitor/push-notifications')
  if ((await PushNotifications.checkPermissions()).receive === 'granted') return
  await offerAppSettings('推送设置没有开启，是否去开启？', '提示')
}
