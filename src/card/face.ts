import { settings } from '@/core/settings'
import { isStored, type BusinessCard } from './card'

/** What stands on a card; what it lacks is marked by crosses. */
export function faceOf(card?: BusinessCard) {
  const name = Array.from(card?.name || 'XXX')
    .slice(-3)
    .join('')
  return {
    name,
    surnameInLatin: card?.xingShiPinyin || 'X',
    givenNameInLatin: card?.mingZiPinyin || (name.length === 2 ? 'X' : 'XX'),
    phone: inGroups(card?.mobile || 'xxxxxxxxxxx'),
    position: card?.position || (card ? 'xx' : 'xxxx'),
    positionEnglish: card?.positionEnglish || 'xxx xxxx',
    portrait: stored(card?.picUrl),
    code: stored(card?.wechatQrUrl),
  }
}

const inGroups = (phone: string) => phone.replace(/^(.{3})(.{4})(.{4}).*$/, '$1-$2-$3')
const stored = (address?: string) => (isStored(address) ? address : undefined)

/** The pictures that are the same on every card. */
export const fixedPicture = (name: string) => `${settings.storageUrl}/app/images/businessCard/${name}`
