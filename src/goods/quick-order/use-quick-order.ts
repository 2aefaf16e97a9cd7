import { computed, reactive, shallowRef } from 'vue'
import { addGoodsByCode, cartPageOptions } from '@/buying/material-list'
import { Refusal } from '@/core/server/request'
import { useCreationWithoutDuplicates } from '@/core/server/create'
import { useUnsavedWarning } from '@/core/entry/unsaved'
import { alert, askYesOrNo, toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { identifyGoodsByOptions, type Trade } from './trades'

/** Goods that the user has chosen, as they are stored on the phone. */
type ChosenGoods = ReturnType<typeof identifyGoodsByOptions> & { num: number }

declare module '@/platform/store' {
  interface Stored {
    $waterFastGoods: ChosenGoods[]
    $eleFastGoods: ChosenGoods[]
    $woodFastGoods: ChosenGoods[]
    $tileFastGoods: ChosenGoods[]
  }
}

export type QuickOrder = ReturnType<typeof useQuickOrder>

/** Holds the goods of a trade, the options that the user chooses, and the goods chosen so far. */
export function useQuickOrder({ title, key, keepsGoods, countedList = -1, sections: lists }: Trade) {
  const view = useView()
  const additions = useCreationWithoutDuplicates('materialList', {
    owner: () => key,
    question: '刚才的商品可能已经加入下料清单，确认再次加入吗？',
    yes: '再次加入',
    no: '查看清单',
    show: () => view.open(cartPageOptions),
  })

  const sections = reactive(
    lists.map(section => ({
      ...section,
      brand: 0,
      rows: section.rows.map(row => {
        // If the product has no list of counted options, it has a single quantity.
        const counted = row.lists[countedList] ?? ['']
        return {
          ...row,
          product: 0,
          options: row.lists.map(() => 0),
          counted,
          quantities: counted.map(() => 0),
        }
      }),
    })),
  )
  type Section = (typeof sections)[number]
  type Row = Section['rows'][number]

  /** The chosen goods. Two quick orders can be open at once: each has its own goods, and the last change is stored. */
  const goods = shallowRef<ChosenGoods[]>([])
  if (keepsGoods) goods.value = store.list(key)
  else store.remove(key)
  function storeGoods(list: ChosenGoods[]) {
    goods.value = list
    store.set(key, list)
  }
  useUnsavedWarning(() => !keepsGoods && goods.value.length > 0)
  const unticked = reactive(new Set<string>())
  const isTicked = ({ goodcode }: ChosenGoods) => !unticked.has(goodcode)
  const ticked = computed(() => goods.value.filter(isTicked))

  /** Changes the quantity of chosen goods, or adds them. They are ticked then, even if the user had unticked them. */
  function changeQuantity(changed: ChosenGoods) {
    unticked.delete(changed.goodcode)
    const place = goods.value.findIndex(({ goodcode }) => goodcode === changed.goodcode)
    const list = [...goods.value]
    if (place < 0) list.push(changed)
    else list[place] = changed
    storeGoods(list.filter(({ num }) => num > 0))
  }

  /** Sets the quantity of the goods that belong to the currently chosen options. */
  function setQuantity(section: Section, row: Row, place: number, num: number) {
    row.quantities[place] = num
    const options = row.options.map((option, list) => (list === countedList ? place : option))
    changeQuantity({
      ...identifyGoodsByOptions(section, row, { brand: section.brand, product: row.product, options }),
      num,
    })
  }

  function setTicked(lines: ChosenGoods[], isWanted: boolean) {
    for (const { goodcode } of lines)
      if (isWanted) unticked.delete(goodcode)
      else unticked.add(goodcode)
  }

  /** Removes the ticked goods. The remaining goods are ticked then. */
  function removeTicked() {
    storeGoods(goods.value.filter(line => !isTicked(line)))
    unticked.clear()
  }

  async function remove() {
    const count = ticked.value.length
    if (!count) return toast('您还未选择要删除的商品哦！')
    if ((await askYesOrNo(`确认删除这${count}件商品吗？`)) === 'yes') removeTicked()
  }

  async function add() {
    if (!ticked.value.length) return toast('还未选择商品哦')
    try {
      const chosen = ticked.value.map(({ goodcode, num }) => ({ sku: goodcode, qty: num }))
      await additions.create(() => addGoodsByCode(chosen))
    } catch (failure) {
      if (failure instanceof Refusal) return alert(failure.message || '加入下料清单失败，请重试！')
      throw failure
    }
    toast('加入下料清单成功')
    removeTicked()
    for (const { rows } of sections) for (const row of rows) row.quantities.fill(0)
  }

  return {
    title,
    sections,
    goods,
    ticked,
    isTicked,
    changeQuantity,
    setQuantity,
    setTicked,
    remove,
    add,
  }
}
