/*
 * Checks the quick order from its lists of options to the batch that is sent. The first test
 * compares the codes built from the trades with the back-end's catalogue, in both directions. The
 * others use the screen as a seller: they enter quantities, add or delete the chosen goods, and
 * look at what stays in the store, in the fields and in a second quick order.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { catalogue, findSku } from '../../../backend/company/catalogue'
import { screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { identifyGoodsByOptions, trades } from './trades'

/** Returns all ways to take one item from each list, as positions in the lists. */
const combinations = (lengths: number[]): number[][] =>
  lengths.reduce<number[][]>(
    (ways, length) => ways.flatMap(way => Array.from({ length }, (_, place) => [...way, place])),
    [[]],
  )

test.each(Object.entries(trades))(
  'every code of %s names the goods that were chosen',
  async (_, { sections }) => {
    const { world } = await startTestApp()
    // Goes through all choices of all rows. A section without brands counts as one brand, so that
    // its rows still give codes: 普通石膏板 has 1 × 1 × 2 = 2 of them.
    const codes = sections.flatMap(section =>
      section.rows.flatMap(row =>
        combinations([
          section.brands?.length ?? 1,
          row.products.length,
          ...row.lists.map(list => list.length),
        ]).map(([brand = 0, product = 0, ...options]) => {
          const { goodcode, skuName, specif } = identifyGoodsByOptions(section, row, {
            brand,
            product,
            options,
          })
          const goods = findSku(world, goodcode)
          expect(goods.name).toContain(skuName)
          // The text can begin with the brand, as in "Westvale 20", which the catalogue's
          // specification may lack. So only the end is compared.
          expect(specif.endsWith(goods.specification)).toBe(true)
          return goodcode
        }),
      ),
    )
    const known = catalogue(world).filter(({ sku }) => sections.some(({ code }) => sku.startsWith(code)))
    // The set is needed because the wires stand in three equal rows: 3 × 24 codes, but only 24
    // different ones. Equal counts show that the lists leave out none of the known goods.
    expect(new Set(codes).size).toBe(known.length)
  },
)

async function openOrder(view = 'page/fastOrder') {
  const app = await startTestApp()
  await signInAs('seller')
  const order = await app.open({ view })
  // Takes the first match, because names repeat: each of the three wire rows has a button for
  // 4mm^2.
  const tap = async (name: string) => app.user.click((await order.findAllByRole('button', { name }))[0]!)
  /** Finds the quantity field of a product's option. If several products have this name, the first one counts. */
  const field = async (product: string, option: string) => {
    const article = (await order.findAllByText(product))[0]!.closest('article')!
    return within(within(article).getByText(option)).getByRole<HTMLInputElement>('spinbutton')
  }
  // Leaves the field with the tab key at the end, as a user would, so that the entry is finished
  // before the test goes on.
  const type = async (input: HTMLElement, text: string) => {
    await app.user.clear(input)
    await app.user.type(input, text)
    await app.user.tab()
  }
  return { ...app, order, tap, field, type }
}

test('wires are chosen by size and colour, and go into the material list in one batch', async () => {
  const { order, tap, field, type, sent, user } = await openOrder()
  await user.click(await order.findByRole('tab', { name: '电' }))
  const red = await field('阻燃', '红')
  await type(red, '3')
  await tap('4mm^2')
  // The same field now stands for another size. The 3 entered for 2.5mm^2 stays among the chosen
  // goods, which makes three goods with the lock nuts below.
  await type(red, '4')
  await type(await field('锁扣（锁母）', '蓝色'), '12')
  await tap('合计：3件商品')

  const panel = within((await order.findByText('全选')).closest<HTMLElement>('.van-popup')!)
  await type(panel.getAllByRole('spinbutton')[0]!, '5')
  await user.click(panel.getByRole('checkbox', { name: '选择阻燃 国标 4mm^2 红' }))
  await tap('加入下料清单')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('加入下料清单成功'))
  // 211111 is section 21 with the first brand, product, size and colour. In 2211012 the product is
  // the tenth of section 22, so its position takes two digits: 22, 1, 10, 1, 2. The unticked wire
  // is missing.
  expect(sent('/app/materialList/quickOrder/add')).toMatchObject([{ params: '211111-5,2211012-12' }])
  await vi.waitFor(() => expect(store.get('cartNums')).toBe('2'))

  // Success sets all fields to 0, even that of the unticked wire, which stays chosen with its 4.
  expect(red.value).toBe('0')
  expect(store.list('$eleFastGoods')).toEqual([
    { goodcode: '211121', skuName: '阻燃', specif: '国标 4mm^2 红', num: 4 },
  ])
  await order.findByRole('button', { name: '合计：1件商品' })
})

test('a refused batch stays as it is; deleted goods are asked about first', async () => {
  const { order, tap, field, type, world } = await openOrder('page/waterFast')
  await tap('加入下料清单')
  expect(toasts[0]?.text).toBe('还未选择商品哦')
  await type(await field('PPR直接', '25'), '2')
  world.answer('/app/materialList/quickOrder/add', { body: { code: -1, message: '商品已下市' } })
  await tap('加入下料清单')
  await screen.findByText('商品已下市')
  screen.getByRole('button', { name: '知道了' }).click()

  await tap('合计：1件商品')
  await tap('删除')
  screen.getByText('确认删除这1件商品吗？')
  ;(await screen.findByRole('button', { name: '确定' })).click()
  await order.findByText('暂无数据')
  // Deleting only empties the chosen goods. The fields are reset by a successful addition alone.
  expect((await field('PPR直接', '25')).value).toBe('2')
})

test('chosen goods go with the next start, except in the older form', async () => {
  const left = [{ goodcode: '11121', skuName: 'PPR直接', specif: 'Westvale 20', num: 1 }]
  for (const [view, count] of [
    ['page/waterFastCopy', 1],
    ['page/waterFast', 0],
  ] as const) {
    const app = await startTestApp()
    // Has to happen before the view opens, because the quick order reads or removes the stored
    // goods when it is created.
    store.set('$waterFastGoods', left)
    await (await app.open({ view })).findByRole('button', { name: `合计：${count}件商品` })
  }
})

test('another quick order begins empty and leaves the one beneath as it is', async () => {
  const { open, order, field, type } = await openOrder('page/waterFast')
  await type(await field('PPR直接', '25'), '2')
  const other = await open({ view: 'page/fastOrder' })
  await other.findByRole('button', { name: '合计：0件商品' })
  // Each quick order holds its chosen goods itself, so clearing the stored ones for the second
  // does not empty the first.
  order.getByText('合计：1件商品')
})
