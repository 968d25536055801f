import { DOMAIN } from '../settings'

/** Whether the page was served by the live site: its domain or a subdomain of it. */
export const onLiveSite = () => location.hostname === DOMAIN || location.hostname.endsWith(`.${DOMAIN}`)
