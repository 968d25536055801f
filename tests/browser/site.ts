import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { TestProject } from 'vitest/node'
import { makeServer } from '../../server/http'
import { openSite } from '../../server/site'
import { buildSite } from '../../tools/site'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the local copy answers, without a slash at the end. */
    origin: string
    /** The folder with its accounts. */
    data: string
  }
}

/** The built site on a server of its own, with empty accounts, for all browser tests. Each test has its own players. */
export default async function setup({ provide }: TestProject) {
  const folder = mkdtempSync(join(tmpdir(), 'arcade-'))
  const [pages, data] = [join(folder, 'pages'), join(folder, 'data')]
  mkdirSync(data)
  const server = makeServer({ folder: pages, site: openSite({ folder: data }) })
  await new Promise<void>(listening => server.listen(0, '127.0.0.1', listening))
  const origin = `http://localhost:${(server.address() as AddressInfo).port}`
  await buildSite(pages, { SITE_ORIGIN: origin, SITE_DOMAIN: 'tovimar.localhost' })
  provide('origin', origin)
  provide('data', data)
  return async () => {
    server.closeAllConnections()
    await new Promise(closed => server.close(closed))
    rmSync(folder, { recursive: true, force: true })
  }
}
