import { sampleBoards } from '@/core/trade/constants'

export interface PickerEntry {
  id?: string | number
  name?: string
  /** Shown in place of the name. */
  title?: string
  detailName?: string
  coverImage?: string
}

interface PickerSettings {
  /** Fixed entries. If they are set, the given list isn't used. */
  entries?: PickerEntry[]
  /** The text for an entry without a name. */
  unnamed?: string
  /** The user can also type an entry. This is the placeholder of the field. */
  ownEntry?: string
  /** A note above the entries. */
  note?: string
  pictures?: boolean
  /** The entries are places with an address. Each one must have an id. */
  places?: boolean
}

export type PickerKind = 'color' | 'region' | 'address' | 'order-source' | 'get-way' | 'proofing-spec'

export const pickerSettings: Record<PickerKind, PickerSettings> = {
  color: { pictures: true, unnamed: '无配色方案', ownEntry: '请输入自定义配色方案' },
  region: {
    entries: ['电视墙', '沙发背景墙', '餐厅背景墙', '卧室背景墙', '玄关背景墙'].map(name => ({ name })),
    ownEntry: '请输入自定义区域',
  },
  address: { places: true, unnamed: '-' },
  'order-source': {},
  'get-way': {},
  'proofing-spec': {
    entries: sampleBoards.map(({ id, size, material, price }) => ({
      name: id,
      title: `${size}(${material}) ${price}元/张`,
    })),
    note: '特殊效果、特殊材质及尺寸，根据样板所需材料咨询后报价',
  },
}
