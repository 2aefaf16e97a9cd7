/*
 * Replaces the browser's clipboard, which Capacitor uses on the web, to let one copy succeed and
 * the next fail.
 */
import { expect, test, vi } from 'vitest'
import { toasts } from '@/platform/dialogs'
import { copyText } from './clipboard'

test('says whether the text was copied', async () => {
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValueOnce()
  await copyText('DD2603050001')
  expect(write).toHaveBeenCalledWith('DD2603050001')
  expect(toasts[0]?.text).toBe('复制成功')

  // Index 0 must now hold the newer toast.
  write.mockRejectedValueOnce(new Error('not allowed'))
  await copyText('DD2603050001')
  expect(toasts[0]?.text).toBe('复制失败，请重试！')
})
