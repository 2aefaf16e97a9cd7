import { store } from '@/platform/store'

/**
 * Which working steps the user may add to or leave out of goods of an art-paint line, and so change their price:
 * 0 none, 1 only add, 2 only leave out, anything else both.
 */
export function getProcedureAuth(companyFlag: string | undefined) {
  const rights = store.json<Record<string, unknown>>('configArtInfo')
  return parseInt(String(rights?.[`isChangePrice-${companyFlag}`]), 10) || 0
}
