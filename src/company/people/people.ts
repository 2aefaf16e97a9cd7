import { post, postForEnvelope, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'

// The workers of a decoration company, and the people who place its orders.

export interface CompanyWorker {
  id: number | string
  name?: string
  mobile?: string
  picUrl?: string
}

export const findWorkers = (page: number) =>
  post<ListPage<CompanyWorker> | undefined>('/app/user/decorateEmployee/list', { ...me(), page, size: 10 })

export const searchWorkers = (keywords: string) =>
  post<CompanyWorker[] | undefined>('/app/user/search/employee', { ...me(), keywords })

export const companyPositions = ['老板', '财务', '采购', '项目经理', '助理设计师'] as const
export type CompanyPosition = (typeof companyPositions)[number]

export interface OrderPlacer {
  orderPeopleName: string
  orderPeopleMobile: string
  orderPeopleType: CompanyPosition
}

/**
 * Registers a person who will place orders. The code was sent to this person's phone, for the purpose "YQXDR". The
 * answer contains a message for the user.
 */
export const inviteOrderPlacer = (placer: OrderPlacer, verificationCode: string) =>
  postForEnvelope('/app/employee/registryOfCashOrderPeople', { ...me(), ...placer, verificationCode })

export type InvitedPlacer = OrderPlacer & { createTime?: string }

export const findInvitedPlacers = () =>
  post<InvitedPlacer[] | undefined>('/app/employee/getRegistryOrderPeopleLog', me())
