import { send } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { shareLink } from '@/popups/sharing'

/** The picture of the user's own code; an empty text when none has been made for him. */
export async function loadOwnCode() {
  const { envelope } = await send<string>('/app/employee/get/sellerQRcode', me())
  return envelope.code === 0 && envelope.content?.includes('http') ? envelope.content : ''
}

const accountPictures = `${settings.storageUrl}/app/images/serviceAccount`

/** The code of the company's WeChat service account. Other servers than the real one have an account for tests. */
export const serviceAccountCode = () =>
  `${accountPictures}/${settings.isReleaseServer ? 'code' : 'test-code'}.png`

/** What to tap in the service account's chat. */
export const howToRegister = (who: 'owner' | 'member' | 'employee') => `${accountPictures}/${who}.png`

/** Sends the picture itself: a link would not be recognised as a code. */
export function shareCode(picture: string, title?: string) {
  if (picture) void shareLink({ title, pictures: [picture] })
  else toast('您未生成二维码/小程序码，请联系运营或客服人员')
}
