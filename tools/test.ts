import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { findChromium } from './browser'

/** Prints what a check has to say only when it fails; vitest speaks for itself. */
function run(name: string, args: string[], quiet: boolean): Promise<boolean> {
  return new Promise(resolve => {
    const program = join('node_modules/.bin', name)
    const child = spawn(program, args, {
      stdio: ['ignore', quiet ? 'pipe' : 'inherit', quiet ? 'pipe' : 'inherit'],
      shell: process.platform === 'win32',
    })
    let said = ''
    for (const stream of [child.stdout, child.stderr]) stream?.on('data', chunk => (said += chunk))
    child.on('close', code => {
      if (quiet) console.log(code ? `${name}:\n${said}` : `${name}: fine`)
      resolve(code === 0)
    })
  })
}

const filters = process.argv.slice(2)
process.env.CHROMIUM = findChromium()
const runs = [run('vitest', ['run', ...filters], false)]
if (!filters.length) {
  runs.push(run('tsc', ['--noEmit', '-p', '.'], true), run('biome', ['check', '--error-on-warnings', '.'], true))
}
const sound = (await Promise.all(runs)).every(Boolean)
process.exit(sound ? 0 : 1)
