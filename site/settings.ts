/**
 * What a deployment changes. Each value can be given at build time through the environment variable named beside it;
 * without one, the value written here holds.
 */

/** Where the live site answers, without a slash at the end. SITE_ORIGIN */
export const ORIGIN: string = process.env.SITE_ORIGIN || 'https://tovimar.example'

/** The live site's domain; the install kit and the lock watch act on it and on its subdomains only. SITE_DOMAIN */
export const DOMAIN: string = process.env.SITE_DOMAIN || new URL(ORIGIN).hostname

/** The account that has the owner's rights, in lower case. SITE_OWNER */
export const OWNER: string = (process.env.SITE_OWNER || 'tesmar7030').toLowerCase()

/** How the owner is named on the page. SITE_OWNER_NAME */
export const OWNER_NAME: string = process.env.SITE_OWNER_NAME || 'Tesmar'
