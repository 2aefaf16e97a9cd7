/*
 * Checks the pages of the collection against a test server: what each page requests, what link it
 * shares, and where taps on items, slides and tabs lead. Every test starts its own app, opens a
 * page by its path and finds things by role or text, as a user would. The results are read from
 * the stack of views, the toasts, the page itself and the log of requests in `world`. Changes to
 * the server's data or answers come before the step whose requests they should affect.
 */
import { expect, test } from 'vitest'
import { inView, startTestApp } from '../../../test/app'
import { collectionItems } from '../../../backend/palette/collection'
import { toasts } from '@/platform/dialogs'
import { closeView, viewStack } from '@/platform/views'

/**
 * Slides and the items of a tab are both requested from this path, so an answer that is set for it
 * can meet either request.
 */
const lists = '/app/applets/query/content'
const path = (screen: string) => `page/palette/color/${screen}`
const top = () => viewStack.at(-1)

/**
 * Each case: the screen, its extras, the fields that distinguish its request from those of other lists, and the title
 * and the path of the shared link.
 */
test.each([
  [
    'qdrArtPaintMV',
    { title: '艺术漆' },
    { queryType: 'texture', parentId: '' },
    '时尚艺术漆',
    'artPaintMV?queryType=texture',
  ],
  [
    'qdrArtPaintSN',
    { title: '墙绘' },
    { queryType: 'ins', parentId: '' },
    '主题墙绘',
    'artPaintSN?queryType=ins',
  ],
  [
    'qdrArtPaintSNWV',
    { title: '热门IP墙绘' },
    { queryType: 'IPHot', parentId: '' },
    '热门IP墙绘',
    'artPaintSN',
  ],
  [
    'qdrArtPaintSNWV',
    { title: 'ins风主题墙绘' },
    { queryType: 'ins', parentId: '' },
    'ins风主题墙绘',
    'artPaintWV',
  ],
  ['qdrArtPaintSNWV', { title: '其他' }, { queryType: '', parentId: '' }, '其他', undefined],
  [
    'qdrArtPaintDetail',
    { title: '热门IP墙绘', queryType: 'ins', tempId: 451 },
    { queryType: 'IPHot', parentId: '451' },
    '热门IP墙绘',
    'artPaintSubList?queryType=IPHot&detailId=451&title=热门IP墙绘',
  ],
  [
    'qdrArtPaintDetail',
    { title: '远山', queryType: '', tempId: '404' },
    { queryType: '', parentId: '404' },
    '远山',
    'artPaintSubList?&detailId=404&title=远山',
  ],
  [
    'qdrArtPaintSubDetail',
    { title: '侘寂风', queryType: 'style', tempId: 201 },
    { queryType: 'style', parentId: '201' },
    '侘寂风',
    'artPaintDetail?queryType=style&detailId=201&title=侘寂风',
  ],
  [
    'qdrArtPaintSubDetail',
    { title: '侘寂风', tempId: 201 },
    { parentId: '201' },
    '侘寂风',
    'artPaintDetail?&detailId=201&title=侘寂风',
  ],
  [
    'qdrArtPaintTexture',
    {},
    { queryType: 'TextureTwo', parentId: '' },
    '肌理乳胶漆',
    'artPaintTexture?queryType=TextureTwo',
  ],
  [
    'qdrArtPaintTextureDetail',
    { title: '丝绸', queryType: 'TextureTwo', tempId: 501 },
    { queryType: 'TextureTwo', parentId: '501' },
    '肌理乳胶漆丝绸',
    'artPaintTextureDetail?detailId=501&queryType=TextureTwo&title=丝绸',
  ],
  ['qdrSpaceScheme', {}, {}, '空间配色', 'spaceColor'],
  [
    'qdrSpaceDetail',
    { title: '小户型', tempId: 898 },
    { parentId: '898' },
    '小户型',
    'spaceColorDetail?spaceId=898&title=小户型',
  ],
  [
    'qdrSpaceSubDetail',
    { title: '', tempId: 9001 },
    { parentId: '9001' },
    '',
    'spaceColorSubDetail?detailId=9001',
  ],
])(
  '%s, opened with %o, asks for its own list and shares it',
  async (screen, extrasobj, asked, titleName, page) => {
    const { open, user, world } = await startTestApp()
    const view = await open({ view: path(screen), extrasobj })
    await user.click(await view.findByRole('button', { name: '分享' }))
    // The name of a page occurs twice in its path: `artPaintSN?queryType=ins` becomes
    // `pages/artPaintSN/artPaintSN?queryType=ins`. A case without a page expects an empty text,
    // because the title 其他 has no mini program page in `qdrArtPaintSNWV`.
    const shareUrl = page ? `pages/${page.split('?')[0]}/${page}` : ''
    expect(top()).toMatchObject({ id: 'qdrShareView', extras: { offer: 'colours', titleName, shareUrl } })
    // The last request must be the one for the list, also on pages that request slides too. The
    // missing token shows that the collection is read without the user's identity.
    const { fields, token } = world.log.at(-1)!
    expect({ fields, token }).toEqual({ fields: asked, token: undefined })
  },
)

test('art paints lead to colours, to pictures or to a web page', async () => {
  const { open, user, world } = await startTestApp()
  // Without this address an item can't name a target. It is removed before the page opens, so that
  // the page doesn't fetch the old value.
  collectionItems(world).find(({ id }) => id === 13)!.resourcesUrl = undefined
  const view = await open({ view: path('qdrArtPaintMV') })
  // Taps a button and returns the id and the extras of the view that is then on top. That view is
  // closed again so that the next tap starts from the list. If the tap opened nothing, the list
  // itself is on top and must stay open.
  const tap = async (name: string) => {
    await user.click(await view.findByRole('button', { name }))
    const { id, extras } = top()!
    if (id !== 'qdrArtPaintMV') closeView(id)
    return [id, extras]
  }
  // This texture has a `cardSeriesCode`, so it opens colour cards instead of a list of sub-items.
  expect(await tap('砂绒艺术漆')).toEqual([
    'qdrArtPaintColor',
    { title: '砂绒艺术漆', cardSeriesCode: 'YSQXG01', cardTypeCode: 'SFE01' },
  ])
  // Without a `cardSeriesCode` the item's own id, 105, becomes the parent of the next list.
  expect(await tap('手工夯土')).toEqual([
    'qdrArtPaintSubDetail',
    { title: '手工夯土', queryType: 'texture', tempId: 105 },
  ])
  expect(await tap('2026 砂绒新色')).toMatchObject(['qdrArtPaintColor', { cardTypeCode: 'SFE01' }])
  // In this tab `queryType` is `ArtSpace`, for which `artPaintItem` opens web pages whatever codes
  // the item has.
  await user.click(view.getByRole('tab', { name: '艺术空间' }))
  expect(await tap('海边民宿')).toMatchObject(['qdrWeb', { title: '海边民宿' }])
  await tap('艺术书房（整理中）')
  expect(toasts[0]?.text).toBe('“艺术书房（整理中）”的链接存在异常，请刷新重试！')
  // The target was a function that shows a toast, so no view was added.
  expect(top()?.id).toBe('qdrArtPaintMV')
  // A slide that names no item opens the list of the open tab's type.
  expect(await tap('侘寂风专题')).toEqual([
    'qdrArtPaintSubDetail',
    { title: '侘寂风专题', queryType: 'ArtSpace', tempId: '' },
  ])
})

test('on a slow line each tab keeps its own list', async () => {
  const { open, user, world } = await startTestApp()
  world.answer(lists, {})
  // This answer is held back until `answerTextures` is called, so the first tab is still waiting
  // while the user moves on to the others.
  const answerTextures = world.answer(lists, { delay: Infinity })
  const view = await open({ view: path('qdrArtPaintMV') })
  const openTab = (name: string) => user.click(view.getByRole('tab', { name }))
  await openTab('风格')
  await view.findByRole('button', { name: '侘寂风' })
  // The textures arrive while another tab is open. They must be stored for their own tab and must
  // not replace the list on the screen.
  answerTextures()
  await openTab('艺术空间')
  await view.findByRole('button', { name: '海边民宿' })
  expect(view.queryByRole('button', { name: '侘寂风' })).toBeNull()

  // From here a new request for the list fails, so the textures below have to come from the late
  // answer that was kept for their tab.
  world.answer(lists, { status: 500 })
  await openTab('质感')
  await view.findByRole('button', { name: '手工夯土' })
  expect(view.queryByRole('button', { name: '海边民宿' })).toBeNull()
})

test('schemes lead to rooms, of which those of the seven themes can be searched', async () => {
  const { open, user } = await startTestApp()
  const topics = await open({ view: path('qdrSpaceScheme') })
  // The title contains 大色彩潮流趋势, so `topic` skips the level of schemes and opens the rooms
  // directly.
  await user.click(await topics.findByRole('button', { name: '2026大色彩潮流趋势' }))
  const trends = await inView('qdrSpaceSubDetail')
  await user.click((await trends.findAllByRole('button', { name: '全景图' }))[0]!)
  expect(top()).toMatchObject({ id: 'qdrWeb', extras: { title: '2026流行色 · 现代简约' } })
  closeView('qdrWeb')
  // The third room has no address for a panorama, so `panoramaTarget` gives a toast instead of a
  // web page.
  await user.click((await trends.findAllByRole('button', { name: '全景图' }))[2]!)
  expect(toasts[0]?.text).toBe('暂无全景图信息')
  // These rooms don't belong to the seven themes, so there is no search field.
  expect(trends.queryByRole('searchbox')).toBeNull()
  closeView('qdrSpaceSubDetail')

  // This topic is recognised by its id, 896, and its page gets a fixed title that differs from the
  // text on the button.
  await user.click(await topics.findByRole('button', { name: '七大主题' }))
  const themes = await inView('qdrSpaceDetail')
  await themes.findByText('7大主题 生活色彩')
  // A tap on the picture enlarges it. A tap on the text opens the rooms.
  await user.click(await themes.findByRole('button', { name: '阳光' }))
  // The page is still on top: `enlarges` holds for the seven themes, so the picture doesn't lead
  // to the rooms.
  expect(top()?.id).toBe('qdrSpaceDetail')
  await user.click(themes.getByText('阳光'))
  const rooms = await inView('qdrSpaceSubDetail')
  const field = await rooms.findByPlaceholderText('请输入风格或色号')
  const found = () => rooms.queryAllByRole('article').length
  // Counted before anything is typed, as the number that a search for blanks must give again.
  const all = found()
  // The search covers style and colour number and ignores case. Two blanks find all rooms because
  // `searchRooms` trims the text for that check. It passes the text on untrimmed, so ` loft` with
  // a leading blank finds none. This case has to be last, since the message after the loop quotes
  // it.
  for (const [text, count] of [
    ['loft', 1],
    ['b', 2],
    ['  ', all],
    [' loft', 0],
  ] as const) {
    // Typing appends to what is in the field, so the previous text must go first.
    await user.clear(field)
    await user.type(field, text)
    // The text is compared along with the count so that a failure shows which case it was.
    expect([text, found()]).toEqual([text, count])
  }
  expect(rooms.getByText('没有找到【 loft】内容哦！')).toBeTruthy()
})

test('a texture whose pictures are all slides says that more will come', async () => {
  const { open, world } = await startTestApp()
  // With `isShowApplets` on each picture of texture 501, they all move to the slides and the list
  // below is empty, which is when `onlySlidesText` appears.
  for (const item of collectionItems(world)) if (item.parentId === 501) item.isShowApplets = true
  const view = await open({
    view: path('qdrArtPaintTextureDetail'),
    extrasobj: { queryType: 'TextureTwo', tempId: 501 },
  })
  await view.findByText('详情维护中，敬请期待...')
  // The message stands in for the list, while the slides stay visible.
  expect(view.getByText('丝绸肌理 1')).toBeTruthy()
})
