import { records, type Area } from '../world'

/** What visits brought in, by the visit's id. */
export const visitCounts = records(
  () => new Map<string, { attribute4: string; attribute5: string; attribute6: string }>(),
)

export const main: Area = server =>
  server.route(
    '/app/user/update/member/visit',
    { fields: ['userId', 'identityType', 'id', 'attribute4', 'attribute5', 'attribute6'] },
    ({ world, fields: { id, attribute4 = '', attribute5 = '', attribute6 = '' } }) =>
      void visitCounts(world).set(id!, { attribute4, attribute5, attribute6 }),
  )
