import type { World } from '../backend/world'
import { addressForContractWithoutSites, prepareContract, type SentContract } from '@/contracts/contract'
import { isPresale } from '@/contracts/shipment-rules'
import { post } from '@/core/server/request'
import { me, type User } from '@/core/user'
import { startTestApp } from './app'
import { signInAs } from './sign-in'

interface ShipmentOptions {
  as?: string
  /** Changes fields in the record of the user who signs in. */
  user?: Partial<User>
  /** The number of the contract. */
  contract?: string
  /** The quantities of the contract's goods, by id. `others` are goods outside the contract. */
  goods: Record<number, number>
  others?: Record<number, number>
  /** `contractSureOrder-release` is an older form of the confirmation. */
  view?: 'contractSureOrder' | 'contractSureOrder-release'
  /** Runs before the screen opens. */
  prepare?: (world: World) => void
}

const linesOf = (goods: Record<number, number>) =>
  Object.entries(goods).map(([id, quantity]) => ({ id, qty: String(quantity) }))

/** Opens the confirmation of a shipment, as the cart of the contract does. */
export async function openShipment({
  as = 'seller',
  user,
  contract: contractId = 'GC2026004',
  goods,
  others = {},
  view = 'contractSureOrder',
  prepare,
}: ShipmentOptions) {
  const app = await startTestApp()
  await signInAs(as, user)
  const fields = { ...me(), contractId }
  const contractDetail = prepareContract(await post<SentContract>('/app/engineering/contract/detail', fields))
  prepare?.(app.world)
  const presale = contractDetail.contractGoodsResponseList.filter(
    one => goods[Number(one.gid)] && isPresale(one),
  )
  const shipment = await app.open({
    view: `page/contractmanager/${view}`,
    extrasobj: {
      contractId,
      contractDetail,
      goodsList: linesOf(goods),
      notContractGoodsList: linesOf(others),
      isSellingForMiningList: presale.map(({ skuName }) => skuName),
      addressDic: addressForContractWithoutSites(contractDetail),
      cusDic: { cusId: contractDetail.cusId },
    },
  })
  return { ...app, shipment }
}
