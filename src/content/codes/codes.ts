import { postAllowingRefusal } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { openShareSheet } from '@/popups/sharing'

/** Returns the picture's address, or an empty text if the user has no code. */
export async function loadOwnQrCodePicture() {
  const { envelope } = await postAllowingRefusal<string>('/app/employee/get/sellerQRcode', me())
  return envelope.code === 0 && envelope.content?.includes('http') ? envelope.content : ''
}

const accountPictures = `${settings.storageUrl}/app/images/serviceAccount`

/**
 * Returns the address of the picture with the code of the company's WeChat service account. Test servers have an
 * account for tests.
 */
export const serviceAccountQrCodePicture = () =>
  `${accountPictures}/${settings.isReleaseServer ? 'code' : 'test-code'}.png`

/** Returns the address of a picture that shows how to register in the chat of the service account. */
export const registrationStepsPicture = (who: 'owner' | 'member' | 'employee') =>
  `${accountPictures}/${who}.png`

/** Shares the picture itself and not a link, because WeChat only recognises a code in a picture. */
export function shareQrCodePicture(picture: string, title?: string) {
  if (picture) void openShareSheet({ title, pictures: [picture] })
  else toast('您未生成二维码/小程序码，请联系运营或客服人员')
}
