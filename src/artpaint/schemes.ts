import type { Asker } from '@/platform/use-view'
import { pickEntry } from '@/popups/lists'
import type { Effect } from './cart'

/** Lets the user choose the colour scheme of a mural: the one on offer, or another one by its name. */
export async function pickColourScheme(view: Asker, { colorNumber, imgPicture }: Effect, offered?: string) {
  const picked = await pickEntry(view, {
    itemType: 'color',
    titleName: '选择配色方案',
    list: [{ name: offered || colorNumber, coverImage: imgPicture }],
    selectItemName: colorNumber,
  })
  return picked?.name
}
