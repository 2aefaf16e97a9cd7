import type { Effect } from '../cart'
import type { BudgetExtras } from './budget'
import { artLineTraits, type ArtLine } from '@/core/trade/art-lines'

// The catalogue with pictures of murals and raw paste (原浆)

/** What the shop passes to the catalogue: the current budget, the product line and the search. */
export interface CatalogueExtras extends BudgetExtras {
  line: ArtLine
  search: string
}

/** The effect that the user has tapped in the catalogue, and the search with which the shop finds it. */
export interface FoundEffect {
  id: string
  search: string
}

export interface CatalogueTile {
  id: string
  picture?: string
  name: string
}

/** Returns a picture for each colour scheme of a mural, and for each style of raw paste. */
export function catalogueTiles(effects: Effect[]): CatalogueTile[] {
  const styles = new Set<string>()
  return effects.flatMap(({ id, companyFlag, imgPicture, coverImageUri, colorNumber, styleNumber }) => {
    if (artLineTraits(companyFlag).isMural)
      return { id, picture: imgPicture, name: colorNumber || '默认配色方案' }
    if (!styleNumber || styles.has(styleNumber)) return []
    styles.add(styleNumber)
    return { id, picture: coverImageUri, name: styleNumber }
  })
}
