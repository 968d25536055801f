import { defineConfig } from 'vitest/config'

/** Threads start faster than processes, and share their memory. */
const common = { pool: 'threads', testTimeout: 60_000, hookTimeout: 60_000 } as const

export default defineConfig({
  test: {
    reporters: ['minimal'],
    projects: [
      {
        test: {
          name: 'plain',
          include: ['{site,server,tools}/**/*.test.ts'],
          // These leave nothing behind, so they share what one of them has loaded.
          isolate: false,
          ...common,
        },
      },
      {
        test: { name: 'games', include: ['tests/games/*.test.ts'], globalSetup: 'tests/games/scripts.ts', ...common },
      },
      {
        test: {
          name: 'browser',
          include: ['tests/browser/*.test.ts'],
          globalSetup: 'tests/browser/site.ts',
          ...common,
        },
      },
    ],
  },
})
