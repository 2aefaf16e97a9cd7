import { savePictureInPhotoes } from '@/core/server/pictures'
import { settings } from '@/core/app/settings'
import { toast } from '@/platform/dialogs'
import { shareCard } from '@/popups/sharing'
import { given, isStored, missesPicture, type BusinessCard } from './card'

/** What the user reads in place of sharing or saving a card that lacks something. */
function findFault(what: '分享' | '保存', card?: BusinessCard) {
  if (!card) return '名片数据错误，请刷新重试！'
  if (!isStored(card.picUrl) || !isStored(card.wechatQrUrl))
    return `请先补充名片头像或微信二维码再${what}哦！`
  if (!missesPicture(card, 'attribute1')) return undefined
  return what === '分享'
    ? '您的名片信息不全，请查看【我的名片】！'
    : '您还没有生成名片哦，请查看【我的名片】！'
}

/** Sends a friend the card, as one that opens it in the mini program of the colour collections. */
export async function shareBusinessCard(card?: BusinessCard) {
  const fault = findFault('分享', card)
  if (fault || !card) return toast(fault)
  await shareCard({
    title: given(card.name) ? `${card.name}的名片` : '我的名片',
    text: '我的名片',
    picture: card.shareCardUrl || `${settings.storageUrl}/mini-programs/colours/logo.png`,
    program: settings.wxAppId,
    page: `pages/empCard/empCard?cardId=${card.id}`,
  })
}

export async function saveBusinessCard(card?: BusinessCard) {
  const fault = findFault('保存', card)
  if (fault || !card) return toast(fault)
  await savePictureInPhotoes(card.attribute1!)
}
