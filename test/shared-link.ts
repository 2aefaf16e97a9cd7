import { vi } from 'vitest'
import { findView } from '@/platform/views'

/** What the share sheet sends, once it is open: the page that its link leads to, what that shows, and all else. */
export async function sharedLink() {
  const { link, ...others } = await vi.waitFor(() => findView('shareSheet')!.extras as { link: string })
  const [page, data] = link.split('?dataInfo=')
  return { page, data: JSON.parse(data!), ...others }
}
