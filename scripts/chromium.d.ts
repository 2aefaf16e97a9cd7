import type { BrowserContext } from 'playwright-core'

export function openPhone(options?: { height?: number }): Promise<BrowserContext>
