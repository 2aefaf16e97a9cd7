import { computed, ref } from 'vue'
import { sum, times } from '@/core/texts/format'
import type { GoodsLine } from '@/goods/goods'
import type { Contract, ContractGoods } from './contract'
import { availability, firstQuantity, type Availability } from './shipment-rules'

// What the user puts together for one shipment: goods of the contract, and others besides.

interface Line<Goods> {
  goods: Goods
  quantity: number
  isTicked: boolean
}

export interface ContractLine extends Line<ContractGoods> {
  state: Availability
}

/** Goods that the contract doesn't name. */
export type ExtraLine = Line<GoodsLine>

export function useShipmentCart(contract: Contract) {
  const lines = ref(
    contract.contractGoodsResponseList.map((goods): ContractLine => {
      const state = availability(contract, goods)
      return { goods, state, quantity: firstQuantity(contract, goods), isTicked: state === 'open' }
    }),
  )
  const extras = ref<ExtraLine[]>([])

  const open = computed(() => [...lines.value.filter(({ state }) => state === 'open'), ...extras.value])
  const shipped = computed(() => lines.value.filter(({ isTicked }) => isTicked))
  const shippedExtras = computed(() => extras.value.filter(({ isTicked }) => isTicked))
  const count = computed(() => shipped.value.length + shippedExtras.value.length)
  const areAllTicked = computed(() => count.value > 0 && count.value === open.value.length)
  const total = computed(() =>
    sum(
      [...shipped.value, ...shippedExtras.value].map(({ goods, quantity }) =>
        times(goods.retailPrice, quantity),
      ),
    ),
  )

  function tickAll() {
    const isTicked = !areAllTicked.value
    for (const line of open.value) line.isTicked = isTicked
  }

  /** Puts in all that is left of these goods. Which of them go, the user still ticks himself. */
  function fillUp(goods: ContractGoods[]) {
    for (const line of lines.value)
      if (line.state === 'open' && goods.some(({ gid }) => gid === line.goods.gid))
        line.quantity = Number(line.goods.remainQty) || 0
  }

  const extraOf = (goodsId: number) => extras.value.find(({ goods }) => goods.id === goodsId)

  /** Takes goods in, changes how many there are, or takes them out again with none. */
  function setExtra(goods: GoodsLine, quantity: number) {
    const line = extraOf(goods.id)
    if (!quantity) extras.value = extras.value.filter(other => other !== line)
    else if (line) line.quantity = quantity
    else extras.value.push({ goods, quantity, isTicked: true })
  }

  return {
    lines,
    extras,
    shipped,
    shippedExtras,
    count,
    total,
    areAllTicked,
    tickAll,
    fillUp,
    extraQuantity: (goodsId: number) => extraOf(goodsId)?.quantity ?? 0,
    setExtra,
  }
}
