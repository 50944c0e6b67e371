// Pictures in the colours of paper, printed at the bottom of pages and of lists that may be short, so that they don't
// look empty. They belong to nine-slices: the left and right parts of a print keep their shape, and the flat part
// between them is stretched to the width of the paper.
import { at, box, dot, flip, line, soft } from './svg.mjs';
import { boat, swimmer } from './afloat.mjs';
import { CHESTS, chest } from './chests.mjs';
import { PLANTS } from './plants.mjs';
import { cloudShape } from './scenery.mjs';

const channels = colour => [1, 3, 5].map(i => parseInt(colour.slice(i, i + 2), 16) / 255);
// Redraws a drawing in shades between two colours: black becomes `dark`, white becomes `light`.
function printed(inner, dark, light) {
  const [d, l] = [dark, light].map(channels),
    row = i => [.3, .59, .11].map(part => part * (l[i] - d[i])).concat(0, d[i]).join(' ');
  return (
    `<filter id="print" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB"><feColorMatrix values="${[0, 1, 2].map(row).join(' ')} 0 0 0 1 0"/></filter>` +
    `<g filter="url(#print)">${inner}</g>`
  );
}
// Water with waves in the left and right parts, and flat in between
const sea = (y, high, long, [left, right], w, h, colour) => {
  const crests = wide => `q${long / 2},${-high} ${long},0 t${long},0 `.repeat(Math.ceil(wide / long / 2));
  return soft(`M${left - 2 * long * Math.ceil(left / long / 2)},${y} ${crests(left)} H${w - right} ${crests(right)} V${h} H-40Z`, colour);
};

// A print for pages. Its shoreline is above the buttons at the bottom of a page.
export const COAST = { left: 540, right: 376, high: 340 };
export const coast = (w, h) => {
  const shore = h - 168,
    level = (down, high, long, colour) => sea(shore + down, high, long, [COAST.left, COAST.right], w, h, colour);
  return printed(
    at([270, shore - 104, .34], cloudShape(0, '#FFFFFF', '#E4E4E4')) +
      at([w - 300, shore - 126, .3], cloudShape(2, '#FFFFFF', '#E4E4E4')) +
      at(
        [0, shore],
        soft('M-20,10 C40,-64 100,-62 150,-36 C210,-60 300,-36 360,10Z', '#C8C8C8') +
          soft('M-20,10 C30,-38 90,-38 130,-14 C180,-26 230,-14 260,10Z', '#AEAEAE') +
          at(
            [78, -34, .72],
            soft('M-18,0 L-11,-82 H11 L18,0Z', '#FFFFFF', 5) +
              soft('M-15,-38 L-13,-58 H13 L15,-38Z', '#969696', 5) +
              box(-13, -108, 26, 24, 4, '#FFFFFF') +
              soft('M-18,-106 L0,-124 L18,-106Z', '#969696', 5),
          ),
      ) +
      level(-4, 8, 36, '#CFCFCF') +
      at([w - 110, shore, .66], boat('BoatRowboat', 'FisherPenny', 'HatRain', 'Rod2')) +
      level(12, 10, 45, '#BCBCBC') +
      level(56, 9, 60, '#ACACAC') +
      level(110, 9, 60, '#9C9C9C') +
      [
        ['fishSardine', 190, 92, 74, true],
        ['fishSardine', 290, 66, 60, true],
        ['fishGoldfish', w - 190, 86, 84],
      ]
        .map(([id, x, down, long, mirrored]) => swimmer(id, x, shore + down, long, mirrored))
        .join(''),
    '#C59655',
    '#FFF8E4',
  );
};

export const SEABED = { left: 450, right: 386, high: 560 };
export const seabed = (w, h) => {
  const plant = ([x, size, kind, colour = '#9C9C9C']) => at([x, h - 44, size], PLANTS[kind](colour)),
    fish = ([id, x, y, long, mirrored]) => swimmer(id, x, h - y, long, mirrored);
  return printed(
    [
      [46, 3, 'tallKelp'],
      [118, 2.7, 'branch', '#BCBCBC'],
      [330, 1.9, 'tubes', '#BCBCBC'],
      [400, 2, 'grass'],
      [w - 44, 2.6, 'tallKelp'],
      [w - 122, 2.4, 'branch', '#BCBCBC'],
      [w - 220, 2.2, 'rock', '#ACACAC'],
      [w - 316, 1.8, 'grass'],
    ]
      .map(plant)
      .join('') +
      at([236, h - 92, 1.5, -7], chest(CHESTS.iconChestCommon)) +
      [
        ['fishGoldfish', 236, 300, 150, true],
        ['fishSardine', w - 190, 330, 120],
        ['fishSardine', w - 300, 280, 96],
        ['fishSardine', w - 270, 376, 84],
        ['fishSeaTurtle', w - 200, 190, 150],
      ]
        .map(fish)
        .join('') +
      [
        [330, 330, 9],
        [352, 362, 6],
        [338, 388, 5],
      ]
        .map(([x, y, r]) => dot(x, h - y, r, '#FFFFFF'))
        .join('') +
      box(0, h - 50, w, 50, 0, '#B8B8B8') +
      line(`M0,${h - 50} H${w}`, '#DADADA', 6),
    '#B28040',
    '#FFF4D6',
  );
};

// A print for a few lines of text on a page: plants at its left and right
export const MARGINS = { side: 196, high: 186 };
export const margins = (w, h) => {
  const side = list => list.map(([x, size, kind, turn = 0, colour = '#BCBCBC']) => at([x, h - 6, size, turn], PLANTS[kind](colour))).join('');
  return printed(
    side([[34, 1.15, 'tallKelp', -4], [82, 1.9, 'branch', 0, '#C8C8C8'], [136, 1.5, 'seastar', 0, '#D0D0D0']]) +
      at([w, 0], flip(side([[34, 1.15, 'tallKelp', -4], [86, 1.7, 'fan', 0, '#C8C8C8'], [144, 1.7, 'shell', 0, '#D0D0D0']]))),
    '#AE7C3C',
    '#FFF4DC',
  );
};
