import { computed, reactive, shallowRef } from 'vue'
import { addByCode, cartPage } from '@/buying/material-list'
import { Refusal } from '@/core/server/request'
import { useCreation } from '@/core/server/create'
import { useUnsaved } from '@/core/entry/unsaved'
import { alert, confirm, toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { goodsOf, type Trade } from './trades'

/** Goods on their way into the material list, as they are stored. */
type ChosenGoods = ReturnType<typeof goodsOf> & { num: number }

declare module '@/platform/store' {
  interface Stored {
    $waterFastGoods: ChosenGoods[]
    $eleFastGoods: ChosenGoods[]
    $woodFastGoods: ChosenGoods[]
    $tileFastGoods: ChosenGoods[]
  }
}

export type QuickOrder = ReturnType<typeof useQuickOrder>

/** One trade's lists, with what the user chooses in them, and the goods he has chosen so far. */
export function useQuickOrder({ title, key, keepsGoods, countedList = -1, sections: lists }: Trade) {
  const view = useView()
  const additions = useCreation('materialList', {
    owner: () => key,
    question: '刚才的商品可能已经加入下料清单，确认再次加入吗？',
    yes: '再次加入',
    no: '查看清单',
    show: () => view.open(cartPage),
  })

  const sections = reactive(
    lists.map(section => ({
      ...section,
      brand: 0,
      rows: section.rows.map(row => {
        // A row without such a list has a single quantity.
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

  /** Another quick order can be open beneath: each has its own, and the last one changed is stored. */
  const goods = shallowRef<ChosenGoods[]>([])
  if (keepsGoods) goods.value = store.list(key)
  else store.remove(key)
  function take(list: ChosenGoods[]) {
    goods.value = list
    store.set(key, list)
  }
  useUnsaved(() => !keepsGoods && goods.value.length > 0)
  const unticked = reactive(new Set<string>())
  const isTicked = ({ goodcode }: ChosenGoods) => !unticked.has(goodcode)
  const ticked = computed(() => goods.value.filter(isTicked))

  /** Takes over how many of some goods are wished: who sets a quantity wants them. */
  function change(changed: ChosenGoods) {
    unticked.delete(changed.goodcode)
    const place = goods.value.findIndex(({ goodcode }) => goodcode === changed.goodcode)
    const list = [...goods.value]
    if (place < 0) list.push(changed)
    else list[place] = changed
    take(list.filter(({ num }) => num > 0))
  }

  /** The goods are those that the choices around the quantity name now. */
  function setQuantity(section: Section, row: Row, place: number, num: number) {
    row.quantities[place] = num
    const options = row.options.map((option, list) => (list === countedList ? place : option))
    change({ ...goodsOf(section, row, { brand: section.brand, product: row.product, options }), num })
  }

  function tick(lines: ChosenGoods[], isWanted: boolean) {
    for (const { goodcode } of lines)
      if (isWanted) unticked.delete(goodcode)
      else unticked.add(goodcode)
  }

  /** Only the ticked goods go; the others are ticked from now on. */
  function dropTicked() {
    take(goods.value.filter(line => !isTicked(line)))
    unticked.clear()
  }

  async function remove() {
    const count = ticked.value.length
    if (!count) return toast('您还未选择要删除的商品哦！')
    if ((await confirm(`确认删除这${count}件商品吗？`)) === 'yes') dropTicked()
  }

  async function add() {
    if (!ticked.value.length) return toast('还未选择商品哦')
    try {
      const chosen = ticked.value.map(({ goodcode, num }) => ({ sku: goodcode, qty: num }))
      await additions.create(() => addByCode(chosen))
    } catch (failure) {
      if (failure instanceof Refusal) return alert(failure.message || '加入下料清单失败，请重试！')
      throw failure
    }
    toast('加入下料清单成功')
    dropTicked()
    for (const { rows } of sections) for (const row of rows) row.quantities.fill(0)
  }

  return {
    title,
    sections,
    goods,
    ticked,
    isTicked,
    change,
    setQuantity,
    tick,
    remove,
    add,
  }
}
