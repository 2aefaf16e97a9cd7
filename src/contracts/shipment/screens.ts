/*
 * Registers three pages and a popup of the shipment under their paths, each with the type of the
 * extras it takes. The same object feeds the app's `Views` interface, so an entry added here is
 * also typed there.
 */
import type { Address } from '@/address/address'
import { page, popup } from '@/platform/screens'
import type { ContractSite, ShipmentExtras } from '../contract'
import type { ShippedGoods } from './draft'

const screens = {
  'page/contractmanager/contractSureOrder': page<ShipmentExtras>(() => import('./contractSureOrder.vue')),
  'page/contractmanager/contractSureOrder-release': page<ShipmentExtras>(
    () => import('./contractSureOrder.vue'),
    { isOldForm: true },
  ),
  'page/contractmanager/contractGoodsList': page<{ goodsList?: ShippedGoods[]; commonList?: ShippedGoods[] }>(
    () => import('./contractGoodsList.vue'),
  ),
  'page/contractmanager/contractSelectedAddress': popup<
    { titleName: string; list: ContractSite[]; tempDic?: Address },
    ContractSite
  >(() => import('./contractSelectedAddress.vue')),
}
export default screens

/**
 * An interface can't extend `typeof screens` directly, so the type gets a name first.
 */
type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
