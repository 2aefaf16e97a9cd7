import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { openOpener } from '../../test/opener'
import { store } from '@/platform/store'

async function openPicker(view: string, extrasobj: object, id = 'achievement') {
  const app = await startTestApp()
  const opener = openOpener(id, 'selectedItem', 'selectedItemInfo')
  const picker = await app.open({ view, extrasobj })
  const row = (name: string) => picker.findByRole('button', { name })
  return {
    picker,
    tap: async (...names: string[]) => {
      for (const name of names) await app.user.click(await row(name))
    },
    search: async (text: string) => {
      const field = picker.getByPlaceholderText(/^请输入/)
      await app.user.clear(field)
      await app.user.type(field, text)
      await app.user.click(picker.getByText('搜索'))
    },
    marked: () =>
      picker.queryAllByRole('button', { pressed: true }).map(({ textContent }) => textContent?.trim()),
    rows: () =>
      picker.queryAllByRole('button', { pressed: false }).map(({ textContent }) => textContent?.trim()),
    answered: () => opener.answered(view.split('/')[1]!),
  }
}

const stores = [
  { storeId: 1, storeName: '武侯店' },
  { storeId: 2, storeName: 'Ab 店' },
  { storeId: 3, storeName: '成华店' },
]

test('several stores are chosen across searches, which compare exactly and on demand', async () => {
  const picker = await openPicker('page/sortItemList', {
    title: '门店信息',
    list: stores,
    selectedItemList: [{ storeId: '1', storeName: '武侯店' }],
    isMultipleSelect: true,
  })
  await picker.tap('成华店')
  expect(picker.marked()).toEqual(['成华店', '武侯店'])
  await picker.search('ab')
  picker.picker.getByText('没有搜索到 "ab" 相关的门店信息信息!')
  await picker.search('武')
  expect(picker.marked()).toEqual(['武侯店'])
  await picker.tap('武侯店')
  await picker.search('  ')
  expect(picker.rows()).toEqual(['Ab 店', '武侯店'])
  await picker.tap('Ab 店', '确定')

  expect(await picker.answered()).toEqual([['selectedItem', undefined]])
  const item = { title: '门店信息', status: '1' }
  expect(store.json('selectedItem')).toEqual({
    title: '门店信息',
    list: [
      { id: 3, name: '成华店', ...item },
      { id: 2, name: 'Ab 店', ...item },
    ],
  })
})

test('a reset chooses nothing, and that can be the answer', async () => {
  const picker = await openPicker('page/sortItemList', {
    title: '区域信息',
    list: [{ regionId: '1', name: '川西' }],
    selectedItemList: [{ regionId: '1', name: '川西' }],
    isMultipleSelect: true,
  })
  await picker.tap('重置', '确定')
  await picker.answered()
  expect(store.json('selectedItem')).toEqual({ title: '区域信息', list: [] })
})

test.each([
  { title: '门店', list: stores, selectedName: '武侯店', item: { id: 1, name: '武侯店', status: '1' } },
  {
    title: '客户经理',
    list: [{ empId: 100, name: '林晓' }],
    selectedName: '',
    item: { id: 100, name: '林晓', status: '' },
  },
  {
    title: '分公司信息',
    list: [{ number: 'QDRC01', structureName: '成都' }],
    selectedItemList: [],
    item: { id: 'QDRC01', name: '成都', status: '' },
  },
])('one of $title is chosen with a tap', async ({ item, ...extras }) => {
  const picker = await openPicker('page/sortItemList', extras)
  await picker.tap(item.name)
  expect(await picker.answered()).toEqual([['selectedItem', undefined]])
  expect(store.json('selectedItem')).toEqual({ ...item, title: extras.title })
})

test('a pickup place is stored for the address popup', async () => {
  const extras = { title: '门店', selectedItemDic: { name: '武侯体验店' } }
  const picker = await openPicker('page/selectItem', extras, 'qdrSelectAddress')
  await picker.tap('金牛体验店')
  expect(await picker.answered()).toEqual([['selectedItemInfo', undefined]])
  expect(store.json('selectedItemInfo')).toMatchObject({ id: '3', name: '金牛体验店' })
})
