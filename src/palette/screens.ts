import { page } from '@/platform/screens'
import type { Colour, CollectionId } from './collection/records'
import type { Craftsman } from './craftsmen/craftsman'
import type { ColourFamily, FamilyColour } from './durelle/colours'

interface Titled {
  title?: string
}

/** The extras of a page that lists the sub-items of an item. `tempId` is the id of this item. */
interface SubItems extends Titled {
  tempId?: CollectionId
}

/** The extras of a page that lists sub-items of one type. `queryType` is this type, such as `texture`. */
interface TypedSubItems extends SubItems {
  queryType?: string
}

/** The colour cards to show: all cards of a series, or only those of one type. */
interface Series extends Titled {
  cardSeriesCode?: string
  cardTypeCode?: string
}

interface Pictures {
  title: string
  list: { toningPicture?: string }[]
  /** Shows the buttons for sharing. Only for pictures that everybody may see. */
  canShare?: boolean
}

const collection = () => import('./collection/CollectionPage.vue')
const workshop = () => import('./workshop/ColourWorkshop.vue')

const screens = {
  // The swatch book
  'page/palette/palette': page(() => import('./palette.vue')),
  'page/palette/paletteHelp': page(() => import('./paletteHelp.vue')),
  'page/palette/pictureBrowser': page<Pictures>(() => import('./pictureBrowser.vue')),

  // The Tintora collection
  'page/palette/color/qdrArtPaintMV': page<Titled>(collection, { screen: 'qdrArtPaintMV' }),
  'page/palette/color/qdrArtPaintSN': page<Titled>(collection, { screen: 'qdrArtPaintSN' }),
  'page/palette/color/qdrArtPaintSNWV': page<Titled>(collection, { screen: 'qdrArtPaintSNWV' }),
  'page/palette/color/qdrArtPaintDetail': page<TypedSubItems>(collection, { screen: 'qdrArtPaintDetail' }),
  'page/palette/color/qdrArtPaintSubDetail': page<TypedSubItems>(collection, {
    screen: 'qdrArtPaintSubDetail',
  }),
  'page/palette/color/qdrArtPaintTexture': page<Titled>(collection, { screen: 'qdrArtPaintTexture' }),
  'page/palette/color/qdrArtPaintTextureDetail': page<TypedSubItems>(collection, {
    screen: 'qdrArtPaintTextureDetail',
  }),
  'page/palette/color/qdrSpaceScheme': page<Titled>(collection, { screen: 'qdrSpaceScheme' }),
  'page/palette/color/qdrSpaceDetail': page<SubItems>(collection, { screen: 'qdrSpaceDetail' }),
  'page/palette/color/qdrSpaceSubDetail': page<SubItems>(collection, { screen: 'qdrSpaceSubDetail' }),
  'page/palette/color/qdrArtPaintColor': page<Series>(() => import('./cards/qdrArtPaintColor.vue')),
  'page/palette/color/qdrSpaceSelect': page<Titled>(() => import('./cards/qdrSpaceSelect.vue')),
  'page/palette/color/qdrColorDetail': page<{ tempDic: Colour }>(() => import('./cards/qdrColorDetail.vue')),

  // The colour workshop
  'page/palette/paletteAreaNew': page(workshop, { hasTools: true }),
  'page/palette/paletteArea': page(workshop),
  'page/palette/paletteWeb': page<{ title?: string; subTitle?: string }>(
    () => import('./workshop/paletteWeb.vue'),
  ),
  'page/palette/paletteColorList': page<Titled>(() => import('./workshop/paletteColorList.vue')),
  'page/palette/paletteFeatures': page(() => import('./workshop/paletteFeatures.vue')),
  'page/palette/durelle/durelle': page(() => import('./durelle/durelle.vue')),
  'page/palette/durelle/durelleColorList': page<{ colorDic: ColourFamily }>(
    () => import('./durelle/durelleColorList.vue'),
  ),
  'page/palette/durelle/durelleColorDetail': page<{ colorDic: FamilyColour }>(
    () => import('./durelle/durelleColorDetail.vue'),
  ),

  // The craftsmen
  'page/craftsman/craftsmanHome': page(() => import('./craftsmen/craftsmanHome.vue')),
  'page/craftsman/craftsmanInfo': page<{ infoDic: Craftsman }>(() => import('./craftsmen/craftsmanInfo.vue')),
  'page/craftsman/craftsmanProjectDetail': page<{ infoDic: Craftsman; projetcIndex: number }>(
    () => import('./craftsmen/craftsmanProjectDetail.vue'),
  ),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
