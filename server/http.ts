import { stat } from 'node:fs/promises'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { OWNER } from '../site/settings'
import { type Answer, record, refuse } from './action'
import { findFile, makeSender, TYPES } from './files'
import { hashToken, newToken } from './login'
import { lockScreen, placeholder } from './pages'
import { openSite, type ServerName, type Site } from './site'

/** In characters. A save of 256 KB is escaped twice on its way. */
const MOST_BODY = 2 * 1024 * 1024

const SERVERS: Record<string, ServerName> = {
  '/acct.php': 'account',
  '/kzworld.php': 'login',
  '/arcade/api.php': 'arcade',
}
/** Browsers keep this cookie once the owner let them through the lock. */
const PASS = 'site_pass'
/** A name under localhost stands for the live site; every other address is a local one. */
const LIVE = /\.localhost(:|$)/

/** Reads to the end even when the body is too long, so that the refusal still reaches the sender. */
async function readBody(request: IncomingMessage): Promise<string | undefined> {
  let text = ''
  let size = 0
  for await (const piece of request.setEncoding('utf8')) {
    size += piece.length
    if (size <= MOST_BODY) text += piece
  }
  return size <= MOST_BODY ? text : undefined
}

function urlOf(text: string, base?: URL): URL | undefined {
  try {
    return new URL(text, base)
  } catch {
    return undefined
  }
}

const passOf = (request: IncomingMessage) =>
  new RegExp(`(?:^|; )${PASS}=([\\w-]+)`).exec(request.headers.cookie ?? '')?.[1] ?? ''

async function answer(site: Site, server: ServerName, request: IncomingMessage, url: URL): Promise<Answer> {
  if (request.method !== 'POST') return refuse(405, 'Ask with POST.')
  const text = await readBody(request)
  if (text === undefined) return refuse(413, 'That is too big.')
  let body: Record<string, unknown>
  try {
    body = record(JSON.parse(text || '{}'))
  } catch {
    return refuse(400, 'That is no JSON.')
  }
  const game = url.searchParams.get('g')
  return site.ask({
    server,
    action: url.searchParams.get('a') ?? '',
    area: url.searchParams.get('w') === 'test' ? 'test' : 'live',
    body: game === null ? body : { g: game, ...body },
    from: request.socket.remoteAddress,
    pass: passOf(request),
  })
}

/** The lock screen: with the owner's password the owner lets this browser through. */
async function lockdown(site: Site, request: IncomingMessage, response: ServerResponse, url: URL) {
  const asked = urlOf(url.searchParams.get('r') ?? '/', url)
  const back = asked?.origin === url.origin ? asked.href : '/'
  const { body } = site.ask({ server: 'account', action: 'lockstate', pass: passOf(request) })
  if (!body.on || body.me) return response.writeHead(303, { Location: back }).end()
  let problem = ''
  if (request.method === 'POST') {
    const pw = new URLSearchParams(await readBody(request)).get('pw')
    const from = request.socket.remoteAddress
    const signedIn = site.ask({ server: 'login', action: 'alogin', body: { name: OWNER, pw }, from })
    if (signedIn.status === 200) {
      const pass = newToken()
      site.areas.live.run('insert into passes values (?)', hashToken(pass))
      const cookie = `${PASS}=${pass}; Path=/; Max-Age=31536000; HttpOnly; SameSite=Lax`
      return response.writeHead(303, { Location: back, 'Set-Cookie': cookie }).end()
    }
    problem = 'That did not work.'
  }
  return response.writeHead(200, { 'Content-Type': TYPES['.html'] }).end(lockScreen(back, problem))
}

/**
 * The site on one's own machine: the folder's files, the three servers that the arcade speaks to, and plain pages
 * around them. The caller lets it listen; closing it closes the site's data too.
 */
export function makeServer({ folder, site = openSite() }: { folder: string; site?: Site }) {
  const sendFile = makeSender()

  async function respond(request: IncomingMessage, response: ServerResponse) {
    const url = urlOf(`http://${request.headers.host || 'localhost'}${request.url}`)
    if (!url) return response.writeHead(400, { 'Content-Type': TYPES['.txt'] }).end('That is no address.')
    // In a redirect, two leading slashes would name another host.
    const path = url.pathname.replace(/^\/+/, '/')
    response.setHeader('Cache-Control', 'no-cache')
    response.setHeader('X-Content-Type-Options', 'nosniff')
    // Pages from elsewhere and pages opened as a file may ask too; the star keeps their cookies out.
    response.setHeader('Access-Control-Allow-Origin', '*')

    if (Object.hasOwn(SERVERS, path)) {
      const { status, body } = await answer(site, SERVERS[path], request, url)
      return response.writeHead(status, { 'Content-Type': TYPES['.json'] }).end(JSON.stringify(body))
    }
    if (path === '/lockdown/') return lockdown(site, request, response, url)

    // Puts the arcade's account and the site's in the test area: linked, and the same ones on a phone in the network.
    if (['/arcade/', '/account/'].includes(path) && !LIVE.test(url.host) && !url.searchParams.has('test')) {
      url.searchParams.set('test', '1')
      url.searchParams.set('w', 'test')
      return response.writeHead(302, { Location: path + url.search }).end()
    }

    let file = await findFile(folder, path)
    if (file && (await stat(file)).isDirectory()) {
      if (!path.endsWith('/')) return response.writeHead(302, { Location: `${path}/${url.search}` }).end()
      file = await findFile(folder, `${path}index.html`)
    }
    if (file) return sendFile(file, request, response)
    const page = placeholder(path)
    if (page) return response.writeHead(200, { 'Content-Type': TYPES['.html'] }).end(page)
    return response.writeHead(404, { 'Content-Type': TYPES['.txt'] }).end('There is nothing here.')
  }

  const server = createServer((request, response) => {
    respond(request, response).catch(error => {
      // A request that broke off is the sender's affair; what it carried is never logged.
      if (request.destroyed && !request.complete) return
      console.error(`${request.method} ${request.url?.split('?')[0]}: ${error.message}`)
      if (!response.headersSent) response.writeHead(500, { 'Content-Type': TYPES['.json'] })
      response.end('{"ok":false,"error":"The server made a mistake."}')
    })
  })
  return server.on('close', site.close)
}
