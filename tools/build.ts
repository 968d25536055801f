/*
 * Builds the site into dist and prints the script count and time.
 */
import { buildSite } from './site'

const started = performance.now()
const { scripts } = await buildSite('dist')
console.log(`dist/: ${scripts} scripts in ${Math.round(performance.now() - started)} ms`)
