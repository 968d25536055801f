import { defineConfig } from 'vitest/config'

const limits = { testTimeout: 60_000, hookTimeout: 60_000 }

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
          ...limits,
        },
      },
      {
        test: { name: 'games', include: ['tests/games/*.test.ts'], globalSetup: 'tests/games/scripts.ts', ...limits },
      },
      {
        test: {
          name: 'browser',
          include: ['tests/browser/*.test.ts'],
          globalSetup: 'tests/browser/site.ts',
          ...limits,
        },
      },
    ],
  },
})
