/*
 * Answers requests about the people of the caller's decoration company. Lists and searches of
 * workers share one source, which is built anew for each request from the accounts and a fixed
 * table of names. An invitation changes two records of the world: the accounts, so that the person
 * can sign in, and the log of invitations, from which users read back their own entries.
 */
import type { CompanyWorker, InvitedPlacer, OrderPlacer } from '../../src/company/people/people'
import { drawingUrl } from '../drawings'
import { mustBeLastCode } from '../login/sign-in'
import { pageOf, records, refuse, serverTimeText, type Area, type Call } from '../world'
import { hasAccount } from './decoration-companies'
import { addOrderPlacer, callerOf, people } from './people'

// The workers of decoration companies, and the people who were invited to order for small ones.

/** By the id of their company. */
const workersWithoutAccount: Record<number, string[]> = {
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

/**
 * Puts the workers with an account first, then those from the table. Both are matched by the
 * caller's store id, so a company without entries in the table gets only its accounts.
 */
function companyWorkers(call: Call): CompanyWorker[] {
  const { storeId = 0 } = callerOf(call).user
  const signingIn = people(call.world).filter(({ user }) => user.type === 3 && user.storeId === storeId)
  return [
    ...signingIn.map(({ user: { userId, name, mobile } }): CompanyWorker => ({
      id: userId,
      name,
      mobile,
      picUrl: drawingUrl('card', 'b0c4de', name ?? ''),
    })),
    ...(workersWithoutAccount[storeId] ?? []).map((name, index) => {
      // The position in the table makes the id: the first name of company 30001 gets 3000100 and
      // the phone number 13603000100. New names belong at the end, or the later ones change their
      // ids. A hundred names fit before the ids run into those of the next company.
      const id = storeId * 100 + index
      return { id, name, mobile: `1360${id}` }
    }),
  ]
}

/** The people who were invited to order, the newest first, each with the user who has invited them. */
const invitedPlacers = records((world): (InvitedPlacer & { invitedBy: number })[] => [
  {
    orderPeopleName: '蒋采购',
    orderPeopleMobile: '13700300019',
    orderPeopleType: '采购',
    createTime: `${serverTimeText(world, 400)}.0`,
    invitedBy: 102,
  },
])

export const main: Area = server => {
  const person = ['userId', 'identityType']

  server.route('/app/user/decorateEmployee/list', { fields: [...person, 'page', 'size'] }, call =>
    pageOf(companyWorkers(call), call.fields, 'pages'),
  )
  // Name and phone number are searched as one text, so a part of either is enough, and empty
  // keywords find everybody.
  server.route('/app/user/search/employee', { fields: [...person, 'keywords'] }, call =>
    companyWorkers(call).filter(({ name, mobile }) => `${name} ${mobile}`.includes(call.fields.keywords!)),
  )

  const invitation = ['orderPeopleName', 'orderPeopleMobile', 'orderPeopleType', 'verificationCode']
  server.route('/app/employee/registryOfCashOrderPeople', { fields: [...person, ...invitation] }, call => {
    const { world, session, fields } = call
    const { orderPeopleName, orderPeopleMobile, orderPeopleType } = fields as unknown as OrderPlacer
    const { user } = callerOf(call)
    if (user.fitCompayType !== 'CASH') refuse('贵公司不能邀请下单人！')
    // All checks come before the first change, so a refused invitation leaves no trace.
    mustBeLastCode(world, orderPeopleMobile, fields.verificationCode)
    const isInvited = invitedPlacers(world).some(one => one.orderPeopleMobile === orderPeopleMobile)
    // The log is searched too, because the invitation it starts with has no account in `people`.
    if (isInvited || hasAccount(world, orderPeopleMobile)) refuse('该手机号已注册！')
    const placer = { orderPeopleName, orderPeopleMobile, orderPeopleType }
    // The new account copies the inviting user's record, and so gets the same store and way of
    // paying.
    addOrderPlacer(world, placer, user)
    invitedPlacers(world).unshift({
      ...placer,
      createTime: `${serverTimeText(world)}.0`,
      invitedBy: session.userId,
    })
  })

  server.route('/app/employee/getRegistryOrderPeopleLog', { fields: person }, ({ world, session }) =>
    invitedPlacers(world).filter(({ invitedBy }) => invitedBy === session.userId),
  )
}
