import { sum } from '@/core/texts/format'
import { quantityLeft, shipmentsLeft, type Contract, type ContractGoods } from './contract'

// What a contract allows in one shipment. Presale goods travel alone. Levelling compound has a minimum of its own, other
// goods have that of the contract; when less than that is left, all of it must go.

export interface Shipped {
  goods: ContractGoods
  quantity: number
}

export type Verdict =
  /** Nothing is chosen that could be shipped. */
  | { kind: 'empty'; text: string }
  /** Against the rules. When all that is left must go, `rest` names these goods. */
  | { kind: 'refused'; text: string; rest?: ContractGoods[] }
  /** The last shipment leaves goods behind: the user decides. */
  | { kind: 'last'; text: string }
  /** Allowed, with something to know. */
  | { kind: 'notice'; text: string }

export const isPresale = (goods: ContractGoods) => Boolean(goods.isSellingForMining)
const isLevelling = (goods: ContractGoods) => Boolean(goods.useMinShipQty)

/** What can still be shipped of these goods: of those that went invalid nothing can. */
export const leftToShip = (goods: ContractGoods[]) => quantityLeft(goods.filter(({ isDelist }) => isDelist))

/** Whether goods can go with the next shipment, or why not. */
export type Availability = 'open' | 'invalid' | 'noShipments' | 'finished'

export function availability(contract: Contract, goods: ContractGoods): Availability {
  if (!goods.isDelist) return 'invalid'
  // Presale goods use up no shipment.
  if (!shipmentsLeft(contract) && !isPresale(goods)) return 'noShipments'
  return leftToShip([goods]) > 0 ? 'open' : 'finished'
}

/** The least of these goods in a shipment that has nothing else. */
const minimumOf = (contract: Contract, goods?: ContractGoods) =>
  sum([goods && isPresale(goods) && isLevelling(goods) ? goods.minShipQty : contract.minQty])

/** With what quantity the goods stand in a new cart. */
export const firstQuantity = (contract: Contract, goods: ContractGoods) =>
  Math.max(1, Math.min(minimumOf(contract, goods), quantityLeft([goods])))

const total = (shipped: Shipped[]) => sum(shipped.map(({ quantity }) => quantity))

/** What speaks against a shipment of these goods, or must be said first; nothing when it can go on. */
export function verdictOn(contract: Contract, shipped: Shipped[], hasExtras: boolean): Verdict | undefined {
  const presale = shipped.filter(({ goods }) => isPresale(goods))
  const names = `“${presale.map(({ goods }) => goods.skuName).join(',')}”为预售商品，`
  if (presale.length && presale.length < shipped.length)
    return { kind: 'refused', text: `${names}不能和其他商品混合出货，请您重新选择出货商品！` }
  if (!shipped.length)
    return { kind: 'empty', text: hasExtras ? '请您选择合同商品哦！' : '您还未选择要出货的商品哦！' }

  const all = contract.contractGoodsResponseList
  // What can't travel together doesn't count together either, or the rest of both could never go.
  const companions = all.filter(goods => isPresale(goods) === presale.length > 0)
  const levelling = shipped.filter(({ goods }) => isLevelling(goods))
  const problem =
    levelling.length > 0 &&
    levellingProblem(companions.filter(isLevelling), total(levelling), {
      minimum: sum([all.findLast(isLevelling)?.minShipQty]),
      reason: '根据集团找平工程单出货规定，',
    })
  if (problem) return problem
  if (!presale.length) return commonVerdict(contract, leftToShip(companions), total(shipped))
  // Presale goods are mostly levelling compound, and are spoken of as such.
  const minimum = minimumOf(contract, companions.at(-1))
  return (
    levellingProblem(companions, total(shipped), { minimum }) ?? {
      kind: 'notice',
      text: `${names}预计2～4天发货！`,
    }
  )
}

function levellingProblem(
  goods: ContractGoods[],
  quantity: number,
  { minimum, reason = '' }: { minimum: number; reason?: string },
): Verdict | undefined {
  const left = leftToShip(goods)
  if (quantity >= Math.min(left, minimum)) return undefined
  if (left >= minimum)
    return {
      kind: 'refused',
      text: `${reason}找平商品出货总数不能小于找平最低出货数${minimum}。请增加找平商品的出货数量！`,
    }
  return {
    kind: 'refused',
    text: `${reason}剩余的找平商品总数${left}小于找平最低出货数${minimum}时，您需要将剩余找平商品全部出货哦！`,
    rest: goods,
  }
}

function commonVerdict(contract: Contract, left: number, quantity: number): Verdict | undefined {
  const minimum = minimumOf(contract)
  if (quantity < Math.min(left, minimum)) {
    const text =
      left < minimum
        ? `非预售商品剩余数量${left}小于最低出货数量${minimum}，请把非预售的剩余商品全部出完吧！`
        : `出货合计总数不能小于最低出货数${minimum}，请重新调整出货数量吧！`
    return { kind: 'refused', text }
  }
  if (shipmentsLeft(contract) > 1 || quantity === left) return undefined
  return {
    kind: 'last',
    text: `这是您最后一次出货申请，本次出货后，您剩余出货数为${left - quantity}。若继续出货，合同剩余数量将被冻结（如需解冻请邮件到分总申请）。请确认是否继续出货？`,
  }
}
