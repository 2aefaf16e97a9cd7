import type { ArtLine } from '@/core/trade/art-lines'

// The steps of the guide that explains the card of an effect.

export interface GuideStep {
  /** The part of the card that this step explains. */
  field: 'region' | 'colour' | 'area' | 'copy'
  text: string
  more?: string
}

/**
 * What the guide calls the product lines for users who sell none of them. It leaves out 公装艺术漆 (`QDR`), because its
 * cards are filled in like those of 艺术漆.
 */
export const namesForNonSellers: Record<ArtLine, string> = {
  MV: '艺术漆',
  QDR: '',
  SN: '主体墙绘',
  WV: 'Westvale',
  YJ: '原浆',
  ZP: '找平',
}

const ownRegionHint = '（可选的区域列表不能满足时，请自定义区域，输入后确认即可）'
const onlyOneHint = '（如果同一款效果只需要1种时，请忽略此步骤）'

const muralSteps: GuideStep[] = [
  { field: 'region', text: '步骤2：点击【选择施工区域】，选择对应施工区域；', more: ownRegionHint },
  {
    field: 'colour',
    text: '步骤1：点击【配色方案】，选择对应配色方案；',
    more: '（可选的配色方案列表不能满足时，请自定义配色方案，输入后确认即可）',
  },
  {
    field: 'area',
    text: '步骤3：输入墙面高度（墙面上下方向为高，单位厘米）、宽度（墙面左右方向为宽，单位厘米），完成后会自动计算面积（单位平米）；',
    more: '（墙面不规则时，可直接输入面积，忽略高度、宽度或不填高、宽）',
  },
  {
    field: 'copy',
    text: '步骤4：如果同一款效果需要用2种及以上配色方案或区域时，点击【复制一下】并修改相关的配色方案、区域、面积（或高、宽）即可。',
    more: onlyOneHint,
  },
]

const paintSteps = (name: string): GuideStep[] => [
  { field: 'region', text: '步骤1：点击【选择施工区域】，选择对应施工区域；', more: ownRegionHint },
  { field: 'colour', text: `步骤2：点击【色号】输入框，输入${name}的色号；` },
  {
    field: 'area',
    text: '步骤3：点击【预估面积】输入框，输入施工区域的面积。',
    more: '（注意单位为平米，后续流程可更改）',
  },
  {
    field: 'copy',
    text: '步骤4：如果同一款效果需要用2种及以上色号或区域时，点击【复制一下】并修改相关的区域、色号、面积即可。',
    more: onlyOneHint,
  },
]

export const guideSteps: Record<ArtLine, GuideStep[]> = {
  MV: paintSteps('艺术漆'),
  QDR: paintSteps('艺术漆'),
  SN: muralSteps,
  WV: paintSteps('艺术漆'),
  YJ: paintSteps('原浆'),
  ZP: paintSteps('找平'),
}
