import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { TestProject } from 'vitest/node'
import { buildSite } from '../../tools/site'

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder with the arcade's scripts. */
    scripts: string
  }
}

/** The scripts that the page loads, readable: as they are, they run faster than through the tests' own loader. */
export default async function setup({ provide }: TestProject) {
  const folder = mkdtempSync(join(tmpdir(), 'arcade-'))
  await buildSite(folder, {}, { minify: false })
  provide('scripts', join(folder, 'arcade'))
  return () => rmSync(folder, { recursive: true, force: true })
}
