/** The lock watch for pages that don't carry the account. */

import { requestKit, versionOf } from '../appkit/request'
import { startLockWatch } from './watch'

const version = versionOf(document.currentScript)
if (startLockWatch() && !globalThis.TV) requestKit(version)
