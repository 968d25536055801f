import { DOMAIN } from '../settings'

/** Whether the page was served by the live site: its domain or a subdomain of it. */
export const onLiveSite = () => location.hostname === DOMAIN || location.hostname.endsWith(`.${DOMAIN}`)

const LOCAL_HOST = /^(localhost|127\.|\[?::1)/

/** A page on one's own machine: it speaks to the servers at the live site's address. */
export const isLocalCopy = () => location.protocol === 'file:' || LOCAL_HOST.test(location.hostname)

/** Whether the site account of this page is in the test area. */
export const inTestArea = () => isLocalCopy() || new URLSearchParams(location.search).get('w') === 'test'
