import { cpSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, watch, writeFileSync } from 'node:fs'
// Slashes everywhere, on Windows too: paths are compared here, and name the scripts.
import { dirname, join, relative } from 'node:path/posix'
import { type BuildOptions, build } from 'esbuild'

/** The environment variables that site/settings.ts reads, and that {{NAME}} in a page or a JSON file stands for. */
const SETTINGS = ['SITE_ORIGIN', 'SITE_DOMAIN', 'SITE_OWNER', 'SITE_OWNER_NAME'] as const
export type Settings = Partial<Record<(typeof SETTINGS)[number], string>>

const SOURCE = 'site'
const TEXT = /\.(html|json|txt|webmanifest)$/

function filesBelow(folder: string): string[] {
  return readdirSync(folder, { withFileTypes: true }).flatMap(entry => {
    const path = join(folder, entry.name)
    return entry.isDirectory() ? filesBelow(path) : [path]
  })
}

/**
 * Every folder with an index.ts becomes one script with the folder's name, unless it lies inside such a folder; a
 * style.css takes in what it imports.
 */
function entriesOf(files: string[]): Record<string, string> {
  const rooms = files.filter(file => file.endsWith('/index.ts')).map(dirname)
  const inner = (folder: string) => rooms.some(room => folder.startsWith(`${room}/`))
  const scripts = rooms.filter(room => !inner(room)).map(room => [relative(SOURCE, room), `${room}/index.ts`])
  const styles = files
    .filter(file => file.endsWith('/style.css'))
    .map(file => [relative(SOURCE, file).slice(0, -4), file])
  return Object.fromEntries([...scripts, ...styles])
}

function options(files: string[], out: string, settings: Settings): BuildOptions {
  const define = Object.fromEntries(
    SETTINGS.map(name => [`process.env.${name}`, JSON.stringify(settings[name] ?? process.env[name] ?? '')]),
  )
  return {
    entryPoints: entriesOf(files),
    outdir: out,
    bundle: true,
    minify: true,
    format: 'iife',
    target: 'es2020',
    charset: 'utf8',
    define,
    logLevel: 'warning',
  }
}

/** Pages, styles, pictures: copied, with the settings written into the text files. */
async function copyStatics(files: string[], out: string, settings: Settings) {
  const { outputFiles } = await build({
    ...options([], out, settings),
    entryPoints: [join(SOURCE, 'settings.ts')],
    format: 'esm',
    write: false,
  })
  const values = await import(`data:text/javascript,${encodeURIComponent(outputFiles[0].text)}`)
  for (const file of files.filter(name => !/\.(ts|css)$/.test(name))) {
    const target = join(out, relative(SOURCE, file))
    mkdirSync(dirname(target), { recursive: true })
    if (TEXT.test(file)) {
      const text = readFileSync(file, 'utf8')
      writeFileSync(
        target,
        text.replace(/\{\{(\w+)\}\}/g, (whole, name) => values[name] ?? whole),
      )
    } else cpSync(file, target)
  }
}

/** Writes the site as it is deployed; with `keep`, only what comes from these files. `minify: false` helps to debug. */
export async function buildSite(
  out: string,
  settings: Settings = {},
  { keep = (_file: string): boolean => true, minify = true } = {},
) {
  const files = filesBelow(SOURCE).filter(keep)
  rmSync(out, { recursive: true, force: true })
  const built = { ...options(files, out, settings), minify }
  await Promise.all([build(built), copyStatics(files, out, settings)])
  return { scripts: Object.keys(built.entryPoints as Record<string, string>).length }
}

/** Builds now and whenever a source changes; the pages of the last good build stay until the next one is whole. */
export async function watchSite(out: string, settings: Settings, built: () => void) {
  const next = `${out}.next`
  let building = false
  let changed = false
  async function rebuild() {
    changed = true
    if (building) return
    building = true
    while (changed) {
      changed = false
      try {
        await buildSite(next, settings)
        rmSync(out, { recursive: true, force: true })
        renameSync(next, out)
        built()
      } catch (error) {
        console.error((error as Error).message.split('\n')[0])
      }
    }
    building = false
  }
  let pause: NodeJS.Timeout
  watch(SOURCE, { recursive: true }, () => {
    // An editor saves in several steps.
    clearTimeout(pause)
    pause = setTimeout(rebuild, 50)
  })
  await rebuild()
}
