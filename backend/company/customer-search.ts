import { book, isFirm, sellerOf } from '../customers/book'
import type { Area, World } from '../world'

/** Who looks after the customers of art-paint orders at home. */
export const customerManager = { empId: 100, empName: '林晓', empPhone: '13900000100', storeId: 301 }

/** Everybody for whom staff can order, beside the decoration companies. */
export const allCustomers = (world: World) => book(world).filter(one => !isFirm(one))

export const main: Area = server =>
  server.route(
    '/app/user/search/customer',
    { fields: ['userId', 'identityType', 'keywords', 'orderType?'] },
    ({ world, fields: { keywords = '' } }) =>
      allCustomers(world)
        .filter(({ name, mobile }) => `${name} ${mobile}`.includes(keywords))
        .map(customer => {
          const { cusId, name, mobile, customerType, memberType } = customer
          const seller = sellerOf(world, customer)
          return {
            cusId,
            cusName: name,
            cusPhone: mobile,
            /** The price rank of special-supply members stands in its place. */
            customerType: memberType === 'ZG' ? 'A' : customerType,
            empId: seller?.empId,
            empName: seller?.name,
            empPhone: seller?.mobile,
            storeId: seller?.storeId,
            storeName: seller?.storeName,
          }
        }),
  )
