import { spawnSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join, resolve } from 'node:path'
import { type Browser, chromium } from 'playwright-core'

/** The first one has no windows and takes half the time. */
const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]

function onPath(names: string[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names
    .flatMap(name => folders.map(folder => join(folder, name)))
    .find(file => {
      try {
        accessSync(file, constants.X_OK)
        return true
      } catch {
        return false
      }
    })
}

/** Debian's packages, where this process may install them. */
function installChromium(): string | undefined {
  if (!onPath(['apt-get']) || process.getuid?.() !== 0) return undefined
  console.log('Installing Chromium …')
  const apt = (...args: string[]) =>
    spawnSync('apt-get', args, {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  apt('update', '-qq')
  apt('install', '-y', '-qq', '--no-install-recommends', NAMES[0], 'fonts-noto-color-emoji', 'fonts-dejavu-core')
  return onPath(NAMES)
}

/** The path of a Chromium: the one that CHROMIUM names, one on PATH, or one installed now. */
export function findChromium(): string {
  const found = process.env.CHROMIUM || onPath(NAMES) || installChromium()
  if (found) return found
  throw new Error('No Chromium found: install Chromium or Chrome, or set CHROMIUM to the path of its program.')
}

export function launch(): Promise<Browser> {
  return chromium.launch({
    executablePath: findChromium(),
    // Linux only: the same text gives the same pixels every time.
    env: { ...process.env, FONTCONFIG_FILE: resolve('tools/fonts.conf') },
    args: [
      '--disable-gpu',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      // A browser with windows else prepares its address bar for every visitor: more work than the arcade's page.
      '--disable-features=WebUIOmniboxPopup,WebUIOmniboxAimPopup',
    ],
  })
}
