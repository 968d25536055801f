import type { Corner, PageTag } from '../api'

const CORNERS: Corner[] = ['bl', 'br', 'tl', 'tr']

/** The page's wishes; a tag that can't be found has none. */
export function readTag(script: { dataset: DOMStringMap } | null): PageTag {
  const { game, page, corner, chip } = script?.dataset ?? {}
  return {
    game: game || 'site',
    accountPage: page === '1',
    corner: CORNERS.find(known => known === corner) ?? 'bl',
    chip: chip !== '0',
  }
}
