import { settings } from '@/core/app/settings'
import { withoutNull, isOnServer, type BusinessCard } from './card'

/** Missing texts are replaced by crosses, such as "XXX". */
export function cardTextsAndPictures(card?: BusinessCard) {
  const name = Array.from(withoutNull(card?.name) || 'XXX')
    .slice(-3)
    .join('')
  return {
    name,
    surnameInLatin: withoutNull(card?.xingShiPinyin) || 'X',
    givenNameInLatin: withoutNull(card?.mingZiPinyin) || (name.length === 2 ? 'X' : 'XX'),
    phone: inGroups(withoutNull(card?.mobile) || 'xxxxxxxxxxx'),
    position: withoutNull(card?.position) || (card ? 'xx' : 'xxxx'),
    positionEnglish: withoutNull(card?.positionEnglish) || 'xxx xxxx',
    portrait: addressOnServer(card?.picUrl),
    code: addressOnServer(card?.wechatQrUrl),
  }
}

const inGroups = (phone: string) => phone.replace(/^(.{3})(.{4})(.{4}).*$/, '$1-$2-$3')
const addressOnServer = (address?: string) => (isOnServer(address) ? address : undefined)

/** Returns the address of a picture that is the same on every card. */
export const fixedPictureAddress = (name: string) => `${settings.storageUrl}/app/images/businessCard/${name}`
