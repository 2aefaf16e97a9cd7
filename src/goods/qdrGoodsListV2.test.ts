/*
 * Checks which filters and which order the goods list sends while the user taps through
 * categories, types, brands and sort buttons. The last request counts, since each choice asks
 * again.
 */
import { expect, test, vi } from 'vitest'
import { isShown } from '@/core/app/hidden'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'

test('the tree of categories unfolds, and each choice drops those that depend on it', async () => {
  const { open, sent, user } = await startTestApp()
  await signInAs('member')
  const list = await open({ view: 'qdrGoodsListV2' })
  const tap = async (name: string | RegExp) => user.click(await list.findByText(name))
  const choices = ({ categoryId, typeId, brandId }: Record<string, string> = {}) => [
    categoryId,
    typeId,
    brandId,
  ]
  const asked = (...expected: string[]) =>
    vi.waitFor(() => expect(choices(sent('/app/goods/filter').at(-1))).toEqual(expected))

  await tap('内墙漆')
  await tap('儿童漆')
  await asked('21', '302', '')
  await tap('品牌')
  await tap('Harlund')
  await asked('21', '302', '11')
  expect(sent('/app/goods/brand/list').at(-1)).toMatchObject({ categorySecond: '内墙漆', goodType: '儿童漆' })

  // A second tap on the open category only folds it: type 302 and brand 11 still apply.
  await tap('内墙漆')
  await vi.waitFor(() => expect(list.queryByText('儿童漆')).toBeNull())
  await asked('21', '302', '11')
  // Another category clears both the type and the brand, as they were chosen within the old one.
  await tap('外墙漆')
  await asked('23', '', '')
  expect(sent('/app/goods/type/list').at(-1)).toMatchObject({ categorySecond: '外墙漆', goodsBrand: '' })
  await tap('真石漆')
  await tap('全部商品')
  await asked('', '', '')
})

test('goods stand by their price, or by their sales, the most first and then the least', async () => {
  isShown.salesOrder = true
  const { open, sent, user } = await startTestApp()
  await signInAs('member')
  const list = await open({ view: 'qdrGoodsListV2' })
  // Each name is the label that the button has at that moment, so the order matters. Opening and
  // four taps make five requests, and the last tap returns to the first order, '2'.
  for (const name of ['价格降序', '销量', '销量降序', '价格'])
    await user.click(await list.findByRole('button', { name }))
  await list.findByRole('button', { name: '价格降序' })
  expect(sent('/app/goods/filter').map(({ sortType }) => sortType)).toEqual(['2', '3', '4', '5', '2'])
})
