// Turns drawings into SVG files. Attributes of the root element say how the game uses a picture:
//   data-ppu      units of the drawing per layout unit (default 33.75) or, in the sea, per world unit (default 100)
//   data-pivot    the pivot, as fractions of the size, from the lower left corner (default: the middle)
//   data-borders  left, bottom, right and top border of a nine-slice, in units of the drawing
//   data-scale    pixels per unit of the drawing (default 1)
//   data-mode     what happens to the transparent rim:
//                 trim   it is cut off (default)
//                 even   the same amount is cut off on opposite sides
//                 whole  it is kept (default for nine-slices)
//                 edge   it is kept, and the picture can be repeated without a seam
//                 land   like edge, but the rim at the top is cut off
//   data-group    pictures of the same group share a page (default: depends on the path)
//   data-tint     colour of the light on it; drawings that differ only in this are stored once
import { dot, line } from './pen.mjs';

const f = v => +v.toFixed(3);

// Returns the part of a drawing inside a box as an SVG file. hold: the pivot, in units of the drawing. Other options
// become the attributes above.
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

// --- More drawing functions, for icons and panels
// A filled shape. A line of the same colour rounds its corners.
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

// The shadow of an icon: hard-edged, and 4 units straight down.
const SHADOW =
  '<filter id="sh" filterUnits="userSpaceOnUse" x="-100" y="-100" width="640" height="200"><feOffset in="SourceAlpha" dy="4" result="o"/><feColorMatrix in="o" values="0 0 0 0 .23 0 0 0 0 .11 0 0 0 0 .06 0 0 0 .38 0" result="s"/><feMerge><feMergeNode in="s"/><feMergeNode in="SourceGraphic"/></feMerge></filter>';
export const shadowed = inner => `${SHADOW}<g filter="url(#sh)">${inner}</g>`;

// An icon has a grid of 100 by 100 units around 0,0, and its art fits into 88 by 88. By default it isn't trimmed, so
// that all icons have the same size.
export const icon = (inner, { shadow = true, size = 100, ...how } = {}) =>
  svg(shadow ? shadowed(inner) : inner, { x0: -size / 2, y0: -size / 2, x1: size / 2, y1: size / 2 }, { scale: 1.44, mode: 'whole', ...how });

export { dot, line };
