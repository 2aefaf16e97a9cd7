import { proofingSpecList } from '@/core/trade/constants'

export interface Entry {
  id?: string | number
  name?: string
  /** Shown in place of the name. */
  title?: string
  detailName?: string
  coverImage?: string
}

interface Choice {
  /** The entries, whatever list is given. */
  entries?: Entry[]
  /** Shown for an entry without a name. */
  unnamed?: string
  /** Users can type an entry of their own; this stands in the empty field. */
  ownEntry?: string
  /** Stands above the entries. */
  note?: string
  pictures?: boolean
  /** Entries with an address; each must have an id. */
  places?: boolean
}

export type EntryKind = 'color' | 'region' | 'address' | 'order-source' | 'get-way' | 'proofing-spec'

/** What can be chosen with one tap. */
export const choices: Record<EntryKind, Choice> = {
  color: { pictures: true, unnamed: '无配色方案', ownEntry: '请输入自定义配色方案' },
  region: {
    entries: ['电视墙', '沙发背景墙', '餐厅背景墙', '卧室背景墙', '玄关背景墙'].map(name => ({ name })),
    ownEntry: '请输入自定义区域',
  },
  address: { places: true, unnamed: '-' },
  'order-source': {},
  'get-way': {},
  'proofing-spec': {
    entries: proofingSpecList.map(({ id, size, material, price }) => ({
      name: id,
      title: `${size}(${material}) ${price}元/张`,
    })),
    note: '特殊效果、特殊材质及尺寸，根据样板所需材料咨询后报价',
  },
}
