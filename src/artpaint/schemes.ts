import type { Asker } from '@/platform/use-view'
import { pickEntry } from '@/popups/lists'
import type { Effect } from './cart'

/** The colour scheme of a mural: the one on offer, or one that the user names himself. */
export async function pickScheme(view: Asker, { colorNumber, imgPicture }: Effect, offered?: string) {
  const picked = await pickEntry(view, {
    itemType: 'color',
    titleName: '选择配色方案',
    list: [{ name: offered || colorNumber, coverImage: imgPicture }],
    selectItemName: colorNumber,
  })
  return picked?.name
}
