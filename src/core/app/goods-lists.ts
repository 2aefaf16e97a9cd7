import { store } from '@/platform/store'
import { closeView, fire } from '@/platform/views'

// The goods tab has two layouts. Each can be open as the tab (an id with ".html") and as a page of its own.

declare module '@/platform/store' {
  interface Stored {
    /** The layout of the goods tab. */
    goodsListVersion: 'V1.0' | 'V2.0'
  }
}

const first = ['qdrGoodsList.html', 'qdrGoodsList']
const second = ['qdrGoodsListV2.html', 'qdrGoodsListV2']

/** Leaves only the layout that the user chose. */
export const closeUnusedGoodsLists = () =>
  (store.get('goodsListVersion') === 'V2.0' ? first : second).forEach(id => closeView(id))

/** The goods tab, in either layout, asks for its goods again. */
export const refreshGoodsTab = () => [first, second].forEach(([tab]) => fire(tab, 'refresh'))
