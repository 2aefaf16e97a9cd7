import type { Screen } from '@/platform/screens'

/** Screens that the app leads to and that are still to come. Whoever builds one takes it off this list. */
type Unbuilt =
  | 'page/craftsman/craftsmanHome'
  | 'page/dailyStatistics/sellerLog'
  | 'page/guide/myBusinessCard'
  | 'page/guide/myCode'
  | 'page/palette/color/qdrArtPaintMV'
  | 'page/palette/color/qdrArtPaintSN'
  | 'page/palette/color/qdrArtPaintTexture'
  | 'page/palette/color/qdrSpaceScheme'
  | 'page/palette/color/qdrSpaceSelect'
  | 'page/palette/palette'
  | 'page/palette/paletteAreaNew'
  | 'page/palette/paletteFeatures'
  | 'page/palette/pictureBrowser'
  | 'page/schoolList'
  | 'page/tradeList'
  | 'page/tradeSchoolInfo'
  | 'promotion'
  | 'qdrDemo'
  | 'updateLog'
  | 'updateLogDetail'

declare module '@/platform/views' {
  interface Views extends Record<Unbuilt, Screen<Record<string, unknown>>> {}
}
