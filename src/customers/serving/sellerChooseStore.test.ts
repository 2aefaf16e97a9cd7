/*
 * Tests the sheet `sellerChooseStore`, where staff choose the store, and if they like a decoration
 * company, whose price list holds. A store counts only after the button that confirms it, while a
 * tap on a company takes effect at once. Both end up in `changeInfo`, and `isUpdateDataGoodsInfo`
 * is '1' if the last step changed the prices.
 */
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'

async function openChooser(account: string, { forBookkeeping = false, storeId = 301 } = {}) {
  const app = await startTestApp()
  await signInAs(account, { storeId })
  const open = () => app.open({ view: 'sellerChooseStore', extrasobj: { forBookkeeping } })
  let sheet = await open()
  return {
    ...app,
    sheet: () => sheet,
    async tap(...texts: string[]) {
      if (!findView('sellerChooseStore')) sheet = await open()
      // A name can be on the sheet more than once, so the last match is tapped. Each text is
      // awaited, because it may only appear after the tap before it.
      for (const text of texts) await app.user.click((await sheet.findAllByText(text)).at(-1)!)
    },
  }
}

const ashcombe = { number: 'ASC001', structureName: 'Ashcombe分公司' }
const own = { storeId: 301, storeName: '高新旗舰店' }

test('goods are loaded anew whenever another price list holds, also after a reset', async () => {
  const { tap } = await openChooser('channel')
  const state = () => [store.record('changeInfo'), store.get('isUpdateDataGoodsInfo')]

  await tap('确认切换到【高新旗舰店】')
  expect(state()).toEqual([{ structure: ashcombe, store: own }, undefined])
  await tap('装饰公司', '青禾装饰')
  const xz = { storeId: 30011, storeName: '青禾装饰' }
  expect(state()).toEqual([{ structure: ashcombe, store: own, xz }, '1'])
  // The same company again means the same prices, so the mark from the first tap has to disappear.
  await tap('青禾装饰')
  expect(state()[1]).toBeUndefined()
  await tap('门店', '确认切换到【高新旗舰店】')
  expect(state()).toEqual([{ structure: ashcombe, store: own }, '1'])
  // Moves to another store first, so that the reset really changes the price list.
  await tap('双流店', '确认切换到【双流店】')
  await tap('重置')
  expect(state()).toEqual([undefined, '1'])
  expect(findView('sellerChooseStore')).toBeTruthy()
})

test('another company has other stores, and one of them must be chosen', async () => {
  const { tap, user, sheet } = await openChooser('finance')
  await vi.waitFor(() =>
    expect(
      sheet()
        .getByText(/当前公司/)
        .querySelector('i'),
    ).toBeTruthy(),
  )
  await tap('双流店')
  // Changing the company drops 双流店, chosen just before: the button asks for a store again.
  await user.click(sheet().getByText(/当前公司/))
  await user.click(await screen.findByText('Eastmere城区分公司'))
  await sheet().findByText('龙泉加盟店')
  await tap('请先选择门店')
  expect(toasts[0]?.text).toBe('请先选择门店！')
  await tap('装饰公司')
  expect(questions[0]?.text).toBe('请先选择门店信息！')
  expect(store.record('changeInfo')).toBeUndefined()
})

test('the list is searched without spaces', async () => {
  const { user, sheet } = await openChooser('channel')
  await sheet().findByText('锦江店')
  await user.type(sheet().getByRole('searchbox'), '双 流')
  expect(sheet().queryByText('锦江店')).toBeNull()
  expect(sheet().getByText('双流店')).toBeTruthy()
  // This is added to the text in the field, so the search is now for 双流区, without the space.
  await user.type(sheet().getByRole('searchbox'), '区')
  await sheet().findByText('没有搜索到【双流区】相关信息！')
})

test('the order list of stores that keep their books in the app offers only those', async () => {
  const { tap, sheet } = await openChooser('channel', { storeId: 20051, forBookkeeping: true })
  await sheet().findByText('遵义加盟店')
  expect(sheet().queryByText('装饰公司')).toBeNull()
  expect(sheet().getAllByText('观山湖店')).toHaveLength(1)
  await tap('遵义加盟店', '确认切换到【遵义加盟店】')
  // With `forBookkeeping` the confirmed store goes into `changeInfo` too.
  expect(store.record('changeInfo')).toMatchObject({ store: { storeId: 20052, storeName: '遵义加盟店' } })
})
