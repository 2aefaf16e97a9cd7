import type { CompanyWorker, InvitedPlacer, OrderPlacer } from '../../src/company/people/people'
import { pictureOf } from '../drawings'
import { checkCode } from '../login/sign-in'
import { pageOf, records, refuse, timeText, type Area, type Call } from '../world'
import { hasAccount } from './decoration-companies'
import { addPlacer, callerOf, people } from './people'

// Who works for decoration companies, and who orders for the small ones.

/** Workers who don't sign in here, by their company. */
const others: Record<number, string[]> = {
  30001: [
    '何木工',
    '郭油工',
    '马瓦工',
    '罗水电',
    '梁师傅',
    '宋师傅',
    '唐师傅',
    '许师傅',
    '邓师傅',
    '冯师傅',
    '曹师傅',
  ],
  30002: ['彭师傅', '曾师傅'],
}

function workersOf(call: Call): CompanyWorker[] {
  const { storeId = 0 } = callerOf(call).user
  const signingIn = people(call.world).filter(({ user }) => user.type === 3 && user.storeId === storeId)
  return [
    ...signingIn.map(({ user: { userId, name, mobile } }): CompanyWorker => ({
      id: userId,
      name,
      mobile,
      picUrl: pictureOf('card', 'b0c4de', name ?? ''),
    })),
    ...(others[storeId] ?? []).map((name, index) => {
      const id = storeId * 100 + index
      return { id, name, mobile: `1360${id}` }
    }),
  ]
}

/** The newest first, each with the user who has invited him. */
const placers = records((world): (InvitedPlacer & { invitedBy: number })[] => [
  {
    orderPeopleName: '蒋采购',
    orderPeopleMobile: '13700300019',
    orderPeopleType: '采购',
    createTime: `${timeText(world, 400)}.0`,
    invitedBy: 102,
  },
])

export const main: Area = server => {
  const person = ['userId', 'identityType']

  server.route('/app/user/decorateEmployee/list', { fields: [...person, 'page', 'size'] }, call =>
    pageOf(workersOf(call), call.fields, 'pages'),
  )
  server.route('/app/user/search/employee', { fields: [...person, 'keywords'] }, call =>
    workersOf(call).filter(({ name, mobile }) => `${name} ${mobile}`.includes(call.fields.keywords!)),
  )

  const invitation = ['orderPeopleName', 'orderPeopleMobile', 'orderPeopleType', 'verificationCode']
  server.route('/app/employee/registryOfCashOrderPeople', { fields: [...person, ...invitation] }, call => {
    const { world, session, fields } = call
    const { orderPeopleName, orderPeopleMobile, orderPeopleType } = fields as unknown as OrderPlacer
    const { user } = callerOf(call)
    if (user.fitCompayType !== 'CASH') refuse('贵公司不能邀请下单人！')
    checkCode(world, orderPeopleMobile, fields.verificationCode)
    const isInvited = placers(world).some(one => one.orderPeopleMobile === orderPeopleMobile)
    if (isInvited || hasAccount(world, orderPeopleMobile)) refuse('该手机号已注册！')
    const placer = { orderPeopleName, orderPeopleMobile, orderPeopleType }
    addPlacer(world, placer, user)
    placers(world).unshift({
      ...placer,
      createTime: `${timeText(world)}.0`,
      invitedBy: session.userId,
    })
  })

  server.route('/app/employee/getRegistryOrderPeopleLog', { fields: person }, ({ world, session }) =>
    placers(world).filter(({ invitedBy }) => invitedBy === session.userId),
  )
}
