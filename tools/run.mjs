// Runs one of the project's tools: installs the packages when they are missing or out of date, then bundles
// tools/<name>.ts and starts it. The only file here that a bare Node can read by itself.
import { spawnSync } from 'node:child_process'
import { copyFileSync, existsSync, readFileSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'

const root = dirname(dirname(fileURLToPath(import.meta.url)))
process.chdir(root)

/** The lock file as it was when the packages were last installed. */
const INSTALLED = 'node_modules/.installed-lock.json'

function packagesAreCurrent() {
  return existsSync(INSTALLED) && readFileSync(INSTALLED, 'utf8') === readFileSync('package-lock.json', 'utf8')
}

if (!packagesAreCurrent()) {
  console.log('Installing packages …')
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (status !== 0) {
    console.error('The packages could not be installed. Check the connection and run the command again.')
    process.exit(1)
  }
  copyFileSync('package-lock.json', INSTALLED)
}

const [name, ...args] = process.argv.slice(2)
const { build } = await import('esbuild')
// A file of its own for every run: several may work side by side.
const outfile = join(root, 'node_modules/.tools', `${name}-${process.pid}.mjs`)
process.on('exit', () => rmSync(outfile, { force: true }))
await build({
  entryPoints: [`tools/${name}.ts`],
  outfile,
  bundle: true,
  packages: 'external',
  platform: 'node',
  format: 'esm',
  target: 'node20',
  sourcemap: 'inline',
  logLevel: 'warning',
})
process.argv = [process.argv[0], outfile, ...args]
await import(pathToFileURL(outfile).href)
