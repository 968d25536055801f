import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { type IncomingHttpHeaders, request } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { runCommand } from './commands'
import { makeServer } from './http'
import { openSite } from './site'

const home = mkdtempSync(join(tmpdir(), 'site-'))
const folder = join(home, 'pages')
const site = openSite()
const server = makeServer({ folder, site })
let port: number

beforeAll(async () => {
  mkdirSync(join(folder, 'arcade'), { recursive: true })
  writeFileSync(join(folder, 'arcade/index.html'), 'the arcade')
  writeFileSync(join(home, 'secret.txt'), 'secret')
  symlinkSync(join(home, 'secret.txt'), join(folder, 'link.txt'))
  await new Promise<void>(listening => server.listen(0, '127.0.0.1', listening))
  port = (server.address() as AddressInfo).port
})
afterAll(() => {
  server.close()
  rmSync(home, { recursive: true })
})

/** Sends path and headers as they stand, where fetch would tidy them up first. */
const get = (path: string, headers = {}) =>
  new Promise<{ status?: number; location?: string; headers: IncomingHttpHeaders; text: string }>((resolve, reject) => {
    const asked = request({ port, host: '127.0.0.1', path, headers }, async response => {
      let text = ''
      for await (const piece of response) text += piece
      resolve({ status: response.statusCode, location: response.headers.location, headers: response.headers, text })
    })
    asked.on('error', reject).end()
  })

test('serves the pages and nothing beside them', async () => {
  expect(await get('/arcade/?test=1')).toMatchObject({ status: 200, text: 'the arcade' })
  expect((await get('/arcade/?a=1')).location, 'leads to linked accounts').toBe('/arcade/?a=1&test=1&w=test')
  for (const path of ['/../secret.txt', '/%2e%2e/secret.txt', '/arcade/..%2f..%2fsecret.txt', '/link.txt', '/%00']) {
    expect(await get(path), path).toMatchObject({ status: 404 })
  }
  expect((await get('//arcade')).location).toBe('/arcade/')
  expect((await get('/account/?test=1')).text).toContain('tv-here')
})

test('sends a file packed, and once, until a build changes it', async () => {
  const file = join(folder, 'arcade/game.js')
  const build = (text: string) => {
    rmSync(file, { force: true })
    writeFileSync(file, text)
  }
  const load = async (kept = '') => {
    const { status, headers } = await get('/arcade/game.js', { 'Accept-Encoding': 'gzip, br', 'If-None-Match': kept })
    return { status, tag: headers.etag, bytes: Number(headers['content-length'] ?? 0) }
  }
  build('play()\n'.repeat(1000))
  const first = await load()
  expect(first.status).toBe(200)
  expect(first.bytes).toBeLessThan(200)
  expect((await get('/arcade/game.js')).text, 'plain for those who unpack nothing').toHaveLength(7000)
  expect((await fetch(`http://127.0.0.1:${port}/arcade/game.js`).then(reply => reply.text())).length).toBe(7000)

  build('play()\n'.repeat(1000))
  expect(await load(first.tag), 'built again, and the same').toMatchObject({ status: 304, bytes: 0 })
  build('stop()\n'.repeat(1000))
  expect(await load(first.tag)).toMatchObject({ status: 200 })
})

test('takes a malformed request for what it is', async () => {
  expect((await get('/arcade/', { Host: 'no host' })).status).toBe(400)
  expect((await get('/', { Host: 'localhost:port' })).status).toBe(400)
  expect((await get('/lockdown/?r=//[')).location, 'leads to the start').toBe('/')
})

test('answers pages from elsewhere, a long save included', async () => {
  const ask = async (address: string, body: object) => {
    const reply = await fetch(`http://127.0.0.1:${port}${address}&w=test`, {
      method: 'POST',
      body: JSON.stringify(body),
    })
    expect(reply.headers.get('access-control-allow-origin')).toBe('*')
    return { status: reply.status, ...((await reply.json()) as { token?: string; save?: string }) }
  }
  const { token } = await ask('/kzworld.php?a=areg', { name: 'Mia', pw: 'secret1' })
  const save = JSON.stringify({ v: 2, best: {}, rest: { 'save.chess.cfg': '"\\é'.repeat(40_000) } })
  const mia = { name: 'Mia', token, game: 'arcade' }
  expect(await ask('/acct.php?a=gsave', { ...mia, save })).toMatchObject({ status: 200 })
  expect((await ask('/acct.php?a=gload', mia)).save).toBe(save)
  expect((await ask('/acct.php?a=gsave', { ...mia, save: 'x'.repeat(3_000_000) })).status).toBe(413)
  expect((await ask('/arcade/api.php?a=constructor', {})).status).toBe(404)
})

test("a locked site lets a browser through with the owner's password only", async () => {
  runCommand(site, ['owner', 'hunter22'])
  runCommand(site, ['lock'])
  const origin = `http://127.0.0.1:${port}`
  const knock = (pw: string, back: string) =>
    fetch(`${origin}/lockdown/?r=${encodeURIComponent(back)}`, {
      method: 'POST',
      body: new URLSearchParams({ pw }),
      redirect: 'manual',
    })
  const lockstate = async (Cookie = '') =>
    (await fetch(`${origin}/acct.php?a=lockstate`, { method: 'POST', body: '{}', headers: { Cookie } })).json()

  expect((await knock('hunter23', '/arcade/')).headers.get('set-cookie')).toBe(null)
  expect(await lockstate('site_pass=made-up')).toEqual({ ok: true, on: true, me: false })
  const open = await knock('hunter22', '//elsewhere.example/')
  expect(open.headers.get('location'), 'leads nowhere else').toBe('/')
  expect(await lockstate(open.headers.get('set-cookie')?.split(';')[0])).toEqual({ ok: true, on: true, me: true })
  runCommand(site, ['unlock'])
  expect((await knock('', '/arcade/')).headers.get('location'), 'leads back').toBe(`${origin}/arcade/`)
})

test('finds every account again after a restart', () => {
  const first = openSite({ folder: home })
  const { body } = first.ask({ server: 'login', action: 'areg', body: { name: 'Mia', pw: 'secret1' } })
  first.close()
  const second = openSite({ folder: home })
  expect(second.ask({ server: 'account', action: 'me', body }).status).toBe(200)
  second.close()
})
