import { store } from '@/platform/store'

/**
 * Which working steps the user may add to or leave out of goods of an art-paint line, and so change their price:
 * 0 none, 1 only add, 2 only leave out, anything else both.
 */
export function getProcedureAuth(companyFlag: string | undefined) {
  const rights = store.json<Record<string, unknown>>('configArtInfo')
  return parseInt(String(rights?.[`isChangePrice-${companyFlag}`]), 10) || 0
}

/** What the steps added and left out cost at a line of art paint, as far as the user may change them. */
export function procedurePrices(line: {
  companyFlag?: string
  addProcedure?: number | string
  subtractProcedure?: number | string
}) {
  const { addProcedure, subtractProcedure } = line
  const right = getProcedureAuth(line.companyFlag)
  if (!right || !(Number(addProcedure) || Number(subtractProcedure))) return []
  return [
    ...(right === 2 ? [] : [`加工序 ${addProcedure || '-'}元/平米`]),
    ...(right === 1 ? [] : [`减工序 ${subtractProcedure || '-'}元/平米`]),
  ]
}
