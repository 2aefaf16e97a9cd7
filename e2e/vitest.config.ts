/*
 * Sets Vitest up from the project root for the e2e tests or, when BENCH is set, for the benchmark
 * alone.
 */
import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

const path = (from: string) => fileURLToPath(new URL(from, import.meta.url))

export default defineConfig({
  root: path('..'),
  resolve: { alias: { '@': path('../src') } },
  test: {
    include: [process.env.BENCH ? 'e2e/bench.ts' : 'e2e/*.e2e.ts'],
    globalSetup: 'e2e/build.ts',
    testTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
  },
})
