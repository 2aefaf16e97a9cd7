import { sum } from '@/core/texts/format'
import { remainingQuantity, shipmentsLeft, type Contract, type ContractGoods } from './contract'

// What a contract allows in one shipment. Presale goods can't be shipped together with others. Levelling compound has a
// minimum quantity of its own, and other goods have that of the contract. If less than the minimum is left, all of it
// must be shipped at once.

export interface ChosenGoods {
  goods: ContractGoods
  quantity: number
}

export type ShipmentVerdict =
  /** The user has chosen no goods of the contract. */
  | { kind: 'empty'; text: string }
  /** The shipment breaks a rule. If everything that is left must be shipped, `rest` holds these goods. */
  | { kind: 'refused'; text: string; rest?: ContractGoods[] }
  /** This is the last shipment, and some goods would be left. The user decides whether to continue. */
  | { kind: 'last'; text: string }
  /** The shipment is allowed, but the user should read the text. */
  | { kind: 'notice'; text: string }

export const isPresale = (goods: ContractGoods) => Boolean(goods.isSellingForMining)
const isLevelling = (goods: ContractGoods) => Boolean(goods.useMinShipQty)

export const remainingQuantityOfValidGoods = (goods: ContractGoods[]) =>
  remainingQuantity(goods.filter(({ isDelist }) => isDelist))

/** Whether the next shipment can include the goods (`open`), or why not. */
export type ShipmentAvailability = 'open' | 'invalid' | 'noShipments' | 'finished'

export function availabilityForShipment(contract: Contract, goods: ContractGoods): ShipmentAvailability {
  if (!goods.isDelist) return 'invalid'
  // Presale goods can be shipped even if no shipments are left: their shipments aren't counted.
  if (!shipmentsLeft(contract) && !isPresale(goods)) return 'noShipments'
  return remainingQuantityOfValidGoods([goods]) > 0 ? 'open' : 'finished'
}

/** Returns the smallest quantity for a shipment that contains only these goods. */
const minimumQuantity = (contract: Contract, goods?: ContractGoods) =>
  sum([goods && isPresale(goods) && isLevelling(goods) ? goods.minShipQty : contract.minQty])

export const initialCartQuantity = (contract: Contract, goods: ContractGoods) =>
  Math.max(1, Math.min(minimumQuantity(contract, goods), remainingQuantity([goods])))

const total = (shipped: ChosenGoods[]) => sum(shipped.map(({ quantity }) => quantity))

/** Returns nothing if the contract allows the shipment and the user needs no notice. */
export function checkContractShipment(
  contract: Contract,
  shipped: ChosenGoods[],
  hasExtras: boolean,
): ShipmentVerdict | undefined {
  const presale = shipped.filter(({ goods }) => isPresale(goods))
  const names = `“${presale.map(({ goods }) => goods.skuName).join(',')}”为预售商品，`
  if (presale.length && presale.length < shipped.length)
    return { kind: 'refused', text: `${names}不能和其他商品混合出货，请您重新选择出货商品！` }
  if (!shipped.length)
    return { kind: 'empty', text: hasExtras ? '请您选择合同商品哦！' : '您还未选择要出货的商品哦！' }

  const all = contract.contractGoodsResponseList
  // Presale and other goods are counted separately. They can't be shipped together, so a common minimum could block the
  // last goods of both.
  const companions = all.filter(goods => isPresale(goods) === presale.length > 0)
  const levelling = shipped.filter(({ goods }) => isLevelling(goods))
  const problem =
    levelling.length > 0 &&
    levellingProblem(companions.filter(isLevelling), total(levelling), {
      minimum: sum([all.findLast(isLevelling)?.minShipQty]),
      reason: '根据集团找平工程单出货规定，',
    })
  if (problem) return problem
  if (!presale.length)
    return commonVerdict(contract, remainingQuantityOfValidGoods(companions), total(shipped))
  // All presale goods follow the rule for levelling compound (找平), as most of them are levelling compound. The messages
  // call all of them 找平.
  const minimum = minimumQuantity(contract, companions.at(-1))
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
): ShipmentVerdict | undefined {
  const left = remainingQuantityOfValidGoods(goods)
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

function commonVerdict(contract: Contract, left: number, quantity: number): ShipmentVerdict | undefined {
  const minimum = minimumQuantity(contract)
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
