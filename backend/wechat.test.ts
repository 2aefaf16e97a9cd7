/*
 * Checks the simulated WeChat login from the redirect to the filled payment page, with a page that
 * holds only the placeholder for the payer's id.
 */
import { expect, test } from 'vitest'
import { createBackend } from '.'

test('a code of the login names the payer to the page once', async () => {
  const { fetch, world } = createBackend({ page: async () => '<input value="{{openId}}" />' })
  const at = (path: string, headers = {}) => fetch(new Request(new URL(path, 'http://shop'), { headers }))
  const login = (page: string) => {
    const query = { appid: 'wx1', response_type: 'code', scope: 'snsapi_base', state: 'S' }
    return at(
      `/servers/services/wechat/connect/oauth2/authorize?${new URLSearchParams({ ...query, redirect_uri: page })}`,
    )
  }
  const order = 'http://shop/servers/services/productPromotion/order'
  const answer = await login(`${order}?dataInfo={"a":1}`)
  const back = answer.headers.get('Location')!
  // The address already has a query, so the code is joined with `&`; the quotes come back encoded.
  expect(back).toMatch(/dataInfo={%22a%22:1}&code=\w+&state=S$/)
  expect(await (await at(back)).text()).toMatch(/"oTest\w+"/)
  // The first visit used up the code, so the same address now fills in nothing.
  expect(await (await at(back)).text()).toBe('<input value="" />')

  const again = await login(order)
  expect(again.headers.get('Location')).toMatch(/order\?code=\w+&state=S$/)
  // A page of another origin is refused, so there is no redirect.
  expect((await login('https://elsewhere.example/')).headers.get('Location')).toBeNull()
  expect(world.faults).toEqual([])
})
