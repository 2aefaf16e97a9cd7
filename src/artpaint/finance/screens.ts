/*
 * Ties the paths of two finance views to components that are loaded on demand, and adds them to
 * the app's type of known views.
 */
import type { ArtRights } from '@/core/server/feeds'
import { page } from '@/platform/screens'
import type { PaymentOpener } from './payment'

/** `orderItem` is the payment's row in the list, as JSON. */
type PaymentExtras = Omit<PaymentOpener, 'orderItem'> & { orderItem: string }

const screens = {
  'page/artPaint/artPaintDetailFinance': page<PaymentExtras>(() => import('./artPaintDetailFinance.vue')),
  'page/artPaint/artPaintManagerFinance': page<{ parentTitle?: string; configArtInfo?: ArtRights }>(
    () => import('./artPaintManagerFinance.vue'),
  ),
}
export default screens

/**
 * An interface can extend a named type, but not `typeof screens` directly.
 */
type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
