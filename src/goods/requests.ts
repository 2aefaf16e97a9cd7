import { withQuantities } from '@/buying/material-list'
import { post, type Page } from '@/core/server/request'
import { atChosenStore, forServedCustomer } from '@/core/user/staff'
import { me } from '@/core/user'
import type { GoodsLine } from './goods'

/** The fields of a question about goods: for whom the user works, and whose prices he looks at. */
export const inContext = <Fields extends object>(fields: Fields) =>
  atChosenStore(forServedCustomer({ ...me(), ...fields }))

/** One page of a goods list, with the prices and quantities of whom the user works for. */
export function goodsPage(path: string, fields: object) {
  const asked = inContext(fields)
  return withQuantities(countedInOwnList(asked.userId, post<Page<GoodsLine>>(path, asked)))
}

interface Person {
  userId: number | string
  identityType: number | string
}

/** Favourites, visits and promotions name their goods differently. */
export type Listed<Line> = Line & { goodsId?: number; skuName?: string }

export const toLine = <Line extends GoodsLine>({ goodsId, skuName, ...line }: Listed<Line>) => ({
  ...line,
  id: goodsId ?? line.id,
  goodsName: line.goodsName ?? skuName,
})

/** A goods list that the server sends whole. */
export async function allGoods<Line extends GoodsLine>(path: string, asked: Person) {
  const page = post<Listed<Line>[] | undefined>(path, asked).then(list => ({
    list: (list ?? []).map(toLine),
  }))
  return (await withQuantities(countedInOwnList(asked.userId, page))).list ?? []
}

/** Makes pages of a whole list: nobody should wait until hundreds of rows are drawn. */
export function inPortions<Line>(ask: (keywords: string) => Promise<Line[] | undefined>, size = 20) {
  let latest: Promise<Line[] | undefined>
  return async (page: number, keywords = ''): Promise<Page<Line>> => {
    if (page === 1) latest = ask(keywords)
    const lines = (await latest) ?? []
    return { list: lines.slice((page - 1) * size, page * size), pages: Math.ceil(lines.length / size) }
  }
}

/**
 * The server counts goods in the material list of the person asked about. When the user orders into another one, the
 * quantities come from there.
 */
async function countedInOwnList<Line extends GoodsLine>(
  personId: number | string,
  asked: Promise<Page<Line>>,
) {
  const owner = forServedCustomer(me())
  const page = await asked
  if (String(personId) === String(owner.userId) || !page?.list?.length) return page
  const { materialListRes } =
    (await post<{ materialListRes?: { goodsId: number; qty: number }[] } | undefined>(
      '/app/materialList/list',
      owner,
    )) ?? {}
  // Goods may stand in several lines.
  const quantities = new Map<number, number>()
  for (const { goodsId, qty } of materialListRes ?? [])
    quantities.set(goodsId, (quantities.get(goodsId) ?? 0) + Number(qty))
  return { ...page, list: page.list.map(goods => ({ ...goods, materialQty: quantities.get(goods.id) ?? 0 })) }
}
