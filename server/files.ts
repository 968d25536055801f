import { createHash } from 'node:crypto'
import { readFile, realpath, stat } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, sep } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'

export const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
}

type Ready = { version: string; tag: string; plain: Uint8Array; packed: Uint8Array }

const pack = promisify(gzip)

/** The file or folder behind an address, or nothing when there is none inside the root folder. */
export async function findFile(folder: string, path: string): Promise<string | undefined> {
  try {
    const root = await realpath(folder)
    const file = await realpath(join(root, decodeURIComponent(path)))
    return file === root || file.startsWith(root + sep) ? file : undefined
  } catch {
    return undefined
  }
}

/** Sends files, each packed once for as long as it stays the same, and none that the browser still has. */
export function makeSender() {
  const files = new Map<string, Ready>()

  async function prepare(file: string): Promise<Ready> {
    const { ino, mtimeMs, size } = await stat(file)
    const version = `${ino} ${mtimeMs} ${size}`
    const known = files.get(file)
    if (known?.version === version) return known
    const plain = new Uint8Array(await readFile(file))
    // Made from the content: a new build asks nobody to load again what came out the same.
    const tag = `W/"${createHash('sha256').update(plain).digest('base64url')}"`
    const ready = { version, tag, plain, packed: new Uint8Array(await pack(plain)) }
    files.set(file, ready)
    return ready
  }

  return async function send(file: string, request: IncomingMessage, response: ServerResponse) {
    const { tag, plain, packed } = await prepare(file)
    response.setHeader('ETag', tag)
    response.setHeader('Vary', 'Accept-Encoding')
    if (request.headers['if-none-match']?.includes(tag)) return response.writeHead(304).end()
    response.setHeader('Content-Type', TYPES[extname(file)] ?? 'application/octet-stream')
    const small = packed.length < plain.length && /\bgzip\b/.test(String(request.headers['accept-encoding']))
    if (small) response.setHeader('Content-Encoding', 'gzip')
    const body = small ? packed : plain
    return response.writeHead(200, { 'Content-Length': body.length }).end(body)
  }
}
