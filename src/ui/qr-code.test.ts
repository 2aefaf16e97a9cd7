/*
 * Mounts the component with a reactive text, decodes the drawn picture with `readQrCode`, then
 * changes the text, so that the first drawing and the redrawing are both checked by reading them
 * back.
 */
import { screen } from '@testing-library/dom'
import { createApp, h, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { readQrCode } from '../../test/qr-code'
import QrCode from './QrCode.vue'

test('a phone reads the text from the code, also after it has changed', async () => {
  const text = ref('https://pay.example.com/?bizOrderNo=20240718-10023')
  createApp({ render: () => h(QrCode, { text: text.value, label: '付款码' }) }).mount(document.body)
  const code = await screen.findByRole('img', { name: '付款码' })
  expect(await readQrCode(code)).toBe(text.value)
  text.value = '客户 张三'
  await vi.waitFor(async () => expect(await readQrCode(code)).toBe('客户 张三'))
})
