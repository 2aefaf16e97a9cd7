import { computed, ref } from 'vue'
import { sum, times } from '@/core/texts/format'
import type { ListedGoods } from '@/goods/goods'
import type { Contract, ContractGoods } from './contract'
import { availabilityForShipment, initialCartQuantity, type ShipmentAvailability } from './shipment-rules'

// The cart for one shipment. It holds goods of the contract, and others that are shipped with them.

interface Line<Goods> {
  goods: Goods
  quantity: number
  isTicked: boolean
}

export interface ContractCartLine extends Line<ContractGoods> {
  state: ShipmentAvailability
}

/** A line of the cart with goods that are not in the contract. */
export type ExtraCartLine = Line<ListedGoods>

export function useShipmentCart(contract: Contract) {
  const lines = ref(
    contract.contractGoodsResponseList.map((goods): ContractCartLine => {
      const state = availabilityForShipment(contract, goods)
      return { goods, state, quantity: initialCartQuantity(contract, goods), isTicked: state === 'open' }
    }),
  )
  const extras = ref<ExtraCartLine[]>([])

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

  function toggleAll() {
    const isTicked = !areAllTicked.value
    for (const line of open.value) line.isTicked = isTicked
  }

  /** Sets the quantity of these goods to all that is left. The user still has to tick the goods to ship them. */
  function fillWithRest(goods: ContractGoods[]) {
    for (const line of lines.value)
      if (line.state === 'open' && goods.some(({ gid }) => gid === line.goods.gid))
        line.quantity = Number(line.goods.remainQty) || 0
  }

  const findExtra = (goodsId: number) => extras.value.find(({ goods }) => goods.id === goodsId)

  /** Adds goods that are not in the contract, or changes their quantity. A quantity of 0 removes them. */
  function setExtraQuantity(goods: ListedGoods, quantity: number) {
    const line = findExtra(goods.id)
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
    toggleAll,
    fillWithRest,
    extraQuantity: (goodsId: number) => findExtra(goodsId)?.quantity ?? 0,
    setExtraQuantity,
  }
}
