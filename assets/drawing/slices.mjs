// Nine-slices for panels, buttons and frames. Rims, lips and nails are in the corners and edges; the middle is plain,
// because it is stretched.
// All lengths are in pixels of a screen 1080 wide. A layout unit has 33.75 of them.
import { COAST, MARGINS, SEABED, coast, margins, seabed } from './prints.mjs';
import { BAIT_STALL, COUNTER_VIEW, EMPTY_STALL, HARBOUR, POWER_STALL, baitStall, counterView, emptyStall, harbour, powerStall } from './stall.mjs';
import { box, clip, dot, soft, starPath, svg } from './svg.mjs';

const INK = '#3A1B10',
  MIDDLE = 4,
  AIR = 2,
  // Prints are pale, so half the resolution is enough. It takes a quarter of the memory.
  PRINT_SCALE = .5;

// Draws a nine-slice with borders of these widths. paint(fill, w, h) receives the size of the whole, and a function
// that fills a rounded rectangle, given its distances from the left, top, right and bottom edge.
function slice([left, bottom, right, top], paint, how = {}) {
  const w = left + MIDDLE + right,
    h = top + MIDDLE + bottom;
  const fill = (l, t, r, b, radius, colour, more = '') => box(l, t, w - l - r, h - t - b, radius, colour, more);
  return svg(paint(fill, w, h), { x0: 0, y0: 0, x1: w, y1: h }, { borders: [left, bottom, right, top], ppu: 33.75, mode: 'whole', ...how });
}
const rim = (l, t, r, b, w, h, radius, colour, thick, more = '') =>
  box(
    l + thick / 2,
    t + thick / 2,
    w - l - r - thick,
    h - t - b - thick,
    radius - thick / 2,
    'none',
    `stroke="${colour}" stroke-width="${thick}" ${more}`,
  );

// A button: a slab with a lip at the bottom and a crescent of light at the top. It extends 5 pixels beyond the sides of
// its control, and 8 below it. A pressed button has moved down onto its lip.
const button = (face, lip, light, { pressed = false, radius = 22, ink = .28, drop = 9 } = {}) =>
  slice([radius + 8, radius + 8 + drop, radius + 8, radius + 8], fill => {
    const sunk = pressed ? drop - 3 : 0;
    return (
      fill(5, AIR + 4 + sunk, 5, 4, radius, INK, `opacity="${ink}"`) +
      fill(5, AIR + sunk, 5, 8, radius, lip) +
      fill(5, AIR + sunk, 5, 8 + drop - sunk, radius, light) +
      fill(5, AIR + 6 + sunk * .7, 5, 8 + drop - sunk, radius, face)
    );
  });
const both = (name, face, lip, light, more) => ({
  [name]: () => button(face, lip, light, more),
  [`${name}Pressed`]: () => button(face, lip, light, { ...more, pressed: true }),
});

// A flat sheet. `shade` is the colour of a thin edge at the bottom, `light` that of a rim inside. Both are optional.
const sheet = (colour, shade, { radius = 22, light, lip = 5, opacity = 1 } = {}) =>
  slice(
    [radius + 5, radius + 5 + lip, radius + 5, radius + 5],
    (fill, w, h) =>
      `<g opacity="${opacity}">${shade ? fill(AIR, AIR, AIR, AIR, radius, shade) : ''}${fill(AIR, AIR, AIR, AIR + (shade ? lip : 0), radius, colour)}` +
      `${light ? rim(AIR + 3, AIR + 3, AIR + 3, AIR + 3 + lip, w, h, radius - 3, light, 4) : ''}</g>`,
  );

// A translucent pane, like frosted glass
const glass = (fillOpacity, rimOpacity, colour = '#0E3158', radius = 16) =>
  slice(
    [radius + 5, radius + 5, radius + 5, radius + 5],
    (fill, w, h) =>
      fill(AIR, AIR, AIR, AIR, radius, colour, `fill-opacity="${fillOpacity}"`) +
      (rimOpacity ? rim(AIR, AIR, AIR, AIR, w, h, radius, '#fff', 4, `stroke-opacity="${rimOpacity}"`) : ''),
  );

// A rounded bar. Those that the game tints, such as meters, are drawn in white and light grey.
const pill = (face, { light, shade, radius = 15 } = {}) =>
  slice(
    [radius + 2, radius + 2, radius + 2, radius + 2],
    (fill, w) =>
      fill(AIR, AIR, AIR, AIR, radius, shade ?? face) +
      fill(AIR, AIR, AIR, AIR + (shade ? 4 : 0), radius, face) +
      (light ? box(9, 6, w - 18, 6, 3, light) : ''),
  );

// The base of a meter: a hollow bar, with a shadow at the upper edge
const hollow = () => slice([17, 17, 17, 17], fill => fill(AIR, AIR, AIR, AIR, 15, '#A8A8A8') + fill(AIR, AIR + 5, AIR, AIR, 13, '#FFFFFF'));

const fadeIn = (stops, x2, y2) =>
  `<defs><linearGradient id="g" x1="0" y1="0" x2="${x2}" y2="${y2}">${stops.map(([o, c, a]) => `<stop offset="${o}" stop-color="${c}" stop-opacity="${a}"/>`).join('')}</linearGradient></defs>`;

const WOOD = ['#B9703A', '#7A3F1E', '#E0A465'],
  PAPER = '#FBEFD0',
  PAPER_SHADE = '#E3C48D',
  TAN = '#D6B67B',
  TAN_SHADE = '#A97F49',
  TAN_LIGHT = '#E9D3A4';
const nail = (x, y) => dot(x, y + 3, 8, WOOD[1]) + dot(x, y, 8, '#FFD98A');

const RARITY = {
  1: ['#D6B67B', '#A97F49', '#E9D3A4'],
  2: ['#8FC3E8', '#4F86B8', '#C4E4F8'],
  3: ['#9BD48A', '#5C9E4E', '#CDEFC0'],
  4: ['#D9A6EE', '#9A62BC', '#F0D2FB'],
  5: ['#FFD56B', '#D1922A', '#FFEDB0'],
};

const window_ = () =>
  slice(
    [60, 68, 60, 60],
    (fill, w, h) =>
      fill(AIR, 10, AIR, AIR, 46, INK, 'opacity=".4"') +
      fill(AIR, AIR, AIR, 8, 46, WOOD[1]) +
      fill(AIR, AIR, AIR, 21, 46, WOOD[0]) +
      rim(AIR + 2, AIR + 2, AIR + 2, 23, w, h, 44, WOOD[2], 6) +
      [25, w - 25].map(x => nail(x, 25) + nail(x, h - 44)).join(''),
  );

// The sheet of paper inside a window. A print on it fills its lower corners.
const hole = print =>
  slice(
    print ? [COAST.left, COAST.high, COAST.right, 50] : [42, 42, 42, 50],
    (fill, w, h) => {
      const page = fill(7, 15, 7, 7, 30, PAPER);
      return fill(AIR, AIR, AIR, AIR, 35, '#8A4B26') + fill(7, 7, 7, 7, 30, PAPER_SHADE) + page + (print ? clip(page, print(w, h)) : '');
    },
    { scale: print && PRINT_SCALE },
  );

const insert = (group, print, { left, high, right, top = 30 } = { left: 26, high: 26, right: 26 }, scale = print && PRINT_SCALE) =>
  slice(
    [left, high, right, top],
    (fill, w, h) => {
      const page = fill(AIR, 8, AIR, AIR, 20, '#F3E0B4');
      return fill(AIR, AIR, AIR, AIR, 22, PAPER_SHADE) + page + (print ? clip(page, print(w, h)) : '');
    },
    { group, scale },
  );

const darkPlate = (fill, w, h, side) =>
  fill(side, 10, side, 4, 30, INK, 'opacity=".35"') +
  fill(side, AIR, side, 8, 30, '#3F1D0E') +
  fill(side, AIR, side, 18, 30, '#6B3519') +
  rim(side + 6, AIR + 6, side + 6, 24, w, h, 24, '#94552D', 5);
const title = () =>
  slice(
    [92, 74, 92, 70], // as high as a popup's title, so that the tails of the ribbon aren't stretched
    (fill, w, h) => {
      const tail =
        soft(`M10,${h - 108} H100 V${h - 10} H10 L36,${h - 60}Z`, '#E2574B', 8) + soft(`M54,${h - 108} H100 V${h - 10} H54Z`, '#A8323A', 8);
      return `<g>${tail}</g><g transform="translate(${w} 0) scale(-1 1)">${tail}</g>` + darkPlate(fill, w, h, 50);
    },
  );
// The same for lower plates. The ribbon's tails are at the bottom, where the slice isn't stretched.
const ribbonPlate = () =>
  slice([84, 76, 84, 38], (fill, w, h) => {
    const tail = soft(`M6,${h - 70} H80 V${h - 12} H6 L26,${h - 41}Z`, '#E2574B', 6) + soft(`M38,${h - 70} H80 V${h - 12} H38Z`, '#A8323A', 6);
    return `<g>${tail}</g><g transform="translate(${w} 0) scale(-1 1)">${tail}</g>` + darkPlate(fill, w, h, 44);
  });

const round = (x, y, wide, high, r) =>
  `M${x + r},${y} h${wide - 2 * r} a${r},${r} 0 0 1 ${r},${r} v${high - 2 * r} a${r},${r} 0 0 1 ${-r},${r} h${2 * r - wide} a${r},${r} 0 0 1 ${-r},${-r} v${2 * r - high} a${r},${r} 0 0 1 ${r},${-r}Z`;
const POLAROID = { rim: 34, foot: 182, corner: 96 };
const polaroid = (paper = '#FFFAEC', shade = '#E6D3AB', more = () => '') =>
  slice([POLAROID.corner, POLAROID.foot + 24, POLAROID.corner, POLAROID.corner], (fill, w, h) => {
    const { rim, foot } = POLAROID,
      hole = round(rim, rim, w - 2 * rim, h - rim - foot, 16),
      ring = (high, colour) => `<path fill-rule="evenodd" fill="${colour}" d="${round(AIR, AIR, w - 2 * AIR, high, 26)}${hole}"/>`;
    return ring(h - 2 * AIR, shade) + ring(h - 2 * AIR - 9, paper) + more(w, h);
  });
// Lies on the polaroid of a rarer fish: a coloured rim, and a mount on each corner. A legendary fish has a golden one.
const trim = n => {
  const [face, edge, light] = RARITY[n];
  return polaroid(n == 5 ? '#FFE08A' : '#FFFAEC', edge, (w, h) => {
    const { rim: side, foot } = POLAROID,
      high = h - 9,
      mount = soft('M0,26 A26,26 0 0 1 26,0 H78 L0,78Z', face, 4) + soft('M62,6 H71 L6,71 V62Z', light),
      star = n == 5 ? soft(starPath(5, 15, 7), '#FFFFFF', 4) : '';
    const corner = (x, y, fx, fy) =>
      `<g transform="translate(${x} ${y}) scale(${fx} ${fy})">${mount}</g><g transform="translate(${x + 24 * fx} ${y + 24 * fy})">${star}</g>`;
    return (
      rim(AIR, AIR, AIR, AIR + 9, w, h, 26, face, 11) +
      rim(side - 7, side - 7, side - 7, foot - 7, w, h, 22, n == 5 ? edge : face, 7) +
      corner(AIR, AIR, 1, 1) +
      corner(w - AIR, AIR, -1, 1) +
      corner(AIR, high - AIR, 1, -1) +
      corner(w - AIR, high - AIR, -1, -1)
    );
  });
};
// Lies on the pictures of a list, on paper of the same colour: each looks like a card with round corners and a lip.
const LIST_PAPER = '#F6E6C0';
const cardEdge = () =>
  slice([28, 34, 28, 28], (fill, w, h) => {
    const [side, gap, lip] = [5, 5, 6],
      around = (high, colour) => `<path fill-rule="evenodd" fill="${colour}" d="M0,0 H${w} V${h} H0Z ${round(side, gap, w - 2 * side, high, 22)}"/>`;
    return around(h - 2 * gap - lip, '#A97F49') + around(h - 2 * gap, LIST_PAPER);
  });
// The frame of a picture, without the picture
const mat = () =>
  slice([32, 36, 32, 32], (fill, w, h) => rim(AIR, AIR, AIR, AIR, w, h, 24, '#C9A566', 8) + rim(AIR, AIR, AIR, AIR + 5, w, h, 24, '#FFFAEC', 8));
const plank = () =>
  slice(
    [23, 23, 23, 23],
    fill => fill(AIR, AIR, AIR, AIR, 18, '#4F1B02') + fill(AIR, AIR, AIR, 7, 18, '#94431A') + fill(AIR, 7, AIR, 7, 16, '#712A05'),
  );
const selector = () =>
  slice(
    [44, 44, 44, 44],
    (fill, w, h) => rim(6, 6, 6, 6, w, h, 36, INK, 16) + rim(9, 9, 9, 9, w, h, 33, '#FFCB2E', 10) + rim(9, 9, 9, 9, w, h, 33, '#FFF0A0', 3),
  );
// A golden plate for something that is complete. It looks like a medal, so that nobody takes it for a button.
const trophy = () =>
  slice(
    [38, 44, 38, 38],
    (fill, w, h) =>
      fill(AIR, AIR, AIR, AIR, 28, '#8A4B12') +
      fill(AIR, AIR, AIR, 10, 28, '#FFF0A0') +
      fill(AIR + 6, AIR + 6, AIR + 6, 16, 23, '#E9A01C') +
      fill(AIR + 12, AIR + 12, AIR + 12, 22, 18, '#FFD24A') +
      rim(AIR + 18, AIR + 18, AIR + 18, 28, w, h, 14, '#FFE88C', 4),
  );
const toast = () =>
  slice(
    [36, 44, 36, 30],
    fill =>
      fill(AIR, AIR, AIR, AIR, 26, INK, 'opacity=".35"') +
      fill(AIR, AIR, AIR, 10, 26, '#8A4B26') +
      fill(AIR, AIR, AIR, 22, 26, PAPER_SHADE) +
      fill(AIR, AIR, AIR, 28, 26, PAPER),
  );
const tab = on =>
  slice(
    [30, 8, 30, 30],
    (fill, w, h) =>
      `<svg width="${w}" height="${h}">` +
      fill(AIR, AIR, AIR, -40, 24, '#8A4B26') +
      fill(7, 7, 7, -40, 19, on ? PAPER : TAN) +
      (on ? '' : box(AIR, h - 5, w - 2 * AIR, 5, 0, '#8A4B26')) +
      '</svg>',
  );
const bubble = () => slice([34, 40, 34, 34], fill => fill(AIR, AIR, AIR, AIR, 28, '#C9DDE8') + fill(AIR, AIR, AIR, 8, 28, '#FFFFFF'));
const ribbon = () =>
  slice([56, 38, 56, 38], (fill, w, h) => {
    const tail = soft(`M5,16 H50 V${h - 5} H5 L20,${h / 2 + 6}Z`, '#A8323A', 4);
    return (
      tail +
      `<g transform="translate(${w} 0) scale(-1 1)">${tail}</g>` +
      fill(28, AIR, 28, 8, 8, '#B8404A') +
      fill(28, AIR, 28, 12, 8, '#E2574B') +
      fill(34, 7, 34, h - 11, 2, '#FF8E7E')
    );
  });
// A colour that fades out to the left and right. Both widths are in pixels; 0 makes a hard edge.
const fade = (colour, [left, right], peak = 1) =>
  slice(
    [left || 4, 4, right || 4, 4],
    (fill, w, h) =>
      fadeIn(
        [
          [0, colour, left ? 0 : peak],
          [left / w, colour, peak],
          [1 - right / w, colour, peak],
          [1, colour, right ? 0 : peak],
        ],
        1,
        0,
      ) + box(0, 0, w, h, 0, 'url(#g)'),
    { mode: 'edge' },
  );
const groove = (dark, light) => slice([8, 0, 8, 0], (fill, w) => box(AIR, 1, w - 2 * AIR, 4, 2, dark) + box(AIR, 5, w - 2 * AIR, 3, 1.5, light));
const glow = () =>
  slice(
    [40, 40, 40, 40],
    (fill, w) =>
      [12, 16, 20].map((d, i) => fill(d, d - 2, d, d - 2, 36 - d, '#FFFFFF', `opacity="${.16 + i * .1}"`)).join('') +
      fill(25, 22, 25, 22, 15, '#E0E0E0') +
      fill(25, 22, 25, 26, 15, '#F4F4F4') +
      box(34, 26, w - 68, 5, 2.5, '#FFFFFF'),
  );
const card = n => {
  const [, edge, rimColour] = RARITY[n];
  return slice(
    [32, 40, 32, 32],
    (fill, w, h) =>
      fill(AIR, AIR, AIR, AIR, 26, edge) + fill(AIR, AIR, AIR, 12, 26, TAN) + rim(AIR + 4, AIR + 4, AIR + 4, 16, w, h, 22, rimColour, 5),
  );
};
// The upper part of a tile, behind the name of the rarity. It is dark, because the names have bright colours.
const strip = (colour, edge) =>
  slice([30, 8, 30, 32], (fill, w, h) => {
    const part = (high, c) => soft(`M${AIR},${high} V28 A26,26 0 0 1 28,${AIR} H${w - 28} A26,26 0 0 1 ${w - AIR},28 V${high}Z`, c);
    return part(h - 1, edge) + part(h - 5, colour);
  });
// The rim of a small picture, without the picture
const pane = () => slice([22, 22, 22, 22], (fill, w, h) => rim(AIR, AIR, AIR, AIR, w, h, 18, '#FFFAEC', 7));
const NIGHT = '#552810'; // dark enough to use over the sea, and warm enough to use on paper

const SLICES = {
  Background: {
    ...both('Slice9Button1', '#FFAE2B', '#C8671A', '#FFD166'),
    ...both('Slice9Button2', '#F2564B', '#A92B30', '#FF8E7E'),
    ...both('Slice9Button3', '#63C43F', '#37822C', '#A2E86B'),
    Slice9ButtonDisabled: () => button('#E0CA9C', '#AD9162', '#EFDDB6'),
    Slice9Background: () => sheet('#FFF9E9', '#DCC79A', { radius: 18, lip: 4 }),
    Slice9Panel: () => sheet(TAN, TAN_SHADE, { radius: 24, lip: 8 }),
    // The next two, Slice9Seabed, the three stalls and Slice9Harbour are used to mask lists. Each is alone on its texture,
    // because a mask can't share a material with the pictures inside it.
    Slice9PanelInsert: () => insert('mask-panel'),
    Slice9Viewport: () => slice([22, 22, 22, 22], fill => fill(AIR, AIR, AIR, AIR, 18, LIST_PAPER), { group: 'mask-viewport' }),
    Slice9Popup: () => sheet(PAPER, PAPER_SHADE, { radius: 30, lip: 8 }),
    Slice9PopupInsert: () => sheet('#FFEBC0', '#CDA66A', { radius: 24, lip: 8 }),
    Slice9WindowContent: () => hole(),
    Slice9TabOn: () => tab(true),
    Slice9TabOff: () => tab(false),
    Slice9MeterBase: hollow,
    Slice9MeterFill: () => pill('#D6D6D6', { light: '#FFFFFF', shade: '#A4A4A4', radius: 13 }),
    Slice9MeterFillGlow: glow,
    Slice9SliderIndicator: () => pill(TAN_SHADE, { radius: 8 }), // as wide as the scroll indicator of a list, so that its corners fit
    Slice9Scroller: () => pill(TAN_SHADE, { radius: 5 }),
  },
  Slice9: {
    Slice9WindowFrame: window_,
    Slice9Seabed: () => insert('mask-seabed', seabed, SEABED),
    Slice9BaitStall: () => insert('mask-bait-stall', baitStall, BAIT_STALL, .58),
    Slice9PowerStall: () => insert('mask-power-stall', powerStall, POWER_STALL, .58),
    Slice9EmptyStall: () => insert('mask-empty-stall', emptyStall, EMPTY_STALL, .75),
    Slice9Harbour: () => insert('mask-harbour', harbour, HARBOUR, .58),
    Slice9Counter: () => insert(undefined, counterView, COUNTER_VIEW, 1),
    Slice9WindowContentHole: () => hole(),
    Slice9Coast: () => hole(coast),
    Slice9WindowFrameTitle: title,
    Slice9RibbonPlate: ribbonPlate,
    Slice9DarkPlate: () => slice([38, 54, 38, 38], (fill, w, h) => darkPlate(fill, w, h, AIR)),
    Slice9BannerTitle: ribbon,
    Slice9Toast: toast,
    ...both('Slice9ButtonShop', '#FFF3D3', '#B9763C', '#FFFFFF'),
    ...both('Slice9ButtonWhite', '#FFF6DC', '#D9C096', '#FFFFFF'),
    ...both('Slice9ButtonBlack', '#3A3440', '#1C1822', '#5A5262'),
    Slice9Dark: () => sheet(NIGHT, '', { radius: 18 }),
    Slice9DarkBrown: plank,
    Slice9Brown: () => sheet(WOOD[0], WOOD[1], { radius: 18, lip: 6 }),
    Slice9BrownSquared: () => sheet(WOOD[1], '', { radius: 6 }),
    Slice9DarkWithBorder: () => glass(.85, .8, '#134478'),
    Slice9Frame: () => glass(.6, .7, '#2F64A0', 20),
    Slice9FishScoreHud: () => glass(.62, 0, '#0B1C3C', 16),
    Slice9TransparentWithBorder: () =>
      slice(
        [26, 26, 26, 26],
        (fill, w, h) => fill(AIR, AIR, AIR, AIR, 20, '#FFFFFF', 'opacity=".25"') + rim(AIR, AIR, AIR, AIR, w, h, 20, TAN_SHADE, 5),
      ),
    Slice9ItemDetails: () => slice([32, 40, 32, 32], fill => fill(AIR, AIR, AIR, AIR, 26, TAN_SHADE) + fill(AIR, AIR, AIR, 11, 26, TAN)),
    Slice9CardRarity1: () => card(1),
    Slice9CardRarity2: () => card(2),
    Slice9CardRarity3: () => card(3),
    Slice9CardRarity4: () => card(4),
    Slice9CardRarity5: () => card(5),
    Slice9StripCommon: () => strip('#6B4727', '#93683F'),
    Slice9StripUncommon: () => strip('#061B36', '#3B8FD4'),
    Slice9StripRare: () => strip('#1D4A22', '#57B848'),
    Slice9StripEpic: () => strip('#4A1A63', '#B45BDB'),
    Slice9StripLegendary: () => strip('#5A2605', '#FFC42E'),
    ...both('Slice9Rarity1', TAN, TAN_SHADE, TAN_LIGHT),
    Slice9Pane: pane,
    Slice9Margins: () => slice([MARGINS.side, MARGINS.high - MIDDLE, MARGINS.side, 0], (fill, w, h) => margins(w, h), { scale: PRINT_SCALE }),
    Slice9CardEdge: cardEdge,
    Slice9Mat: mat,
    Slice9LadderPosition: () => sheet('#F3E0B4', '#D9BE88', { radius: 18, lip: 4 }),
    Slice9PrizeBackground: () => sheet('#FFE3A0', '#D9A94E', { radius: 22, lip: 7, light: '#FFF3CF' }),
    Slice9Selector: selector,
    Slice9Trophy: trophy,
    Slice9Separator: () => groove(PAPER_SHADE, '#FFFAEC'),
    Slice9SeparatorPromo: () => groove('#E8951E', '#FFE27A'),
    Slice9WhiteRounded: () => sheet('#FFFFFF', '#BFC6CE', { radius: 22 }),
    Slice9WhiteGradient: () => fade('#FFFFFF', [40, 40]),
    Slice9BlackGradient: () => fade('#081C38', [0, 420], .72), // behind chat messages over the sea; fades out to the right
    Slice9BlackDualGradient: () => fade('#1A0D18', [60, 140]),
    slice9PolaroidFrame: () => polaroid(),
    slice9PolaroidTrim2: () => trim(2),
    slice9PolaroidTrim3: () => trim(3),
    slice9PolaroidTrim4: () => trim(4),
    slice9PolaroidTrim5: () => trim(5),
    slice9SpeechBubble: bubble,
  },
};

export function slices(drawings) {
  for (const [folder, all] of Object.entries(SLICES)) for (const [name, draw] of Object.entries(all)) drawings.push([`${folder}/${name}`, draw()]);
}
