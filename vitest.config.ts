import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    reporters: ['minimal'],
    projects: [
      {
        test: {
          name: 'plain',
          include: ['{site,server,tools}/**/*.test.ts'],
          testTimeout: 60_000,
          // These leave nothing behind, so they share what one of them has loaded.
          isolate: false,
          hookTimeout: 60_000,
        },
      },
      {
        test: {
          name: 'games',
          include: ['tests/games/*.test.ts'],
          globalSetup: 'tests/games/scripts.ts',
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
      {
        test: {
          name: 'browser',
          include: ['tests/browser/*.test.ts'],
          globalSetup: 'tests/browser/site.ts',
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
    ],
  },
})
