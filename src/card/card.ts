import { post, Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'

/** A seller's business card as the back-end keeps it. Every save sends the whole record back. */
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
  /** The code of the holder's own WeChat account. */
  wechatQrUrl?: string
  /** The small picture of the card, which WeChat shows. */
  shareCardUrl?: string
  /** The big picture of the card, for the photo album. */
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

export function useCard(options?: { later: true; showsFailure: true }) {
  const card = useLoad(loadCard, { fallback: '获取名片失败，请重试！', ...options })
  /** For a tap that needs the card: one that did not come is asked for again. */
  async function known() {
    await card.settled()
    if (!card.data.value) await card.load()
    return card.data.value
  }
  return { ...card, known }
}

/** Much of a card only the back-end knows: it goes back as it came, records as JSON. */
function save(card: BusinessCard) {
  const fields = Object.entries(card).map(([name, value]: [string, unknown]) => [
    name,
    typeof value === 'object' ? writeJson(value) : value,
  ])
  return post('/app/applets/saveAppletsEmployeeCard', { ...Object.fromEntries(fields), ...me() })
}

declare module '@/platform/store' {
  interface Stored {
    /** The card whose pictures still show what stood on it before the user changed it. */
    outdatedCardPictures: string
  }
}

/**
 * Keeps what the user has changed, on the card as it stands by now: the rest may have been changed from another phone.
 * Until its pictures are made anew, the card has none that can be shown.
 */
export async function saveChanges(changes: Partial<BusinessCard>) {
  const card = await loadCard()
  // Noted first: also a change without an answer may have happened.
  store.set('outdatedCardPictures', String(card.id))
  const { shareCardUrl = '', positionEnglish = '' } = card
  await save({ ...card, shareCardUrl, positionEnglish, ...changes })
}

export type Pictures = Pick<BusinessCard, 'attribute1' | 'shareCardUrl'>

/** Keeps new pictures of the card, those of the two that could be made. */
export async function savePictures(card: BusinessCard, { attribute1, shareCardUrl }: Pictures) {
  await save({
    ...card,
    attribute1: attribute1 ?? card.attribute1,
    shareCardUrl: shareCardUrl ?? card.shareCardUrl,
  })
  if (attribute1 && shareCardUrl) store.remove('outdatedCardPictures')
}

/** The server writes "null" for some of what was never given. */
export const given = (text?: string) => (text === 'null' ? '' : (text ?? ''))

/** An address counts once the picture is on a server. */
export const isStored = (address?: string): address is string => !!address?.includes('http')

/** Whether a picture has to be made first. */
export const missesPicture = (card: BusinessCard, picture: keyof Pictures) =>
  !isStored(card[picture]) || store.get('outdatedCardPictures') === String(card.id)
