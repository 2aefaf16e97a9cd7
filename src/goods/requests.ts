import { rememberCartQuantities } from '@/buying/material-list'
import { post, type ListPage } from '@/core/server/request'
import { withPriceListStore, withIdsOfServedFirm } from '@/core/user/staff'
import { me } from '@/core/user'
import type { ListedGoods } from './goods'

/**
 * Adds to a request for goods: the user or the served decoration company, and the store whose prices the user has
 * chosen.
 */
export const withPriceContext = <Fields extends object>(fields: Fields) =>
  withPriceListStore(withIdsOfServedFirm({ ...me(), ...fields }))

/** Loads one page of a goods list, with the prices and quantities for the user or the served decoration company. */
export function loadGoodsPage(path: string, fields: object) {
  const asked = withPriceContext(fields)
  return rememberCartQuantities(withOwnQuantities(asked.userId, post<ListPage<ListedGoods>>(path, asked)))
}

interface PersonFields {
  userId: number | string
  identityType: number | string
}

/**
 * Goods in a list of favourites, visits or promotions. There, the server sends the id as `goodsId` and the name as
 * `skuName`.
 */
export type ReceivedGoods<Line> = Line & { goodsId?: number; skuName?: string }

export const toListedGoods = <Line extends ListedGoods>({
  goodsId,
  skuName,
  ...line
}: ReceivedGoods<Line>) => ({
  ...line,
  id: goodsId ?? line.id,
  goodsName: line.goodsName ?? skuName,
})

/** Loads a goods list that the server sends without pages. */
export async function loadAllGoods<Line extends ListedGoods>(path: string, asked: PersonFields) {
  const page = post<ReceivedGoods<Line>[] | undefined>(path, asked).then(list => ({
    list: (list ?? []).map(toListedGoods),
  }))
  return (await rememberCartQuantities(withOwnQuantities(asked.userId, page))).list ?? []
}

/** Splits a list into pages after it was loaded, because drawing hundreds of rows at once would take too long. */
export function splitIntoPages<Line>(ask: (keywords: string) => Promise<Line[] | undefined>, size = 20) {
  let latest: Promise<Line[] | undefined>
  return async (page: number, keywords = ''): Promise<ListPage<Line>> => {
    if (page === 1) latest = ask(keywords)
    const lines = (await latest) ?? []
    return { list: lines.slice((page - 1) * size, page * size), pages: Math.ceil(lines.length / size) }
  }
}

/**
 * Corrects the quantities of a goods list. The server counts the goods in the material list of the person in the
 * request, but the user may order into another list.
 */
async function withOwnQuantities<Line extends ListedGoods>(
  personId: number | string,
  asked: Promise<ListPage<Line>>,
) {
  const owner = withIdsOfServedFirm(me())
  const page = await asked
  if (String(personId) === String(owner.userId) || !page?.list?.length) return page
  const { materialListRes } =
    (await post<{ materialListRes?: { goodsId: number; qty: number }[] } | undefined>(
      '/app/materialList/list',
      owner,
    )) ?? {}
  // The same goods can be in several lines.
  const quantities = new Map<number, number>()
  for (const { goodsId, qty } of materialListRes ?? [])
    quantities.set(goodsId, (quantities.get(goodsId) ?? 0) + Number(qty))
  return { ...page, list: page.list.map(goods => ({ ...goods, materialQty: quantities.get(goods.id) ?? 0 })) }
}
