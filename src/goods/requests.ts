import { withQuantities } from '@/cart/material-list'
import { post, type Page } from '@/core/request'
import { updateAPIParams, updateParams } from '@/core/staff'
import { me } from '@/core/user'
import type { GoodsLine } from './goods'

/** One page of a goods list, with the prices and quantities of whom the user works for. */
export const goodsPage = (path: string, fields: object) =>
  withQuantities(post<Page<GoodsLine>>(path, updateAPIParams(updateParams({ ...me(), ...fields }))))
