import { vi } from 'vitest'
import { findView } from '@/platform/views'

/** Waits for the share sheet. Returns the web page of its link, the data for this page, and what else is shared. */
export async function sharedLink() {
  const { link, ...others } = await vi.waitFor(() => findView('shareSheet')!.extras as { link: string })
  const [page, data] = link.split('?dataInfo=')
  return { page, data: JSON.parse(data!), ...others }
}
