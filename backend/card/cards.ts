/*
 * Gives staff their business cards and saves their changes. A card is made from the user's data
 * when it is first asked for and then kept by user id, so a user can save only after having
 * fetched the card once. Both routes work on the same kept object.
 */
import type { BusinessCard } from '../../src/card/card'
import { callerOf, type Person } from '../company/people'
import { qrCodeUrl } from '../content/codes'
import { drawingUrl } from '../drawings'
import { records, refuse, type Area } from '../world'

// The business cards of staff.

const positions: Record<string, [position: string, english: string]> = {
  SELLER: ['客户经理', 'Account Manager'],
  SUPERVISOR: ['店长', 'Store Supervisor'],
  MANAGER: ['门店经理', 'Store Manager'],
}

/**
 * Takes the first character as the surname and the rest as the given name: 李小明 becomes `LI` and
 * `XIAOMING`.
 */
async function pinyinFields(name: string) {
  // The package has a large dictionary, so it is loaded only when a card needs it.
  const { pinyin } = await import('pinyin-pro')
  const write = (text: string) => pinyin(text, { toneType: 'none' }).replaceAll(' ', '').toUpperCase()
  return { xingShiPinyin: write(name.slice(0, 1)), mingZiPinyin: write(name.slice(1)) }
}

async function newCard({ user, account }: Person): Promise<BusinessCard> {
  const { userId, name = '', mobile, sellerType = '' } = user
  const [position, positionEnglish] = positions[sellerType] ?? []
  // The account `seller` gets a card without a picture and WeChat code, so there is also an
  // unfinished card to show.
  const isComplete = account !== 'seller'
  return {
    id: 7000 + userId,
    name,
    ...(await pinyinFields(name)),
    mobile,
    position,
    positionEnglish,
    picUrl: isComplete ? drawingUrl('card', '8fb3a6', name) : undefined,
    wechatQrUrl: isComplete ? qrCodeUrl(`https://u.wechat.com/${account}`) : undefined,
    wechatNumber: `quendry_${account}`,
    eamil: `${account}@quendry.example`,
    province: '四川省',
    city: '成都市',
    area: '武侯区',
    subdistrict: '簇桥街道',
    detailedAddress: '装饰城8栋1楼',
  }
}

const cardFields =
  'id name xingShiPinyin mingZiPinyin mobile position positionEnglish picUrl wechatQrUrl shareCardUrl attribute1 wechatNumber qqNumber eamil province city area subdistrict detailedAddress'.split(
    ' ',
  )

const cards = records(() => new Map<number, BusinessCard>())

export const main: Area = server => {
  const who = ['userId', 'identityType']

  server.route('/app/applets/getAppletsEmployeeCard', { fields: who }, async call => {
    const person = callerOf(call)
    if (!person.account) refuse('您还没有名片！')
    const kept = cards(call.world)
    const { userId } = person.user
    if (!kept.has(userId)) kept.set(userId, await newCard(person))
    // The names come first with `undefined`, so the answer has every key of `cardFields`, and the
    // kept values then overwrite them.
    return { ...Object.fromEntries(cardFields.map(name => [name, undefined])), ...kept.get(userId) }
  })

  const fields = [...who, ...cardFields.map(name => `${name}?`)]
  server.route('/app/applets/saveAppletsEmployeeCard', { fields }, async call => {
    const card = cards(call.world).get(callerOf(call).user.userId)
    // Refuses callers without a kept card as well as a wrong id, which is why `card!` is used
    // below.
    if (String(card?.id) !== call.fields.id) refuse('名片不存在！')
    const before = card!.name
    // Fields that weren't sent keep their values, and the id can't be changed.
    const sent = cardFields.filter(name => name !== 'id' && name in call.fields)
    Object.assign(card!, Object.fromEntries(sent.map(name => [name, call.fields[name]])))
    // Runs after the sent fields are applied, so a new name overrides any sent pinyin. With the
    // same name, pinyin that the user corrected stays.
    if (card!.name && card!.name !== before) Object.assign(card!, await pinyinFields(card!.name))
  })
}
