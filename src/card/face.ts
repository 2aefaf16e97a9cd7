import { settings } from '@/core/app/settings'
import { given, isStored, type BusinessCard } from './card'

/** What stands on a card; what it lacks is marked by crosses. */
export function faceOf(card?: BusinessCard) {
  const name = Array.from(given(card?.name) || 'XXX')
    .slice(-3)
    .join('')
  return {
    name,
    surnameInLatin: given(card?.xingShiPinyin) || 'X',
    givenNameInLatin: given(card?.mingZiPinyin) || (name.length === 2 ? 'X' : 'XX'),
    phone: inGroups(given(card?.mobile) || 'xxxxxxxxxxx'),
    position: given(card?.position) || (card ? 'xx' : 'xxxx'),
    positionEnglish: given(card?.positionEnglish) || 'xxx xxxx',
    portrait: stored(card?.picUrl),
    code: stored(card?.wechatQrUrl),
  }
}

const inGroups = (phone: string) => phone.replace(/^(.{3})(.{4})(.{4}).*$/, '$1-$2-$3')
const stored = (address?: string) => (isStored(address) ? address : undefined)

/** The pictures that are the same on every card. */
export const fixedPicture = (name: string) => `${settings.storageUrl}/app/images/businessCard/${name}`
