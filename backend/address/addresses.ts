/*
 * Keeps an address book per user and serves requests to list, search, add, edit, delete and fetch
 * addresses. `addressesOf` hands out the live book, and the routes change it in place;
 * `checkedAddress` turns a form into an address for both adding and editing. A second area answers
 * a partner's interface, where the caller first gets a signature and then searches building
 * projects with it. The `contactCode` of a project found there is the key to its credit limit,
 * which the first area serves.
 */
import { areaList } from '@vant/area-data'
import { getContext } from 'hono/context-storage'
import type { SavedAddress } from '../../src/address/address'
import type { SentCredit } from '../../src/checkout/project-credit'
import { places } from '../company/places'
import { findById, pageOf, records, refuse, type Area, type Fields, type World } from '../world'

// The saved delivery addresses of users, and the building projects of a partner company.

const addressBooks = records(
  () =>
    new Map<number, SavedAddress[]>([
      // These users order art paint and sample boards, so their addresses also name the owner of the home.
      ...[118, 119, 120, 300020, 108].map((userId, index): [number, SavedAddress[]] => [
        userId,
        [
          {
            ...address(10 + index, '王女士', '13800004001', '锦江区', '城区', '东湖花园6栋2单元1801'),
            ownerName: '王女士',
            ownerPhone: '13800004001',
          },
        ],
      ]),
      [
        600,
        [
          {
            ...address(1, '李业主', '13800000006', '武侯区', '桂溪街道', '天府花园3栋2单元501'),
            isDefault: true,
          },
          address(2, '李建国', '13800000016', '锦江区', '城区', '东大街12号附3号'),
          // An old address: the compound is in `villageName`, not in `detailedAddress`.
          {
            ...address(3, '王师傅', '13800000026', '青羊区', '光华街道', '6栋1单元302'),
            villageName: '光华家园',
          },
        ],
      ],
      [
        100,
        [
          {
            ...address(4, '刘先生', '13800000036', '高新区', '中和街道', '益州名邸8栋1201'),
            ownerName: '刘先生',
            ownerPhone: '13800000036',
          },
          address(5, '张女士', '13800000046', '成华区', '城区', '二环路东三段14号'),
        ],
      ],
      [
        102,
        [
          {
            ...address(6, '周工长', '13900000102', '双流区', '东升街道', '迎春雅苑5栋3单元802'),
            ownerName: '何女士',
            ownerPhone: '13800000056',
            contractNo: 'HT2026018',
          },
        ],
      ],
      [103, [address(7, '吴师傅', '13900000103', '武侯区', '桂溪街道', '天府家园1栋1单元101')]],
      [
        104,
        [
          {
            ...address(9, '林女士', '13800004001', '武侯区', '桂溪街道', '天府花园7栋1单元301'),
            ownerName: '林女士',
            ownerPhone: '13800004001',
          },
        ],
      ],
      [116, [address(8, '王女士', '13800004001', '锦江区', '城区', '东大街30号6栋2单元')]],
    ]),
)

/**
 * Builds a sample address in 成都市 with the optional texts empty. Samples that need other values
 * spread the result first and override after it.
 */
function address(
  id: number,
  deliveryName: string,
  deliveryPhone: string,
  deliveryCounty: string,
  deliveryStreet: string,
  detailedAddress: string,
): SavedAddress {
  const area = { deliveryProvince: '四川省', deliveryCity: '成都市', deliveryCounty, deliveryStreet }
  const rest = { ownerName: '', ownerPhone: '', contractNo: '', villageName: '', estateInfo: '' }
  return { id, deliveryName, deliveryPhone, ...area, detailedAddress, ...rest, isDefault: false }
}

/** Returns the newest first. */
export function addressesOf(world: World, userId: number | string) {
  // The keys are numbers but forms send text, so `'600'` and `600` must lead to the same book. A
  // user without a book gets an empty one, which is stored so that later additions are kept.
  const book = addressBooks(world).get(Number(userId)) ?? []
  addressBooks(world).set(Number(userId), book)
  return book
}

const me = ['userId', 'identityType']
const form = [
  'deliveryName',
  'deliveryPhone',
  'contractNo',
  'ownerName',
  'ownerPhone',
  'deliveryProvince',
  'deliveryCity',
  'deliveryCounty',
  'detailedAddress',
  'deliveryStreet',
  'villageName',
  'isDefault',
  'estateInfo',
]

/** Returns the address from a form. If the user makes it the default, the other addresses stop being the default. */
function checkedAddress(book: SavedAddress[], id: number, fields: Fields) {
  // Checked before anything changes, so an incomplete form leaves the other defaults alone.
  if (!fields.deliveryName || !fields.deliveryCounty || !fields.detailedAddress) refuse('地址信息不完整')
  const isDefault = fields.isDefault === 'true'
  // When editing, the book also holds the address itself; it gets its flag back from the returned
  // object.
  if (isDefault) for (const other of book) other.isDefault = false
  // Copies only the names in `form`. The texts include `isDefault` as a string, so the real
  // boolean must come after the spread.
  const texts = Object.fromEntries(form.map(name => [name, fields[name]]))
  return { ...(texts as unknown as SavedAddress), id, isDefault }
}

export const main: Area = server => {
  server.route(
    '/app/user/setting/deliveryAddress/list',
    { fields: [...me, 'page', 'size'] },
    ({ world, fields }) => pageOf(addressesOf(world, fields.userId!), fields, 'total'),
  )

  // Looks for the text in five fields; the owner's name and phone are not searched. Empty keywords
  // match every address.
  server.route(
    '/app/user/setting/search/deliveryAddress',
    { fields: [...me, 'keywords', 'page?', 'size?'] },
    ({ world, fields: { userId = '', keywords = '' } }) =>
      addressesOf(world, userId).filter(one =>
        [one.deliveryName, one.deliveryPhone, one.villageName, one.detailedAddress, one.estateInfo].some(
          text => text?.includes(keywords),
        ),
      ),
  )

  server.route('/app/user/setting/deliveryAddress/add', { fields: [...me, ...form] }, ({ world, fields }) => {
    const book = addressesOf(world, fields.userId!)
    const id = world.nextId()
    // The front of the book is the newest. The form is checked before the address goes in, so a
    // refusal adds nothing.
    book.unshift(checkedAddress(book, id, fields))
    return { id }
  })

  server.route(
    '/app/user/setting/deliveryAddress/edit',
    { fields: [...me, 'id', ...form] },
    ({ world, fields }) => {
      const book = addressesOf(world, fields.userId!)
      // `findById` runs first, so an unknown id is refused before `checkedAddress` clears any
      // default. Assigning into the found object keeps its place in the book.
      Object.assign(findById(book, fields.id, '地址不存在'), checkedAddress(book, Number(fields.id), fields))
    },
  )

  server.route(
    '/app/user/setting/deliveryAddress/delete',
    { fields: [...me, 'deliveryAddressId'] },
    ({ world, fields }) => {
      const book = addressesOf(world, fields.userId!)
      const address = findById(book, fields.deliveryAddressId, '地址不存在')
      // `findById` has refused unknown ids by now, which matters here: with an index of -1,
      // `splice` would remove the last address.
      book.splice(book.indexOf(address), 1)
    },
  )

  server.route(
    '/app/user/get/deliveryAddress',
    { fields: [...me, 'deliveryId'] },
    ({ world, fields: { userId = '', deliveryId } }) =>
      findById(addressesOf(world, userId), deliveryId, '地址不存在'),
  )

  // Gives nothing for a project without a limit, such as `CV2026003`.
  server.route(
    '/app/order/verificationCvItemManageCreditLimit',
    { fields: [...me, 'itemNo'] },
    ({ world, fields }) => projectCredits(world).get(fields.itemNo!),
  )

  server.route('/app/areaManagement/getStreet', { fields: ['code'] }, ({ fields }) => {
    // Places are matched by the county's name, so the code is translated first. An unknown code
    // gives an empty list, and the set drops repeated towns.
    const county = areaList.county_list[fields.code!]
    return [...new Set(places.filter(place => place.county === county).map(({ town }) => town))]
  })
}

const project = (
  contactCode: string,
  projectName: string,
  area: string,
  projectAddr: string,
  customerName: string,
) => ({ projectName, projectAddr, province: '四川省', city: '成都市', area, customerName, contactCode })

const projects = [
  project('CV2026001', '天府花园精装一期', '武侯区', '成都市武侯区天府大道200号', '天府置业'),
  project('CV2026002', '东大街公寓翻新', '锦江区', '成都市锦江区东大街224号', '锦江地产'),
  project('CV2026003', '天府大厦样板间', '武侯区', '', '天府置业'),
  project('CV2026004', '东郊记忆会所', '成华区', '成都市成华区建设南支路4号', '东郊文旅'),
]

/** The credit limits of building projects, by the project's `contactCode`. Some projects have none. */
const projectCredits = records(
  () =>
    new Map<string, SentCredit>([
      ['CV2026001', { creditLimit: 200_000, creditLimitAvailable: 86_500 }],
      ['CV2026002', { creditLimit: 20_000, creditLimitAvailable: 35.5 }],
    ]),
)

export const partner: Area = server => {
  // This interface has its own envelope: refusals and results share the fields `Result`, `Data`
  // and `Message`.
  const refusal = (Message: string) => ({ Result: false, Data: null, Message })
  const options = { takes: 'query', open: true, refusal } as const
  const done = (Data: unknown) => ({ Result: true, Data, Message: '' })

  server.route(
    '/api/AccessKeySecret',
    { ...options, fields: ['code', 'name', 'from', 'timespan'] },
    ({ fields }) => done(`signed-${fields.code}`),
  )

  // The `Signature` header must fit the `code` of the same request: for code `A1` it is
  // `signed-A1`, as given out above. `getContext` needs Hono's context storage middleware.
  server.route(
    '/api/FeedingNew/GetProjectInfoByProjectName',
    { ...options, fields: ['projectname', 'code'] },
    ({ fields: { projectname = '', code } }) =>
      getContext().req.header('Signature') === `signed-${code}`
        ? done(projects.filter(({ projectName }) => projectName.includes(projectname)))
        : refuse('签名无效'),
  )
}
