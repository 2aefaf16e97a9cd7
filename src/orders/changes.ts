/*
 * Ties announcing and watching of order changes to the same 'order' key.
 */
import { changed, useChanges } from '@/core/changes'

export const orderChanged = (orderNo: string) => changed('order', orderNo)
export const useOrderChanges = (load: () => unknown, shown?: string | (() => (string | undefined)[])) =>
  useChanges('order', load, shown)
