/*
 * Types the phone-sized browser context that scripts/chromium.js opens for its callers.
 */
import type { BrowserContext } from 'playwright-core'

export function openPhone(options?: { width?: number; height?: number }): Promise<BrowserContext>
