import { post, Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'

/** A seller's business card, as the server stores it. Each request that saves it must send all fields. */
export interface BusinessCard {
  id: number
  name?: string
  xingShiPinyin?: string
  mingZiPinyin?: string
  mobile?: string
  position?: string
  positionEnglish?: string
  /** The portrait. */
  picUrl?: string
  /** The QR code of the seller's own WeChat account. */
  wechatQrUrl?: string
  /** The small picture of the card. WeChat shows it when the card is shared. */
  shareCardUrl?: string
  /** The large picture of the card, for the photo album. */
  attribute1?: string
  wechatNumber?: string
  qqNumber?: string
  /** The e-mail address. */
  eamil?: string
  province?: string
  city?: string
  area?: string
  subdistrict?: string
  detailedAddress?: string
}

const loadCard = async () => {
  const card = await post<BusinessCard | undefined>('/app/applets/getAppletsEmployeeCard', me())
  if (!card || !Object.keys(card).length) throw new Refusal({ code: 0 })
  return card
}

export function useOwnBusinessCard(options?: { later: true; showsFailure: true }) {
  const card = useLoad(loadCard, { fallback: '获取名片失败，请重试！', ...options })
  /** Returns the card. Loads it again if it failed to load before. */
  async function ensureLoaded() {
    await card.settled()
    if (!card.data.value) await card.load()
    return card.data.value
  }
  return { ...card, ensureLoaded }
}

/** Sends the whole card. Fields that the app doesn't use go back unchanged, and nested records as JSON. */
function sendCard(card: BusinessCard) {
  const fields = Object.entries(card).map(([name, value]: [string, unknown]) => [
    name,
    typeof value === 'object' ? writeJson(value) : value,
  ])
  return post('/app/applets/saveAppletsEmployeeCard', { ...Object.fromEntries(fields), ...me() })
}

declare module '@/platform/store' {
  interface Stored {
    /** The id of a card that the user has changed since its pictures were made. */
    outdatedCardPictures: string
  }
}

/**
 * Loads the card again and saves the user's changes in it, as other fields may have been changed on another phone. The
 * card can't be shared until it has new pictures.
 */
export async function saveCardChanges(changes: Partial<BusinessCard>) {
  const card = await loadCard()
  // Stored before the request: the server may save the change even if no answer comes.
  store.set('outdatedCardPictures', String(card.id))
  const { shareCardUrl = '', positionEnglish = '' } = card
  await sendCard({ ...card, shareCardUrl, positionEnglish, ...changes })
}

export type CardPictures = Pick<BusinessCard, 'attribute1' | 'shareCardUrl'>

/** A picture that could not be made keeps its old address. */
export async function saveCardPictures(card: BusinessCard, { attribute1, shareCardUrl }: CardPictures) {
  await sendCard({
    ...card,
    attribute1: attribute1 ?? card.attribute1,
    shareCardUrl: shareCardUrl ?? card.shareCardUrl,
  })
  if (attribute1 && shareCardUrl) store.remove('outdatedCardPictures')
}

/** The server sometimes sends the word "null" in place of a text. */
export const withoutNull = (text?: string) => (text === 'null' ? '' : (text ?? ''))

/** The address of a new picture leads to a file on the phone. */
export const isOnServer = (address?: string): address is string => !!address?.includes('http')

/** Returns true if this picture of the card is missing or shows old data. */
export const needsNewPicture = (card: BusinessCard, picture: keyof CardPictures) =>
  !isOnServer(card[picture]) || store.get('outdatedCardPictures') === String(card.id)
