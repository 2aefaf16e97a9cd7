import { readJson } from '@/platform/json'

/** A record that the opener handed over as JSON text, or as it is. */
export function readRecord<T extends object>(extra: string | T | null | undefined): Partial<T> {
  return (typeof extra === 'string' ? readJson<T>(extra) : extra) ?? {}
}
