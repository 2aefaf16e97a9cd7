/*
 * Builds the sales staff of the stores and answers two requests from it: the staff of one store,
 * and a keyword search within one store that is sent page by page. One function gives signed-in
 * people and fixed colleagues the same shape, and both routes narrow the joined list by store. The
 * list is put together again for each request.
 */
import type { StoreSeller as SentSeller } from '../../src/popups/people/sellers'
import { pageOf, records, type Area, type World } from '../world'
import { findStore } from './company'
import { people } from './people'

// The sales staff of the stores: people who can sign in here, and colleagues without an account.

export type Seller = Required<SentSeller>

const showroom = 13643

const colleagues = records(() => [
  seller(1201, '唐敏', 301),
  seller(1202, '罗浩', 301),
  seller(1203, '谢芳', 301, 'WORKING_GROUP'),
  seller(1301, '马晓东', 71),
  seller(1501, '贺小满', 20071),
  seller(1601, '潘越', 297),
  seller(1611, '曾可', 11289),
  seller(1621, '彭程', 20021),
  seller(1631, '蔡文', 20011),
  seller(1641, '田野', 20051),
  // The showroom's counter has a seller account that is named after the store.
  seller(14406, findStore(showroom)!.name, showroom),
  ...['丁一凡', '方志远', '石磊', '白雪', '江涛', '许诺', '严冬', '余晖', '苏晴', '范文', '金鑫', '雷鸣'].map(
    (name, index) => seller(1401 + index, name, showroom),
  ),
])

/**
 * Derives the mobile number from the id, padded to eight digits: 1201 becomes 13900001201. The
 * store id must be one that `findStore` knows, because the store's name is taken from there.
 */
function seller(empId: number, name: string, storeId: number, sellerType = 'SELLER'): Seller {
  return {
    empId,
    name,
    mobile: `139${String(empId).padStart(8, '0')}`,
    sellerType,
    storeId,
    storeName: findStore(storeId)!.name,
  }
}

/**
 * People without a `sellerType` yield an empty array, which `flatMap` drops. Those who have one
 * need a `storeId` too.
 */
export const sellers = (world: World) => [
  ...people(world).flatMap(({ user: { userId, name = '', storeId, sellerType } }) =>
    sellerType ? seller(userId, name, storeId!, sellerType) : [],
  ),
  ...colleagues(world),
]

/**
 * The id arrives as text while sellers carry a number, so it is converted before the strict
 * comparison.
 */
const storeSellers = (world: World, storeId = '') =>
  sellers(world).filter(one => one.storeId === Number(storeId))

export const main: Area = server => {
  const person = ['userId', 'identityType']
  server.route(
    '/app/employee/getSellerInByStoreId',
    { fields: [...person, 'storeId'] },
    ({ world, fields }) => storeSellers(world, fields.storeId),
  )

  server.route(
    '/app/employee/designer',
    { fields: [...person, 'keywords', 'appIdentityType', 'storeId', 'page', 'size'] },
    ({ world, fields }) => {
      const { keywords = '', storeId } = fields
      // Name and mobile form one string, so a keyword can be part of either. Filtering comes
      // before paging, so that pages are cut from the matches.
      const found = storeSellers(world, storeId).filter(({ name, mobile }) =>
        `${name} ${mobile}`.includes(keywords),
      )
      return pageOf(found, fields, 'pages')
    },
  )
}
