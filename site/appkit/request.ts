const KIT = '/appkit.js'

/** The version query of a script's own address, "" when it has none. Readable only while the script first runs. */
export const versionOf = (script: Document['currentScript']) =>
  (script instanceof HTMLScriptElement && script.src.match(/\?v=\w+/)?.[0]) || ''

/** Adds the install kit to the page, unless it is there or on its way. */
export function requestKit(version: string) {
  const address = new URL(KIT, location.href).href
  if (globalThis.TV_APP || [...document.scripts].some(script => script.src.startsWith(address))) return
  const script = document.createElement('script')
  script.src = KIT + version
  script.async = true
  document.head.append(script)
}
