import { DOMAIN } from '../settings'

/** Whether the page was served by the live site: its domain or a subdomain of it. */
export const onLiveSite = () => location.hostname === DOMAIN || location.hostname.endsWith(`.${DOMAIN}`)

const LOCAL_HOST = /^(localhost|127\.|\[?::1)/

/** A page on one's own machine: it speaks to the live site's servers, in the site account's test area. */
export const isLocalCopy = () => location.protocol === 'file:' || LOCAL_HOST.test(location.hostname)
