/*
 * Keeps the service notes in one list per world and lets the app list, open, add and change them.
 * Reading and changing go through `storeServiceRecords`, so a user reaches only notes whose
 * creator works in the same store. Saving and updating both run `checkForm` before they touch the
 * list. Answers stay in `said` as the form sent them, and `sentRecord` flattens them for the app.
 */
import { toDateParts } from '../../src/core/texts/dates'
import { callerOf, people } from '../company/people'
import { findById, pageOf, records, refuse, type Area, type Call, type Fields, type World } from '../world'

// Notes of the sellers in Zhengzhou about the members whom they serve, and about the craftsmen who work with them.

const answers = Array.from({ length: 35 }, (_, index) => `attribute${index + 1}`)

interface ServiceRecord {
  id: number
  createTime: ReturnType<typeof toDateParts>
  modifyTime: ReturnType<typeof toDateParts>
  /** What the seller's form has sent: the customer, the seller and the answers. */
  said: Fields
}

const craftsmen = ['冯师傅', '邱师傅', '汤师傅', '贾师傅', '丁师傅', '尹师傅']

/**
 * The list runs from new to old, and `unshift` in the save route keeps it so. Index 0 is 1 day
 * old, index 1 is 10 days old and index 11 is 11 * 9 + 1 = 100 days old.
 */
export const serviceRecords = records((world): ServiceRecord[] =>
  Array.from({ length: 12 }, (_, index) => {
    const [cusId, name, kind] = [
      ['4041', '韦雪', '设计师'],
      ['4042', '雷岩', '工长'],
      ['30011', '青禾装饰', '小装'],
    ][index % 3]!
    const time = toDateParts(new Date(world.now().getTime() - (index * 9 + 1) * 24 * 3600_000))
    const said: Fields = {
      creatorId: '125',
      creatorName: '郑航',
      cusId: cusId!,
      name: name!,
      attribute1: `${20 + index}`,
      attribute4: kind!,
      attribute5: craftsmen[index % craftsmen.length]!,
      attribute6: `1370371${String(1000 + index)}`,
      attribute8: `${8 + index}`,
      attribute10: '26',
      // Many questions have no answer yet.
      ...(index % 2
        ? { attribute9: '是', attribute11: '否', attribute35: '下周一起去工地' }
        : { attribute3: '28' }),
    }
    return { id: 7001 + index, createTime: time, modifyTime: time, said }
  }),
)

/**
 * The order decides which value wins. All 35 answers start as undefined, so each key exists, and
 * `said` fills in those given. The record's own fields come last: after an update `said` also
 * holds the form's `id` as text, which must not replace the numeric one.
 */
const sentRecord = ({ said, ...one }: ServiceRecord) => ({
  ...Object.fromEntries(answers.map(name => [name, undefined])),
  ...said,
  ...one,
})

/** Returns the notes of all sellers in the user's store, the newest first. */
function storeServiceRecords(call: Call) {
  const { storeId } = callerOf(call).user
  const staff = people(call.world).filter(({ user }) => user.storeId === storeId)
  // The form sends `creatorId` as text, hence `Number`. The result is a new array with the same
  // record objects, which the update route relies on to change the stored note.
  return serviceRecords(call.world).filter(({ said }) =>
    staff.some(({ user }) => user.userId === Number(said.creatorId)),
  )
}

function checkForm({ fields: said }: Call) {
  // A customer who was marked as a small decoration company (小装) may have no id.
  const isKnown = said.cusId || said.attribute4 === '小装'
  if (!isKnown || !said.attribute5 || !said.attribute6) refuse('请填写会员和技师信息！')
  return said
}

const nowOf = (world: World) => toDateParts(world.now())

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const form = ['creatorId', 'creatorName', 'name', 'cusId', ...answers]

  server.route('/app/cusServeRecord/list/page', { fields: [...who, 'page', 'size', 'keywords?'] }, call => {
    const { keywords = '' } = call.fields
    // The three texts are searched as one, with spaces between them. Without keywords the empty
    // text matches each note.
    const found = storeServiceRecords(call).filter(({ said: { name, attribute5, attribute6 } }) =>
      [name, attribute5, attribute6].join(' ').includes(keywords),
    )
    return pageOf(found.map(sentRecord), call.fields, 'total')
  })

  server.route('/app/cusServeRecord/detail', { fields: [...who, 'id'] }, call =>
    sentRecord(findById(storeServiceRecords(call), call.fields.id, '服务记录不存在！')),
  )

  server.route('/app/cusServeRecord/save', { fields: form }, call => {
    const { world } = call
    const time = nowOf(world)
    // `checkForm` runs while the new record is being built, so a refusal leaves the list as it
    // was.
    serviceRecords(world).unshift({
      id: world.nextId(),
      createTime: time,
      modifyTime: time,
      said: checkForm(call),
    })
  })

  server.route('/app/cusServeRecord/update', { fields: [...form, 'id'] }, call => {
    const record = findById(storeServiceRecords(call), call.fields.id, '服务记录不存在！')
    // The new answers replace `said` as a whole, so an answer that the form no longer sends is
    // gone. `id` and `createTime` stay. A refusal by `checkForm` comes before the assignment and
    // changes nothing.
    Object.assign(record, { said: checkForm(call), modifyTime: nowOf(call.world) })
  })
}
