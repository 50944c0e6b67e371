// From what the pen drew to a file the game can show. The SVG's root element says how:
//   data-ppu      units of the drawing in one unit of the game (33.75 on screens, 100 in the sea)
//   data-pivot    where it is held, as fractions from its lower left corner; else the middle
//   data-borders  left, bottom, right and top of a nine-slice, in units of the drawing
//   data-scale    pixels a unit of the drawing; else 1
//   data-mode     trim: cut the clear rim off (usual) · even: as much on opposite sides · whole: keep it · edge: it may repeat
//                 land: it may repeat, and is cut off above
//   data-group    whose page it shares; else what its path says
//   data-tint     the light it is seen in; drawings that differ in nothing else take the space of one
import { dot, line } from './pen.mjs';

const f = v => +v.toFixed(3);

// box: what of the drawing is seen; hold: the point it is held at.
export function svg(inner, { x0, y0, x1, y1 }, { hold, ...how } = {}) {
  const w = x1 - x0,
    h = y1 - y0;
  if (hold) how.pivot = [(hold[0] - x0) / w, (y1 - hold[1]) / h].map(f).join(' ');
  const data = Object.entries(how)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => ` data-${name}="${Array.isArray(value) ? value.map(f).join(' ') : typeof value == 'number' ? f(value) : value}"`)
    .join('');
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${f(w)}" height="${f(h)}" viewBox="${f(x0)} ${f(y0)} ${f(w)} ${f(h)}"${data}>${inner}</svg>`;
}

// --- What icons and panels need besides the pen.
// A filled shape whose corners are rounded by a line of its own colour.
export const soft = (d, fill, round = 0, more = '') =>
  `<path d="${d}" fill="${fill}" ${round ? `stroke="${fill}" stroke-width="${round}" stroke-linejoin="round"` : ''} ${more}/>`;
export const box = (x, y, w, h, r, fill, more = '') =>
  `<rect x="${f(x)}" y="${f(y)}" width="${f(w)}" height="${f(h)}" rx="${f(r)}" fill="${fill}" ${more}/>`;
export const ring = (x, y, r, colour, w, more = '') =>
  `<circle cx="${f(x)}" cy="${f(y)}" r="${f(r)}" fill="none" stroke="${colour}" stroke-width="${w}" ${more}/>`;
export const at = ([x, y, scale = 1, turn = 0], inner) => `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${inner}</g>`;
export const flip = inner => `<g transform="scale(-1 1)">${inner}</g>`;
export const fade = (opacity, inner) => `<g opacity="${opacity}">${inner}</g>`;
let clips = 0;
export const clip = (shape, inner) => `<clipPath id="k${++clips}">${shape}</clipPath><g clip-path="url(#k${clips})">${inner}</g>`;
export const starPath = (points, r, inner, turn = 0) =>
  'M' +
  Array.from({ length: points * 2 }, (_, i) => {
    const a = (i * Math.PI) / points + (turn * Math.PI) / 180,
      k = i % 2 ? inner : r;
    return `${f(Math.sin(a) * k)},${f(-Math.cos(a) * k)}`;
  }).join(' L') +
  'Z';

// The one hard shadow of an icon: 4 straight down.
const SHADOW =
  '<filter id="sh" filterUnits="userSpaceOnUse" x="-100" y="-100" width="640" height="200"><feOffset in="SourceAlpha" dy="4" result="o"/><feColorMatrix in="o" values="0 0 0 0 .23 0 0 0 0 .11 0 0 0 0 .06 0 0 0 .38 0" result="s"/><feMerge><feMergeNode in="s"/><feMergeNode in="SourceGraphic"/></feMerge></filter>';
export const shadowed = inner => `${SHADOW}<g filter="url(#sh)">${inner}</g>`;

// An icon stands on a grid of 100 by 100 around 0,0, its art within 88; it keeps the whole grid, so that icons match.
export const icon = (inner, { shadow = true, size = 100, ...how } = {}) =>
  svg(shadow ? shadowed(inner) : inner, { x0: -size / 2, y0: -size / 2, x1: size / 2, y1: size / 2 }, { scale: 1.44, mode: 'whole', ...how });

export { dot, line };
