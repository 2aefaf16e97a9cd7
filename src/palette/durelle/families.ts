/*
 * Turns a fixed list of names into the Durelle colour families, giving each an id and a picture
 * address built from that id.
 */
import { settings } from '@/core/app/settings'
import type { ColourFamily } from './colours'

const names = [
  'Rosy Reds',
  'Warm Reds',
  'Corals',
  'Oranges',
  'Apricots',
  'Golds',
  'Yellows',
  'Limes',
  'Leaf Greens',
  'Forest Greens',
  'Sea Greens',
  'Teals',
  'Sky Blues',
  'Deep Blues',
  'Indigos',
  'Violets',
  'Plums',
  'Pinks',
  'Browns',
  'Warm Greys',
  'Cool Greys',
]

/** The colour families of Durelle, in the brand's order. */
export const colourFamilies: ColourFamily[] = names.map((name, index) => {
  // The position decides the id: `Teals`, at index 11, gets 1012. A name inserted above it would
  // move it to another sheet and picture.
  const id = 1001 + index
  return { id, name, urlPath: `${settings.storageUrl}/app/images/durelle/${id}.jpg` }
})
