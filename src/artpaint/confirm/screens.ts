/*
 * Maps the path of the payment confirmation page to its lazily imported component and extends
 * `Views`.
 */
import { page } from '@/platform/screens'
import type { StepExtras } from './step'

const screens = {
  'page/artPaint/artPaintSureOrder': page<StepExtras>(() => import('./artPaintSureOrder.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
