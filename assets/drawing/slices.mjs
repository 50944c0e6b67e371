// Nine-slices: panels, buttons, frames. Rim, lip and nails lie in corners and edges, the middle is flat.
// All lengths are pixels of a screen 1080 wide; a layout unit is 33.75 of them.
import { line } from './pen.mjs';
import { at, box, dot, soft, svg } from './svg.mjs';

const INK = '#3A1B10', MIDDLE = 8, AIR = 2;

// borders: left, bottom, right, top. paint gets a function that fills a round rectangle given its distances from the
// left, top, right and bottom edge, and the size of the whole.
function slice([left, bottom, right, top], paint, how = {}) {
  const w = left + MIDDLE + right, h = top + MIDDLE + bottom;
  const fill = (l, t, r, b, radius, colour, more = '') => box(l, t, w - l - r, h - t - b, radius, colour, more);
  return svg(paint(fill, w, h), { x0: 0, y0: 0, x1: w, y1: h }, { borders: [left, bottom, right, top], ppu: 33.75, mode: 'whole', ...how });
}
const rim = (l, t, r, b, w, h, radius, colour, thick, more = '') =>
  box(l + thick / 2, t + thick / 2, w - l - r - thick, h - t - b - thick, radius - thick / 2, 'none', `stroke="${colour}" stroke-width="${thick}" ${more}`);

// A slab with a lip below and a crescent of light on top. It hangs 5 beside and 8 below the control it belongs to.
// A pressed one has sunk onto its lip.
const button = (face, lip, light, { pressed = false, radius = 22, ink = .28, drop = 9 } = {}) =>
  slice([radius + 8, radius + 8 + drop, radius + 8, radius + 8], fill => {
    const sunk = pressed ? drop - 3 : 0;
    return fill(5, AIR + 4, 5, 4, radius, INK, `opacity="${ink}"`) + fill(5, AIR + sunk, 5, 8, radius, lip) +
      fill(5, AIR + sunk, 5, 8 + drop - sunk, radius, light) + fill(5, AIR + 6 + sunk * .7, 5, 8 + drop - sunk, radius, face);
  });
const both = (name, face, lip, light, more) => ({
  [name]: () => button(face, lip, light, more),
  [`${name}Pressed`]: () => button(face, lip, light, { ...more, pressed: true }),
});

// A flat sheet with a thin shade below and, if wanted, a rim of light inside.
const sheet = (colour, shade, { radius = 22, light, lip = 5, opacity = 1 } = {}) =>
  slice([radius + 5, radius + 5 + lip, radius + 5, radius + 5], (fill, w, h) =>
    `<g opacity="${opacity}">${shade ? fill(AIR, AIR, AIR, AIR, radius, shade) : ''}${fill(AIR, AIR, AIR, AIR + (shade ? lip : 0), radius, colour)}` +
    `${light ? rim(AIR + 3, AIR + 3, AIR + 3, AIR + 3 + lip, w, h, radius - 3, light, 4) : ''}</g>`);

// Frosted glass over the sea.
const glass = (fillOpacity, rimOpacity, colour = '#0E3158', radius = 16) =>
  slice([radius + 5, radius + 5, radius + 5, radius + 5], (fill, w, h) =>
    fill(AIR, AIR, AIR, AIR, radius, colour, `fill-opacity="${fillOpacity}"`) +
    (rimOpacity ? rim(AIR, AIR, AIR, AIR, w, h, radius, '#fff', 4, `stroke-opacity="${rimOpacity}"`) : ''));

// Things that take their colour from whoever uses them are light and neutral.
const pill = (face, { light, shade, radius = 15 } = {}) =>
  slice([radius + 2, radius + 2, radius + 2, radius + 2], fill =>
    fill(AIR, AIR, AIR, AIR, radius, shade ?? face) + fill(AIR, AIR, AIR, AIR + (shade ? 4 : 0), radius, face) +
    (light ? fill(AIR + 7, AIR + 4, AIR + 7, 19, 3, light) : ''));

const fadeIn = (stops, x2, y2) =>
  `<defs><linearGradient id="g" x1="0" y1="0" x2="${x2}" y2="${y2}">${stops.map(([o, c, a]) => `<stop offset="${o}" stop-color="${c}" stop-opacity="${a}"/>`).join('')}</linearGradient></defs>`;

const WOOD = ['#B9703A', '#7A3F1E', '#E0A465'], PAPER = '#FBEFD0', PAPER_SHADE = '#E3C48D', TAN = '#D6B67B', TAN_SHADE = '#A97F49', TAN_LIGHT = '#E9D3A4';
const nail = (x, y) => dot(x, y + 3, 8, WOOD[1]) + dot(x, y, 8, '#FFD98A');

const RARITY = { 1: ['#D6B67B', '#A97F49', '#E9D3A4'], 2: ['#8FC3E8', '#4F86B8', '#C4E4F8'], 3: ['#9BD48A', '#5C9E4E', '#CDEFC0'], 4: ['#D9A6EE', '#9A62BC', '#F0D2FB'], 5: ['#FFD56B', '#D1922A', '#FFEDB0'] };

const window_ = () => slice([60, 68, 60, 60], (fill, w, h) =>
  fill(AIR, 10, AIR, AIR, 46, INK, 'opacity=".4"') + fill(AIR, AIR, AIR, 8, 46, WOOD[1]) + fill(AIR, AIR, AIR, 21, 46, WOOD[0]) +
  rim(AIR + 2, AIR + 2, AIR + 2, 23, w, h, 44, WOOD[2], 6) +
  [25, w - 25].map(x => nail(x, 25) + nail(x, h - 44)).join(''));

// The paper let into a window.
const hole = () => slice([42, 42, 42, 50], fill =>
  fill(AIR, AIR, AIR, AIR, 35, '#8A4B26') + fill(7, 7, 7, 7, 30, PAPER_SHADE) + fill(7, 15, 7, 7, 30, PAPER));

const title = () => slice([92, 50, 92, 50], (fill, w, h) => {
  const tail = soft(`M10,${h - 108} H100 V${h - 10} H10 L36,${h - 60}Z`, '#E2574B', 8) + soft(`M54,${h - 108} H100 V${h - 10} H54Z`, '#A8323A', 8);
  return `<g>${tail}</g><g transform="translate(${w} 0) scale(-1 1)">${tail}</g>` + fill(50, 10, 50, 4, 30, INK, 'opacity=".35"') +
    fill(50, AIR, 50, 8, 30, '#3F1D0E') + fill(50, AIR, 50, 18, 30, '#6B3519') + rim(56, AIR + 6, 56, 24, w, h, 24, '#94552D', 5);
});

export const SLICES = {
  Background: {
    ...both('Slice9Button1', '#FFAE2B', '#C8671A', '#FFD166'),
    ...both('Slice9Button2', '#F2564B', '#A92B30', '#FF8E7E'),
    ...both('Slice9Button3', '#63C43F', '#37822C', '#A2E86B'),
    Slice9ButtonDisabled: () => button('#CDBFA6', '#94856B', '#DFD4C0'),
    Slice9Background: () => sheet('#FFF9E9', '#DCC79A', { radius: 18, lip: 4 }),
    Slice9Panel: () => sheet(TAN, TAN_SHADE, { radius: 24, lip: 8 }),
    Slice9PanelInsert: () => slice([26, 26, 26, 30], fill => fill(AIR, AIR, AIR, AIR, 22, PAPER_SHADE) + fill(AIR, 8, AIR, AIR, 20, '#F3E0B4'), { group: 'mask-panel' }),
    Slice9Viewport: () => slice([22, 22, 22, 22], fill => fill(AIR, AIR, AIR, AIR, 18, '#F6E6C0'), { group: 'mask-viewport' }),
    Slice9Popup: () => sheet(PAPER, PAPER_SHADE, { radius: 30, lip: 8 }),
    Slice9PopupInsert: () => sheet(TAN, TAN_SHADE, { radius: 24, lip: 8, light: TAN_LIGHT }),
    Slice9WindowContent: hole,
    Slice9MeterBase: () => pill('#FFFFFF'),
    Slice9MeterFill: () => pill('#EAEAEA', { light: '#FFFFFF', shade: '#C9C9C9', radius: 13 }),
    Slice9SliderIndicator: () => button('#FFAE2B', '#C8671A', '#FFD166', { radius: 18, drop: 7 }),
  },
  Slice9: { Slice9WindowFrame: window_, Slice9WindowContentHole: hole, Slice9WindowFrameTitle: title },
};

export function slices(drawings) {
  for (const [folder, all] of Object.entries(SLICES)) for (const [name, draw] of Object.entries(all)) drawings.push([`${folder}/${name}`, draw()]);
}
