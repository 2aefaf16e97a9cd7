import { nextTick, ref } from 'vue'
import { saveDrawing, uploadPictureToService } from '@/core/server/pictures'
import { useAction, type Load } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { deleteLocalFileOrDirectory } from '@/platform/files'
import { takeScreenshot } from '@/platform/screenshot'
import { useView } from '@/platform/use-view'
import { missesPicture, savePictures, type BusinessCard, type Pictures } from './card'

type Name = keyof Pictures

/** What the files are called. */
const names: Record<Name, string> = { attribute1: 'drawScreen', shareCardUrl: 'drawSmallCard' }

/**
 * Loads a card and makes the pictures that it lacks, beside the user: those of the elements which show it. They are saved
 * once, with the card that they show, or not at all: what was begun before the card is loaded anew, or before `drop`, is
 * given up.
 */
export function usePictures(card: Load<BusinessCard>, elements: Record<Name, () => HTMLElement | undefined>) {
  const view = useView()
  const isMaking = ref(false)
  let newest = 0
  const counts = (own: number) => own === newest && !view.ended

  function drop() {
    isMaking.value = false
    return ++newest
  }

  async function load() {
    const own = drop()
    await card.load()
    if (counts(own) && !card.failure.value && card.data.value) await makeMissing(card.data.value, own)
  }

  async function makeMissing(shown: BusinessCard, own: number) {
    if (!shown.picUrl || !shown.wechatQrUrl) return toast('请上传微信二维码或头像！')
    const missing = (Object.keys(names) as Name[]).filter(name => missesPicture(shown, name))
    if (!missing.length) return
    isMaking.value = true
    await nextTick()
    const made: Pictures = {}
    await Promise.all(missing.map(async name => (made[name] = await make(name))))
    if (!counts(own)) return
    isMaking.value = false
    if (missing.some(name => made[name])) await save(shown, made)
  }

  // It covers the app: nobody changes the card while it is on its way.
  const { run: save } = useAction(async (shown: BusinessCard, made: Pictures) => {
    await savePictures(shown, made)
    await card.load()
  })

  return { isMaking, drop, load }

  /** Nothing when it fails: the user has read why. */
  async function make(name: Name) {
    try {
      const picture = await takeScreenshot(elements[name]()!, 80)
      const path = await saveDrawing(picture, names[name])
      const address = await uploadPictureToService(path, 'businessCard')
      void deleteLocalFileOrDirectory(path)
      return address || undefined
    } catch {
      toast('图片处理失败，请重试！')
      return undefined
    }
  }
}
