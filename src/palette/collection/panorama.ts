import type { Target } from '@/core/app/destinations'
import { toast } from '@/platform/dialogs'

/** Returns the web page with the panorama of a room. Without an address, the user reads that there is none. */
export const panoramaTarget = (apiUrl?: string, title?: string): Target =>
  apiUrl ? { view: 'qdrWeb', extrasobj: { apiUrl, title } } : () => toast('暂无全景图信息')
