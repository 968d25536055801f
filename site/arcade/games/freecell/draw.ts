/*
 * Paints what lies under the cards: felt between two strips of wood, then the marked slots for
 * cells, foundations and empty columns.
 */
import type { Env } from '../../contract'
import { upright } from '../../kit/basics/draw'
import { SUITS } from '../../kit/cards/deck'
import { AS_TEXT, type CardDrawer } from '../../kit/cards/glyph'
import type { Ui } from '../../kit/table/panel'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { BAR, CELLS, COLS, FOUND, RAIL, spot } from './places'
import type { Piles, Place } from './rules'

const SHADE = 12

export function drawFelt({ W, H }: Env, ui: Ui) {
  ui.blit('felt', 0, 0, W, H, c => {
    feltTexture(c, 0, 0, W, H, '#17604f')
    // The clip keeps the grain to the strips above `RAIL` and below `BAR`; it has to be undone
    // before the shadow, which falls on the felt between them.
    c.save()
    c.beginPath()
    c.rect(0, 0, W, RAIL)
    c.rect(0, BAR, W, H - BAR)
    c.clip()
    woodGrain(c, 0, 0, W, H, '#5b3a20', 3)
    c.restore()
    // Light on the edges of the wood, and the rail's shadow on the felt.
    c.fillStyle = 'rgba(255,220,160,0.28)'
    c.fillRect(0, RAIL - 2, W, 1.5)
    c.fillRect(0, BAR, W, 1.5)
    c.fillStyle = upright(c, RAIL, RAIL + SHADE, 'rgba(0,0,0,0.5)', 'rgba(0,0,0,0)')
    c.fillRect(0, RAIL, W, SHADE)
  })
}

/** The empty places; those that `lit` names may take the cards in hand. */
export function drawPlaces(art: CardDrawer, { cols }: Piles, lit: (place: Place) => boolean) {
  const slot = (place: Place, label: string, size?: number) => {
    const { x, y } = spot(place)
    art.slot(x, y, label, { lit: lit(place), size })
  }
  // Cells and foundations get their slots even when filled, so cards must be drawn afterwards; a
  // column gets one only when empty.
  for (const place of CELLS) slot(place, 'FREE', 15)
  for (const place of FOUND) slot(place, SUITS[place.i] + AS_TEXT, 40)
  for (const place of COLS) if (!cols[place.i].length) slot(place, '')
}
