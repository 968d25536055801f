/** Makes a game's page installable as an app with an icon of its own that plays without a connection. */

import { onLiveSite } from '../lib/live-site'
import type { AppKit, InstallOffer } from './api'
import { makeInstallBox } from './box'

/**
 * The games that have app files, by folder, with the name under the app's icon. The files are the folder's
 * manifest.json, icon-180.png and the offline worker sw.js.
 */
const APPS: Record<string, string> = {
  arcade: 'TV Arcade',
}

const THEME = '#140c2a'

function start() {
  const game = location.pathname.match(/^\/([^/]+)\//)?.[1] ?? ''
  const { userAgent, platform, maxTouchPoints } = navigator
  const kit: AppKit = {
    game,
    offer: null,
    installed:
      matchMedia('(display-mode: standalone)').matches ||
      (navigator as Navigator & { standalone?: boolean }).standalone === true,
    // An iPad calls itself a Mac, but no Mac has a touch screen.
    ios: /iPad|iPhone|iPod/.test(userAgent) || (platform === 'MacIntel' && maxTouchPoints > 1),
    android: /Android/.test(userAgent),
    fns: [],
    onChange: fn => {
      kit.fns.push(fn)
    },
    async install() {
      const { offer } = kit
      if (!offer) return false
      kit.offer = null
      let accepted = false
      try {
        await offer.prompt()
        accepted = (await offer.userChoice).outcome === 'accepted'
      } catch {}
      tell()
      return accepted
    },
  }
  const tell = () => {
    for (const fn of kit.fns) {
      try {
        fn(kit)
      } catch {}
    }
  }
  globalThis.TV_APP = kit

  const box = makeInstallBox(kit)
  const boxWanted = new URLSearchParams(location.search).get('install') === '1' && !kit.installed
  addEventListener('beforeinstallprompt', e => {
    e.preventDefault()
    kit.offer = e as InstallOffer
    tell()
    if (boxWanted && document.body) box.show()
  })
  addEventListener('appinstalled', () => {
    kit.installed = true
    kit.offer = null
    tell()
    box.remove()
  })

  if (Object.hasOwn(APPS, game) && !document.querySelector('link[rel="manifest"]')) linkApp(`/${game}/`, APPS[game])
  if (boxWanted) whenParsed(() => setTimeout(box.show, 600))
}

function linkApp(base: string, name: string) {
  const link = (rel: string, href: string) =>
    document.head.append(Object.assign(document.createElement('link'), { rel, href }))
  const meta = (name: string, content: string) =>
    document.head.append(Object.assign(document.createElement('meta'), { name, content }))

  link('manifest', `${base}manifest.json`)
  for (const icon of document.querySelectorAll('link[rel="apple-touch-icon"]')) icon.remove()
  link('apple-touch-icon', `${base}icon-180.png`)
  meta('apple-mobile-web-app-capable', 'yes')
  meta('mobile-web-app-capable', 'yes')
  meta('apple-mobile-web-app-status-bar-style', 'black-translucent')
  meta('apple-mobile-web-app-title', name)
  if (!document.querySelector('meta[name="theme-color"]')) meta('theme-color', THEME)

  if (!('serviceWorker' in navigator)) return
  const register = () => navigator.serviceWorker.register(`${base}sw.js`, { scope: base }).catch(() => {})
  if (document.readyState === 'complete') register()
  else addEventListener('load', register)
}

function whenParsed(run: () => void) {
  if (document.body) run()
  else document.addEventListener('DOMContentLoaded', run)
}

if (!globalThis.TV_APP && onLiveSite()) start()
