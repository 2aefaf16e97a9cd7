import type { ArtWorker } from './order'

// What is entered for a line of an order: whom to send there, or what was done.

export interface WorkEntries {
  workers: ArtWorker[]
  /** Days like "2026-01-05": of the inspection, or from when to when the work goes. */
  start: string
  end: string
  /** Passed or finished; not passed; nothing chosen yet. */
  result: '1' | '0' | ''
  remark: string
  pictures: string[]
}

/** Whom to send, and what to report. */
export type WorkMode =
  | 'dispatchInspection'
  | 'reportInspection'
  | 'dispatchWork'
  | 'reportWork'
  | 'dispatchRepair'
  | 'reportRepair'
