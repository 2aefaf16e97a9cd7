import { savePictureToAlbum } from '@/core/server/pictures'
import { settings } from '@/core/app/settings'
import { toast } from '@/platform/dialogs'
import { shareMiniProgramCard } from '@/popups/sharing'
import { withoutNull, isOnServer, needsNewPicture, type BusinessCard } from './card'

function findCardProblem(what: '分享' | '保存', card?: BusinessCard) {
  if (!card) return '名片数据错误，请刷新重试！'
  if (!isOnServer(card.picUrl) || !isOnServer(card.wechatQrUrl))
    return `请先补充名片头像或微信二维码再${what}哦！`
  if (!needsNewPicture(card, 'attribute1')) return undefined
  return what === '分享'
    ? '您的名片信息不全，请查看【我的名片】！'
    : '您还没有生成名片哦，请查看【我的名片】！'
}

/** Sends the card to a friend in WeChat. The friend opens it in the mini program for colour collections. */
export async function shareBusinessCard(card?: BusinessCard) {
  const fault = findCardProblem('分享', card)
  if (fault || !card) return toast(fault)
  await shareMiniProgramCard({
    title: withoutNull(card.name) ? `${card.name}的名片` : '我的名片',
    text: '我的名片',
    picture: card.shareCardUrl || `${settings.storageUrl}/mini-programs/colours/logo.png`,
    program: settings.colourMiniProgramId,
    page: `pages/empCard/empCard?cardId=${card.id}`,
  })
}

/** Saves the large picture of the card to the phone's photo album. */
export async function saveCardToAlbum(card?: BusinessCard) {
  const fault = findCardProblem('保存', card)
  if (fault || !card) return toast(fault)
  await savePictureToAlbum(card.attribute1!)
}
