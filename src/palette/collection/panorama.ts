import type { Target } from '@/core/app/destinations'
import { toast } from '@/platform/dialogs'

/** A room that one can look around in. */
export const panorama = (apiUrl?: string, title?: string): Target =>
  apiUrl ? { view: 'qdrWeb', extrasobj: { apiUrl, title } } : () => toast('暂无全景图信息')
