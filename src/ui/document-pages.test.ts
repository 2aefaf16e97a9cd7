/*
 * Mounts the document view on a mocked download and a mocked PDF reader whose second page fails to
 * draw, and counts the pictures that appear.
 */
import { screen } from '@testing-library/dom'
import { createApp, h } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { scrollToEnd } from '../../test/app'
import DocumentPages from './DocumentPages.vue'

const drawn = () => Promise.resolve(new Blob(['picture']))
const failing = () => Promise.reject(new Error('Too large'))
const pages = [drawn, failing, drawn].map(draw => ({ width: 10, height: 14, draw }))

vi.mock('@/platform/transfer', () => ({ download: () => Promise.resolve(new Blob(['document'])) }))
// Vitest moves `vi.mock` above the imports, so `pages` may be read only inside the inner function,
// which runs after the constants are set.
vi.mock('./pdf', () => ({ readPdfPages: () => Promise.resolve({ pages, close: vi.fn() }) }))

test('a page that cannot be drawn keeps none of the others from being read', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const app = createApp({ render: () => h(DocumentPages, { address: 'https://files.example/contract.pdf' }) })
  app.mount(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())
  scrollToEnd()
  // Page 3 comes after the failing one, so its picture shows that drawing went on.
  await screen.findByAltText('第3页')
  expect(screen.getAllByAltText(/第.页/)).toHaveLength(2)
})
