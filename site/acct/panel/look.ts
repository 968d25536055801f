/** Colours by name, for banners, badges and the owner's gifts. */
export const COL: Record<string, string> = {
  cyan: '#37e6ff',
  pink: '#ff4fd8',
  yellow: '#ffd23f',
  green: '#7dff8a',
  orange: '#ff8a3d',
}

/** Only colours of the table ever reach a style: a name that it doesn't know shows as yellow. */
export const colorOf = (name: unknown) => (Object.hasOwn(COL, String(name)) ? COL[String(name)] : COL.yellow)

/**
 * The base of one stack for everything the account puts on a page, close to the top of the signed
 * 32-bit range that browsers keep for z-index. The corner button takes TOP itself, the banner TOP
 * + 1, the dialog's layer TOP + 2 and the toast TOP + 3. So a banner covers a button that it
 * meets, the dialog's backdrop covers both, and a message stays readable over an open dialog. The
 * highest value in use is 2147483003, which leaves 644 below the limit of 2147483647; a base
 * nearer to it would let the sums be clamped to one value and lose their order.
 */
const TOP = 2147483000

/** The root's --tv-banner and --tv-chip tell the page how high the banner and how wide the corner button is. */
export const STYLE = `
.tv-chip, .tv-banner, .tv-layer, .tv-panel, .tv-toast {
  box-sizing: border-box; margin: 0; font-family: ui-monospace, Menlo, Consolas, 'Courier New', monospace;
  line-height: 1.4; letter-spacing: 0; text-transform: none;
}
.tv-layer *, .tv-panel * { box-sizing: border-box; font-family: inherit; letter-spacing: 0; text-transform: none }
.tv-panel form, .tv-panel nav { display: block; margin: 0; text-align: left }
.tv-coin { display: inline-block; vertical-align: -0.15em; white-space: nowrap }
.tv-coin svg { vertical-align: middle; shape-rendering: crispEdges }
.tv-coin sup { font-size: 8px; line-height: 1; opacity: 0.85; vertical-align: super }

.tv-chip {
  position: fixed; z-index: ${TOP}; display: flex; align-items: center; gap: 6px; min-height: 34px;
  max-width: min(280px, calc(100vw - 16px)); padding: 5px 9px; border: 2px solid ${COL.cyan}; border-radius: 0;
  background: #140830e0; color: #fff; font-size: 12px; font-weight: bold; cursor: pointer; box-shadow: 3px 3px 0 #000;
}
.tv-chip.tv-owner { border-color: ${COL.yellow} }
.tv-chip:hover { background: #2a1458 }
.tv-chip:active { transform: translate(2px, 2px); box-shadow: 1px 1px 0 #000 }
.tv-chip b { color: ${COL.yellow} }
.tv-chip .tv-name { overflow: hidden; text-overflow: ellipsis; white-space: nowrap }
.tv-chip[data-corner^='b'] { bottom: max(8px, env(safe-area-inset-bottom)) }
.tv-chip[data-corner^='t'] { top: calc(max(8px, env(safe-area-inset-top)) + var(--tv-banner, 0px)) }
.tv-chip[data-corner$='l'] { left: max(8px, env(safe-area-inset-left)) }
.tv-chip[data-corner$='r'] { right: max(8px, env(safe-area-inset-right)) }
/* A page keeps its title at the top: on a narrow one the button there is its face alone. */
@media (max-width: 699px) {
  .tv-chip[data-corner^='t'] { width: 42px; justify-content: center }
  .tv-chip[data-corner^='t'] > :not(.tv-face) { display: none }
}
/* It would lie over the dialog's title. */
body:has([aria-modal='true']) .tv-chip { visibility: hidden }
.tv-face { font-size: 18px; line-height: 1 }
.tv-menu-coins { margin-left: 8px; color: ${COL.yellow} }

.tv-banner {
  position: fixed; z-index: ${TOP + 1}; top: 0; left: 0; right: 0; padding: 9px 48px; border-bottom: 3px solid #000;
  color: #000; font-size: 13px; font-weight: bold; text-align: center; overflow-wrap: anywhere;
}
.tv-banner button {
  position: absolute; right: 4px; top: 50%; width: 36px; height: 36px; margin-top: -18px; padding: 0; border: 0;
  background: none; color: #000; font: bold 20px/1 monospace; cursor: pointer;
}

.tv-layer {
  position: fixed; z-index: ${TOP + 2}; inset: 0; display: flex; align-items: center; justify-content: center;
  padding: 10px; background: #05020fc8;
}
.tv-panel {
  position: relative; width: 100%; padding: 18px; border: 3px solid ${COL.cyan}; background: #140830; color: #fff;
  font-size: 14px; text-align: left; overflow-wrap: anywhere; outline: none;
}
.tv-layer .tv-panel {
  max-width: 440px; max-height: 92vh; max-height: 92dvh; overflow: auto; overscroll-behavior: contain;
  box-shadow: 8px 8px 0 #000;
}
.tv-panel h2 { margin: 0 0 12px; color: ${COL.cyan}; font-size: 18px; font-weight: bold; line-height: 1.3 }
.tv-panel h3 { margin: 20px 0 8px; color: ${COL.pink}; font-size: 14px; font-weight: bold }
.tv-panel p { margin: 0 0 10px; color: inherit; font-size: 14px }
.tv-panel .tv-small { font-size: 12px }
.tv-panel .tv-muted { color: #aab }
.tv-panel .tv-muted b { color: #fff }
.tv-panel .tv-error { color: #ff7a7a }
.tv-panel .tv-good { color: #7dff8a }
.tv-panel p:empty { display: none }
.tv-panel .tv-coins { display: flex; align-items: center; gap: 8px; font-weight: bold }
.tv-panel .tv-coins b { color: ${COL.yellow}; font-size: 26px; line-height: 1 }
.tv-panel .tv-line { margin: 0 0 6px; padding: 4px 0 4px 10px; border-left: 4px solid ${COL.cyan} }
.tv-panel .tv-line b { color: ${COL.yellow} }
.tv-panel .tv-mail { border-color: ${COL.yellow} }
.tv-badges { display: flex; flex-wrap: wrap; gap: 6px }
.tv-badge {
  display: inline-block; padding: 3px 8px; border: 2px solid #000; color: #000; font-size: 12px; font-weight: bold;
}

.tv-panel input:not([type='radio']), .tv-panel textarea {
  display: block; width: 100%; min-height: 42px; margin: 0 0 10px; padding: 9px 10px; border: 2px solid #6a55a8;
  border-radius: 0; background: #08031a; color: #fff; font-size: 16px; resize: vertical;
}
.tv-panel ::placeholder { color: #8f88ad; opacity: 1; font-size: 13px }
.tv-panel .tv-code { max-width: 400px; text-transform: uppercase }
.tv-panel .tv-code::placeholder { text-transform: none }
.tv-panel fieldset { min-width: 0; margin: 0 0 14px; padding: 0; border: 0 }
.tv-panel legend, .tv-panel .tv-question { display: block; margin: 0 0 8px; padding: 0; font-weight: bold }
.tv-row { display: flex; flex-wrap: wrap; gap: 10px; margin: 0 0 12px }
.tv-panel button:not(.tv-x), .tv-panel .tv-btn, .tv-pick span {
  display: inline-block; min-height: 40px; margin: 0; padding: 9px 14px; border: 2px solid #000; border-radius: 0;
  background: ${COL.cyan}; color: #000; font-size: 13px; font-weight: bold; line-height: 1.3; text-decoration: none;
  cursor: pointer; box-shadow: 3px 3px 0 #000;
}
.tv-panel button.tv-pink { background: ${COL.pink} }
.tv-panel .tv-btn, .tv-panel button.tv-gold { background: ${COL.yellow} }
.tv-panel button.tv-dim { background: #a7a3b8 }
.tv-panel button:not(.tv-x):hover, .tv-panel .tv-btn:hover { filter: brightness(1.15) }
.tv-panel button:not(.tv-x):active, .tv-panel .tv-btn:active { transform: translate(2px, 2px); box-shadow: 1px 1px 0 #000 }
.tv-panel[aria-busy='true'] [type='submit'] { opacity: 0.55; cursor: progress }
.tv-pick { position: relative }
.tv-pick input { position: absolute; inset: 0; opacity: 0; cursor: pointer }
.tv-pick span { background: #2a1458; color: #fff }
.tv-pick input:checked + span { background: ${COL.yellow}; color: #000 }
/* Stays in its corner while the box scrolls. */
.tv-panel .tv-x {
  position: sticky; z-index: 1; top: -10px; float: right; width: 40px; height: 40px; margin: -10px -10px 0 8px; padding: 0;
  border: 0; background: #140830; color: #fff; font: bold 24px/1 monospace; cursor: pointer;
}
.tv-panel .tv-x:hover { color: ${COL.pink} }
.tv-panel .tv-links { margin-top: 18px; padding-top: 12px; border-top: 2px solid #3a2470 }
.tv-panel .tv-links a { display: block; padding: 7px 0; color: ${COL.cyan}; font-size: 12px; font-weight: bold }
.tv-chip:focus-visible, .tv-banner button:focus-visible, .tv-panel :focus-visible,
.tv-pick input:focus-visible + span { outline: 3px solid #fff; outline-offset: 2px }

.tv-toast {
  position: fixed; z-index: ${TOP + 3}; left: 50%; bottom: 54px; width: max-content; max-width: 86%; padding: 10px 14px;
  border: 2px solid #000; background: ${COL.yellow}; color: #000; font-size: 13px; font-weight: bold; text-align: center;
  overflow-wrap: anywhere; transform: translateX(-50%); box-shadow: 4px 4px 0 #000; pointer-events: none;
}
@media (prefers-reduced-motion: no-preference) {
  .tv-layer { animation: tv-fade 0.12s }
  .tv-layer .tv-panel { animation: tv-rise 0.16s steps(4) }
  .tv-toast { animation: tv-rise 0.16s steps(4), tv-fade 0.2s calc(var(--stay) - 0.2s) reverse forwards }
}
@keyframes tv-fade { from { opacity: 0 } }
@keyframes tv-rise { from { translate: 0 16px; opacity: 0 } }
`
