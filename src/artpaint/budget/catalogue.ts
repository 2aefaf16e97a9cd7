import type { Effect } from '../cart'
import type { BudgetExtras } from './budget'
import { traitsOf, type ArtLine } from '@/core/trade/art-lines'

// Murals and raw paste are found by their looks.

export interface CatalogueQuestion extends BudgetExtras {
  line: ArtLine
  search: string
}

/** The store shows it among the effects of this search. */
export interface FoundEffect {
  id: string
  search: string
}

export interface Tile {
  id: string
  picture?: string
  name: string
}

/** A mural once a colour scheme, raw paste once a style. */
export function tilesOf(effects: Effect[]): Tile[] {
  const styles = new Set<string>()
  return effects.flatMap(({ id, companyFlag, imgPicture, coverImageUri, colorNumber, styleNumber }) => {
    if (traitsOf(companyFlag).isMural) return { id, picture: imgPicture, name: colorNumber || '默认配色方案' }
    if (!styleNumber || styles.has(styleNumber)) return []
    styles.add(styleNumber)
    return { id, picture: coverImageUri, name: styleNumber }
  })
}
