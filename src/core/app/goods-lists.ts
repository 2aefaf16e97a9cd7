import { store } from '@/platform/store'
import { closeView, sendEvent } from '@/platform/views'

// The goods tab has two layouts. Each can be open as the tab, with an id that ends in ".html", and as a page of its
// own.

declare module '@/platform/store' {
  interface Stored {
    /** The layout of the goods tab that the user has chosen. */
    goodsListVersion: 'V1.0' | 'V2.0'
  }
}

const firstLayoutIds = ['qdrGoodsList.html', 'qdrGoodsList']
const secondLayoutIds = ['qdrGoodsListV2.html', 'qdrGoodsListV2']

export const closeUnchosenGoodsLayout = () =>
  (store.get('goodsListVersion') === 'V2.0' ? firstLayoutIds : secondLayoutIds).forEach(id => closeView(id))

export const refreshGoodsTab = () =>
  [firstLayoutIds, secondLayoutIds].forEach(([tab]) => sendEvent(tab, 'refresh'))
