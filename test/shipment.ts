import type { World } from '../backend/world'
import { contractAddress, prepareContract, type SentContract } from '@/contracts/contract'
import { isPresale } from '@/contracts/shipment-rules'
import { post } from '@/core/server/request'
import { me, type User } from '@/core/user'
import { startTestApp } from './app'
import { signInAs } from './sign-in'

interface Shipment {
  as?: string
  /** Changes the record of whoever signs in. */
  user?: Partial<User>
  /** By its number. */
  contract?: string
  /** How much of which goods: of the contract, and besides. */
  goods: Record<number, number>
  others?: Record<number, number>
  /** The confirmation has an older form. */
  view?: 'contractSureOrder' | 'contractSureOrder-release'
  /** Before the screen opens. */
  prepare?: (world: World) => void
}

const linesOf = (goods: Record<number, number>) =>
  Object.entries(goods).map(([id, quantity]) => ({ id, qty: String(quantity) }))

/** Opens the confirmation of a shipment as the cart of its contract does. */
export async function openShipment({
  as = 'seller',
  user,
  contract: contractId = 'GC2026004',
  goods,
  others = {},
  view = 'contractSureOrder',
  prepare,
}: Shipment) {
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
      addressDic: contractAddress(contractDetail),
      cusDic: { cusId: contractDetail.cusId },
    },
  })
  return { ...app, shipment }
}
