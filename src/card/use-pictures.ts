import { nextTick, ref } from 'vue'
import { saveDrawingAsFile, uploadPicture } from '@/core/server/pictures'
import { useAction, type Load } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { tryToDeleteFiles } from '@/platform/files'
import { takeScreenshot } from '@/platform/screenshot'
import { useView } from '@/platform/use-view'
import { needsNewPicture, saveCardPictures, type BusinessCard, type CardPictures } from './card'

type PictureName = keyof CardPictures

const fileNames: Record<PictureName, string> = { attribute1: 'drawScreen', shareCardUrl: 'drawSmallCard' }

/**
 * Loads a business card and makes the pictures that it lacks, from the elements that show it. If the card is loaded
 * again or `cancelMaking` is called, pictures that are not finished are not saved: they may show old data.
 */
export function useCardPictures(
  card: Load<BusinessCard>,
  elements: Record<PictureName, () => HTMLElement | undefined>,
) {
  const view = useView()
  const isMaking = ref(false)
  let newest = 0
  const isCurrent = (own: number) => own === newest && !view.ended

  function cancelMaking() {
    isMaking.value = false
    return ++newest
  }

  async function load() {
    const own = cancelMaking()
    await card.load()
    if (isCurrent(own) && !card.failure.value && card.data.value) await makeMissing(card.data.value, own)
  }

  async function makeMissing(shown: BusinessCard, own: number) {
    if (!shown.picUrl || !shown.wechatQrUrl) return toast('请上传微信二维码或头像！')
    const missing = (Object.keys(fileNames) as PictureName[]).filter(name => needsNewPicture(shown, name))
    if (!missing.length) return
    isMaking.value = true
    await nextTick()
    const made: CardPictures = {}
    await Promise.all(missing.map(async name => (made[name] = await makePicture(name))))
    if (!isCurrent(own)) return
    isMaking.value = false
    if (missing.some(name => made[name])) await save(shown, made)
  }

  // Covers the app, so that the user can't change the card meanwhile.
  const { run: save } = useAction(async (shown: BusinessCard, made: CardPictures) => {
    await saveCardPictures(shown, made)
    await card.load()
  })

  return { isMaking, cancelMaking, load }

  /** Returns the address of the new picture. If this fails, the user reads why, and nothing is returned. */
  async function makePicture(name: PictureName) {
    try {
      const picture = await takeScreenshot(elements[name]()!, 80)
      const path = await saveDrawingAsFile(picture, fileNames[name])
      const address = await uploadPicture(path, 'businessCard')
      void tryToDeleteFiles(path)
      return address || undefined
    } catch {
      toast('图片处理失败，请重试！')
      return undefined
    }
  }
}
