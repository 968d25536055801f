import { mkdirSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { runCommand } from '../server/commands'
import { makeServer } from '../server/http'
import { openSite } from '../server/site'
import { DOMAIN } from '../site/settings'
import { watchSite } from './site'

/** Holds the accounts; the pages lie in a folder of their own, so that a build beside this one leaves them alone. */
const DATA = 'data'
const PAGES = 'data/site'

mkdirSync(PAGES, { recursive: true })
const site = openSite({ folder: DATA })
const command = process.argv.slice(2)

if (command.length) {
  console.log(runCommand(site, command))
  site.close()
} else {
  const port = Number(process.env.PORT || 8080)
  const server = makeServer({ folder: PAGES, site })
  server.on('error', (error: NodeJS.ErrnoException) => {
    const taken = error.code === 'EADDRINUSE'
    console.error(taken ? `Port ${port} is in use. Choose another: PORT=${port + 1} npm start` : error.message)
    process.exit(1)
  })
  // HOST=0.0.0.0 lets other devices in, a phone for instance.
  server.listen(port, process.env.HOST || '127.0.0.1', () => {
    const origin = `http://localhost:${(server.address() as AddressInfo).port}`
    // The live domain's name under localhost behaves like the live site: install kit, lock watch, live accounts.
    const settings = { SITE_ORIGIN: origin, SITE_DOMAIN: `${DOMAIN.split('.')[0]}.localhost` }
    let told = false
    watchSite(PAGES, settings, () => {
      console.log(told ? 'Built again.' : `The arcade is open: ${origin}/arcade/?test=1`)
      told = true
    })
  })
}
