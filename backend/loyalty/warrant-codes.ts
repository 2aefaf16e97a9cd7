/*
 * The first route makes a code, stores it in a map that both routes share and puts it into the
 * outbox. The second compares the code that a user enters with the stored one. Both build the key
 * from type and customer, so a code counts for that pair alone.
 */
import { addToOutbox } from '../outbox'
import { records, refuse, type Area } from '../world'

// Codes with which customers allow staff to use their coupons. Each is valid for a day, unless a new one replaces it
// earlier.

interface Code {
  text: string
  validUntil: number
}

const codes = records(() => new Map<string, Code>())
const keyOf = (customer: string | undefined, type: string | undefined) => `${type} ${customer}`

export const main: Area = server => {
  server.route(
    '/app/cusWarrantRecord/generate',
    { fields: ['userId', 'identityType', 'type', 'source?', 'cusIdentityType?'] },
    ({ world, fields: { userId, type } }) => {
      // `Math.random()` stays below 1, so the number runs from 10000000 to 99999999 and has eight
      // digits without padding.
      const text = String(Math.floor(10_000_000 + Math.random() * 90_000_000))
      const validUntil = world.now().getTime() + 24 * 3600_000
      codes(world).set(keyOf(userId, type), { text, validUntil })
      addToOutbox(world, `客户${userId}的核销码：${text}`)
      return text
    },
  )

  server.route(
    '/app/cusWarrantRecord/getCusWarrant',
    { fields: ['userId', 'identityType', 'type', 'warrantCode', 'cusId'] },
    ({ world, fields: { userId, type, warrantCode, cusId } }) => {
      // A code is stored under the `userId` that asked for it. When somebody else enters it,
      // `cusId` must carry that id.
      const code = codes(world).get(keyOf(cusId || userId, type))
      if (!code || code.text !== warrantCode) return refuse('核销码不正确，请核对后重试！')
      if (code.validUntil < world.now().getTime()) return refuse('核销码已失效，请重新获取！')
      return { warrantCode }
    },
  )
}
