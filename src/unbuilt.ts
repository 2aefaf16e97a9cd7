import type { Screen } from '@/platform/screens'

/** Screens that the app leads to and that are still to come. Whoever builds one takes it off this list. */
type Unbuilt =
  | 'page/dailyStatistics/sellerLog'

declare module '@/platform/views' {
  interface Views extends Record<Unbuilt, Screen<Record<string, unknown>>> {}
}
