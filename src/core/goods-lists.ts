import { store } from '@/platform/store'
import { closeView, fire } from '@/platform/views'

// The goods tab has two layouts. Each can be open as the tab (an id with ".html") and as a page of its own.

const first = ['qdrGoodsList.html', 'qdrGoodsList']
const second = ['qdrGoodsListV2.html', 'qdrGoodsListV2']

/** Pages of goods from which a visitor can come to sign in. */
const pages = ['goodsOilList', 'goodsOtherList', 'leveling', 'hotGoods', 'searchGoods']

/** Lists of goods begin anew, with what the present user sees and pays. */
export const refreshGoodsLists = () => [...first, ...second, ...pages].forEach(id => fire(id, 'refresh'))

/** Leaves only the layout that the user chose. */
export const closeUnusedGoodsLists = () =>
  (store.get('goodsListVersion') === 'V2.0' ? first : second).forEach(id => closeView(id))
