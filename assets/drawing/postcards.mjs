// A picture of each sea, for the list of stages and for the announcement of a new stage. In the list, the texts are on the
// left half, where shapes are large and hazy. One landmark, as high as the picture, stands at SPOT, where neither texts nor
// the lock of a locked stage cover it. In the announcement, a text is on the water below it.
import { mix, random, shape, through } from './pen.mjs';
import { at, box, clip, dot, fade, flip, line, ring, soft, svg } from './svg.mjs';
import { BAY, LAND, hills } from './land.mjs';
import { boat, swimmer } from './afloat.mjs';
import { gradient, recolour } from './scenery.mjs';
import { PLANTS } from './plants.mjs';
import * as L from './landmarks.mjs';

const W = 1245,
  H = 300,
  SEA = 208, // y of the horizon
  TOP = -133, // the announcement shows more sky, up to here
  SPOT = 811, // x of the landmark
  END = SPOT + 490; // the announcement shows the picture up to here

const shade = (id, stops) => gradient(stops).replace('id="g"', `id="${id}"`);
// Places [x, height above the horizon, size, drawing].
const on = (...things) => things.map(([x, up, size, inner]) => at([x, SEA - up, size], inner)).join('');
// Returns a drawing as it looks in coloured light, or through haze.
const lit = (colour, inner) => recolour(inner, c => through(c, colour));
const far = (air, share, inner) => recolour(inner, c => mix(c, air, share));
// A large, hazy shape at the left edge, behind the stage's name. Its lamps become plain colours, so that the haze covers
// them, too.
const aside = (air, share, size, inner) => far(air, share, at([0, SEA, size], inner).replace(/rgb\([\d,]+\)/g, '#FFFFFF'));
const glow = (x, y, r, c, a = .8) =>
  `<radialGradient id="r${x}-${y}"><stop stop-color="${c}" stop-opacity="${a}"/><stop offset="1" stop-color="${c}" stop-opacity="0"/></radialGradient>` +
  dot(x, y, r, `url(#r${x}-${y})`);
const stars = (count, seed) => {
  const next = random(seed);
  return Array.from({ length: count }, () =>
    dot(next() * W, TOP + next() * (SEA * .7 - TOP), 1.6 + next() * 2.4, '#FFFFFF', `opacity="${(.4 + next() * .6).toFixed(2)}"`),
  ).join('');
};
const sand = (x, w) =>
  soft(`M${x - w},${SEA + 8} C${x - w * .5},${SEA - 16} ${x + w * .5},${SEA - 16} ${x + w},${SEA + 8}Z`, '#F2D79C') +
  soft(`M${x - w * .9},${SEA + 4} C${x - w * .5},${SEA - 16} ${x + w * .5},${SEA - 16} ${x + w * .8},${SEA}Z`, '#FFF0C4');
const FOOT = SEA + 44; // the lowest y of a landmark: the text of the announcement begins just below
const foam = (x, y, w) => line(`M${x - w},${y} q${w / 4},-6 ${w / 2},0 t${w / 2},0 t${w / 2},0 t${w / 2},0`, '#F4FFFC', 4.5);
// An island in front of the horizon, with the landmark and what else stands on it: [x from SPOT, size, drawing]
const islet = (w, c, top, ...things) =>
  soft(`M${SPOT - w},${FOOT} C${SPOT - w * .9},${FOOT - 34} ${SPOT + w * .9},${FOOT - 34} ${SPOT + w},${FOOT}Z`, c) +
  soft(`M${SPOT - w * .86},${FOOT - 12} C${SPOT - w * .7},${FOOT - 33} ${SPOT + w * .7},${FOOT - 33} ${SPOT + w * .86},${FOOT - 12} Q${SPOT},${FOOT - 6} ${SPOT - w * .86},${FOOT - 12}Z`, top) +
  foam(SPOT, FOOT, w * 1.04) +
  things.map(([x, size, inner]) => at([SPOT + x, FOOT - 18, size], inner)).join('');
const waterfall = (x, top, w) =>
  soft(`M${x - w / 2},${top} Q${x},${top - 8} ${x + w / 2},${top} L${x + w * .7},${SEA + 4} H${x - w * .7}Z`, '#FFFFFF') +
  [-.22, .2].map(side => line([[x + w * side, top + 16], [x + w * side * 1.3, SEA - 22]], '#BFDDF2', 4)).join('') +
  [-1, -.4, .3, .9].map((side, i) => dot(x + w * side, SEA, 14 + i % 2 * 6, '#FFFFFF')).join('');
// Lava that flows down from a volcano's crater, at this y
const lava = y =>
  line(`M${SPOT + 2},${y} q-14,40 2,64 t-6,50`, '#FF7A2E', 16) +
  line(`M${SPOT + 20},${y} q16,26 16,50`, '#FF7A2E', 11) +
  line(`M${SPOT + 2},${y} q-14,40 2,64`, '#FFD84A', 6);
// Lava that the crater spits out
const eruption = () =>
  [[-79, 36, '#FF7A2E'], [-8, 6, '#FFD84A'], [71, 20, '#FF7A2E']].map(([x, down, c]) => line(`M0,0 Q${x * .4},${down - 60} ${x},${down}`, c, 9)).join('') +
  [[-100, -12, 4], [-62, -34, 6], [62, -32, 8], [98, -4, 4], [16, -36, 6]].map(([x, up, r]) => dot(x, up, r, '#FFB03A')).join('');
// A lighthouse's beam, to the right of its lamp
const beam = () =>
  '<linearGradient id="b"><stop stop-color="#FFF6C0" stop-opacity=".95"/><stop offset="1" stop-color="#FFF6C0" stop-opacity="0"/></linearGradient>' +
  soft('M0,-14 L330,-62 V58 L0,14Z', 'url(#b)');
const bubble = (x, y, size) =>
  at([x, y, size], dot(0, 0, 12, '#FFFFFF', 'opacity=".3"') + ring(0, 0, 12, '#FFFFFF', 3) + dot(-4, -4, 3, '#FFFFFF'));
const toadstool = (c = '#a06be8') => LAND.toadstool().replaceAll('#a06be8', c);
const snowfall = (count, seed) => {
  const next = random(seed);
  return Array.from({ length: count }, () => dot(500 + next() * (W - 500), TOP + next() * (SEA - TOP), 2.5 + next() * 3, '#FFFFFF', 'opacity=".8"')).join('');
};

// A mountain with snow on its peak
const peak = (x, w, h, c) => {
  const top = SEA - h;
  return (
    soft(`M${x - w / 2},${SEA + 8} L${x},${top} L${x + w / 2},${SEA + 8}Z`, c, 8) +
    soft(`M${x},${top} L${x + w / 2},${SEA + 8} H${x + w * .1} L${x + w * .12},${SEA - h * .4}Z`, mix(c, '#2b2a55', .13)) +
    soft(`M${x},${top} L${x + w * .19},${SEA - h * .62} L${x + w * .1},${SEA - h * .7} L${x + w * .02},${SEA - h * .56} L${x - w * .08},${SEA - h * .7} L${x - w * .19},${SEA - h * .62}Z`, '#FFFFFF', 8) +
    soft(`M${x + 1},${top + 6} L${x + w * .19},${SEA - h * .62} L${x + w * .1},${SEA - h * .7} L${x + w * .06},${SEA - h * .65}Z`, '#D5E4F6', 4)
  );
};
// sky: from the top to the horizon. sea: from the horizon to the lower edge. light: colour of the reflection on the
// water. land: what is in front of the sky. ahead: what is in front of the water. fish: one that players can catch there.
// Coral Garden is under water, and `below` is the colour at its lower edge.
const VIEWS = {
  WorldTropical: {
    sky: ['#2797E6', '#7CD2F7', '#FFF3CF'],
    sea: ['#7DF0E4', '#1FB0DA', '#1476C4'],
    fish: 'fishPuffer',
    light: '#FFFBE6',
    land: () =>
      far('#BDEBF6', .5, at([-60, SEA + 8, .6], BAY.far()) + at([560, SEA + 8, .6], BAY.far())) +
      glow(SPOT, 60, 240, '#FFFDE6', 1) +
      aside('#8FDCF2', .5, 1, soft('M-270,10 C-180,-60 -60,-150 90,-140 S420,-30 560,10Z', '#56BE88')) +
      soft(`M${SPOT + 60},${SEA + 14} C${SPOT + 120},${SEA - 50} ${SPOT + 220},${SEA - 90} ${SPOT + 300},${SEA - 84} S${SPOT + 420},${SEA - 60} ${END},${SEA - 60} V${SEA + 14}Z`, '#F2CF8C') +
      soft(`M${SPOT + 120},${SEA + 14} C${SPOT + 200},${SEA - 30} ${SPOT + 300},${SEA - 56} ${END},${SEA - 20} V${SEA + 14}Z`, '#FFEBC0') +
      sand(SPOT + 240, 190) +
      on([SPOT + 226, 16, 1.8, flip(L.coconut())], [SPOT + 320, 20, 2, L.coconut()]),
    ahead: tower => islet(160, '#E8C27C', '#FFEBC0', [-104, 1.3, flip(L.coconut())], [76, 1.1, L.coconut()], [0, tower, at([0, -173], beam()) + at([-200, 64], BAY.landmarks[1]())]),
  },
  WorldReef: {
    sky: ['#DE3F66', '#FF8A50', '#FFE38E'],
    sea: ['#FFD28A', '#1FA69C', '#0D7080'],
    fish: 'fishDorado',
    light: '#FFEFB8',
    land: () =>
      glow(SPOT, 90, 400, '#FFE27A', 1) +
      aside('#E8506A', .75, 2.2, soft('M-60,8 Q10,-24 110,8Z', '#FFF0C4') + at([30, -6], L.coconut())) +
      lit('#C07C98', `<g transform="translate(${SPOT} ${SEA + 6}) scale(1.9 1.5)">${L.volcano()}</g>`) +
      lava(SEA - 164) +
      glow(SPOT + 4, SEA - 164, 150, '#FFD84A', .5) +
      at([SPOT + 4, SEA - 164], eruption()) +
      lit('#9A5A90', soft(`M${SPOT + 200},${SEA + 10} C${SPOT + 270},${SEA - 26} ${SPOT + 380},${SEA - 34} ${END},${SEA - 20} V${SEA + 10}Z`, '#8EAA7A') +
        on([SPOT + 306, 20, 1.8, flip(L.coconut())], [SPOT + 376, 22, 2, L.coconut()])),
  },
  WorldFjord: {
    sky: ['#237A90', '#7CCBCF', '#F8FFF4'],
    sea: ['#E6F8F4', '#3F9CB0', '#1B5F7C'],
    fish: 'fishSalmon',
    light: '#FFFFFF',
    land: () => {
      const pine = LAND.pine();
      return far('#D4EEEC', .5, peak(120, 620, 190, '#8DB8CC') + peak(500, 460, 120, '#8DB8CC')) +
        far('#A8D8D6', .55, on(...[20, 90, 170, 240, 330, 410, 500, 580].map((x, i) => [x, 0, 1.5 + (i * 7 % 5) * .22, pine]))) +
        glow(SPOT, 150, 260, '#FFF2C8', .9) +
        hills(END, SEA, [[0, 4], [.4, 4], [.5, 14], [.6, 34], [.74, 36], [.86, 50], [1, 60]], '#F4FAFF') +
        on([SPOT + 240, 44, 2.9, pine], [SPOT + 410, 54, 3, pine], [SPOT + 330, 30, 3.6, pine], [SPOT + 176, 10, 3.3, pine], [SPOT + 420, 6, 3, pine]);
    },
    ahead: () => islet(180, '#BFD9E8', '#FFFFFF', [-128, 3.3, LAND.pine()], [122, 2.6, LAND.pine()], [0, 4.5, LAND.cabin()]) + snowfall(90, 7),
  },
  WorldMist: {
    sky: ['#6A6CB8', '#E09CB8', '#FFE9BE'],
    sea: ['#FFE6C4', '#4D9FA8', '#235F80'],
    fish: 'fishNarwhal',
    light: '#FFF6E0',
    land: () =>
      glow(SPOT, 150, 330, '#FFF3D2', 1) +
      far('#D9A0C0', .62, on([60, 0, 1, L.cliff(900, 176, '#7f92c4')])) +
      far('#E8B4C4', .4, on([700, 0, 1, L.cliff(330, 120, '#7f92c4')])) +
      lit('#DCC4E8', on([1190, 0, 1, L.cliff(460, 220, '#6f7fb8')])) + waterfall(1090, 30, 44) +
      L.mist(560, SEA - 20, 300, .4) + L.mist(1150, SEA - 10, 240, .7),
    ahead: () => on([SPOT, -14, 2.3, L.longship(true)]) + foam(SPOT, SEA + 34, 130),
  },
  WorldLagoon: {
    sky: ['#1E9FD2', '#3CC9DA', '#96F5E2'],
    below: '#1A86C6',
    land: () => {
      const ray = (x, w) => shape([[x + 80, TOP, 1], [x + w + 50, TOP, 1], [x + w - 120, H, 1], [x - 190, H, 1]], '#FFFFFF', 'opacity=".14"');
      const grow = (...list) => on(...list.map(([x, size, kind, c]) => [x, -24, size, PLANTS[kind](c)]));
      return shade('bank', [[0, '#6CC4E8'], [.25, '#3398D2'], [1, '#1A86C6']]) + ray(420, 60) + ray(900, 110) + ray(1130, 60) +
        far('#35BFD6', .66, grow([40, 4.4, 'fan', '#b06be8'], [190, 3.6, 'branch', '#ff4f7e'], [330, 3.6, 'tubes', '#ffc83a'], [470, 3.4, 'fan', '#ff6f9a'], [600, 3.2, 'branch', '#b06be8'])) +
        grow([1190, 4.6, 'fan', '#c45cf0'], [1085, 4.4, 'branch', '#ff4f7e'], [985, 2.8, 'tubes', '#ffc83a'], [650, 3.1, 'branch', '#ff4f7e']) +
        soft(`M0,${H} V${SEA + 20} C200,${SEA + 8} 320,${SEA + 32} 560,${SEA + 22} S900,${SEA + 30} 1040,${SEA + 20} S1200,${SEA + 22} ${END},${SEA + 12} V${H}Z`, 'url(#bank)') +
        grow([1150, 1.9, 'anemone', '#ff9a4a'], [1010, 1.6, 'brain', '#ffb35c']) +
        [[150, 206, .6], [212, 172, .9], [170, 128, .7], [226, 92, 1], [186, 50, .8], [220, 18, .6]].map(([x, y, size]) => bubble(SPOT + x, y, size)).join('') +
        swimmer('fishClownfish', SPOT, 130, 300);
    },
  },
  WorldAzure: {
    sky: ['#0D5CDC', '#3C98FA', '#A6DAFF'],
    sea: ['#A8EAFF', '#227CEE', '#1846B8'],
    fish: 'fishPhoenixBetta',
    light: '#FFFFFF',
    land: () =>
      aside('#7DBBFF', .55, 1, L.cliff(900, 130, '#6E8FD0').replaceAll('#c48fb4', '#F3E3D2') +
        at([60, -120, 2.2], L.chapel()) + at([140, -112, 1.8], L.cube(30, 22)) + at([210, -100, 1.6], L.cube(26, 18))) +
      glow(SPOT, 130, 260, '#FFFFFF', .8) +
      soft(`M${SPOT},${SEA + 10} C${SPOT + 70},${SEA - 20} ${SPOT + 90},${SEA - 60} ${SPOT + 170},${SEA - 84} S${SPOT + 260},${SEA - 112} ${SPOT + 330},${SEA - 106} S${W},${SEA - 96} ${END},${SEA - 90} V${SEA + 10}Z`, '#F0D9C0') +
      on([SPOT + 322, 102, 1.3, L.windmill()], [SPOT + 400, 88, 2.2, L.cube(26, 20)], [SPOT + 230, 84, 2.1, L.cube(26, 20, false, '#ff9a5c')], [SPOT + 284, 46, 2.5, L.chapel()], [SPOT + 366, 44, 2.5, L.cube(28, 22, false, '#ff9a5c')],
        [SPOT + 196, 40, 2, L.cube(26, 20)], [SPOT + 424, 4, 2.7, L.chapel()], [SPOT + 226, 2, 2.5, L.cube(28, 22, false, '#ff9a5c')], [SPOT + 326, 2, 2.6, L.cube(26, 20)], [SPOT + 376, 0, 1.5, L.blossom()], [SPOT + 276, 0, 1.4, L.blossom()]),
    ahead: () => islet(150, '#E6CDB2', '#FFF8EE', [0, 4.3, L.chapel()], [100, 1.6, L.blossom()], [-104, 2, L.cypress()]),
  },
  WorldDeep: {
    sky: ['#2A1C7A', '#7B3FBC', '#FF9FCB'],
    sea: ['#F0A6E0', '#5650C4', '#292A84'],
    fish: 'fishOceanSunfish',
    light: '#C8FFF4',
    land: () =>
      stars(36, 5) +
      aside('#6A3CB4', .62, 1, at([60, 0, 3.6], toadstool()) + at([220, 0, 2.4], toadstool()) + at([440, 0, 3], toadstool())) +
      glow(SPOT, 120, 320, '#FF9FE8', .75) +
      hills(END, SEA, [[0, 10], [.2, 8], [.34, 4], [.5, 14], [.62, 24], [.74, 26], [.86, 40], [1, 44]], '#7a52b8') +
      on([SPOT + 282, 30, 3.1, toadstool('#E85CB8')], [SPOT + 400, 24, 3.6, toadstool('#8A5CF0')], [SPOT + 190, 12, 2.3, toadstool('#8A5CF0')], [SPOT + 326, 2, 1.6, toadstool()]),
    ahead: () => {
      const shine = [[-11, -34, 12], [4, -42, 14], [13, -30, 10], [-3, -26, 8]].map(([x, y, r]) => glow(x, y, r, '#C8FFF4', .6)).join('');
      return islet(150, '#6C48C0', '#B48CF4', [0, 4.4, toadstool() + shine], [-104, 1.7, toadstool('#E85CB8')], [96, 1.2, toadstool('#E85CB8')]);
    },
  },
  WorldMoon: {
    sky: ['#0A1240', '#183C8A', '#4A9CCC'],
    sea: ['#A8EEF4', '#1B689C', '#0D285E'],
    fish: 'fishMoonWhale',
    light: '#E6FBFF',
    land: () =>
      stars(46, 3) +
      glow(SPOT, 150, 330, '#8FD4FF', .6) +
      aside('#1D4C94', .35, 1, at([20, 0], L.needle(170, 130)) + at([190, 0], L.needle(110, 190)) + at([400, 0], L.needle(130, 90))) +
      at([SPOT, 146, .64], L.moon()) +
      far('#1D4C94', .3, on([1120, 0, 1, L.needle(70, 120)], [1215, 0, 1, L.needle(90, 196)])),
    ahead: () => on([SPOT - 8, -14, 1.66, L.ghostShip(false).replaceAll('#c8f2f0', '#2C558E')]) + foam(SPOT, SEA + 32, 120),
  },
};

const wave = y => `M-60,${y} ${'q15,-5 30,0 t30,0 '.repeat(23)}`;
const glint = (x, y, long, colour, a) =>
  soft(`M${x - long},${y} Q${x},${y - 6} ${x + long},${y} Q${x},${y + 6} ${x - long},${y}Z`, colour, 0, `opacity="${a.toFixed(2)}"`);

// Deepens the colours far from the landmark, between two heights, so that the landmark stands out.
const deepen = (top, bottom, c) =>
  `<radialGradient id="deep${top}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="600" gradientTransform="translate(${SPOT} 170) scale(1 .6)">` +
  `<stop offset=".2" stop-color="${c}" stop-opacity="0"/><stop offset="1" stop-color="${c}" stop-opacity=".42"/></radialGradient>` +
  box(0, top, END, bottom - top, 0, `url(#deep${top})`);

// A fish that leaps out of the water beside the landmark, so that players want to go there
const leap = id =>
  at([SPOT + 250, SEA - 30, 1, 24], swimmer(id, 0, 0, 190)) +
  [[-36, -6, 7], [-20, 0, 11], [22, 0, 12], [40, -10, 7]].map(([x, y, r]) => dot(SPOT + 310 + x, SEA + 22 + y, r, '#FFFFFF')).join('') +
  foam(SPOT + 310, SEA + 28, 64);

// tower: size of the lighthouse
function scene(world, tower = 1.1) {
  if (!VIEWS[world.skin]) throw new Error(`assets/drawing/postcards.mjs lacks a picture of ${world.skin}`);
  const { sky, sea, below, light, fish, land, ahead } = VIEWS[world.skin];
  const water = () => {
    const crest = wave(SEA);
    return soft(`${crest} V${H} H-60Z`, 'url(#sea)') + deepen(SEA + 4, H, sea[2]) + line(crest, '#F4FFFC', 4.5) + glint(SPOT, SEA + 10, 110, light, .8);
  };
  return (
    shade('sky', sky.map((c, i) => [[0, .55, 1][i], c])) +
    (sea ? shade('sea', sea.map((c, i) => [[0, .22, 1][i], c])) : '') +
    box(0, TOP, END, 1 - TOP, 0, sky[0]) + box(0, 0, END, sea ? SEA + 4 : H, 0, 'url(#sky)') +
    land() + deepen(TOP, sea ? SEA + 4 : H, below ?? sky[0]) + (sea ? water() : '') +
    (ahead?.(tower) ?? '') + (fish ? leap(fish) : '')
  );
}

// Two rows of waves in front of the landmark
const waves = () => {
  const crests = 'M-10,13' + ' s40,-10 70,-10 s40,10 70,10 s40,-7 60,-7 s24,7 40,7'.repeat(7),
    row = soft(`${crests} V24 H-10Z`, 'url(#wave)') + line(crests, '#F4FFFC', 5);
  return (
    '<linearGradient id="wave" gradientUnits="userSpaceOnUse" x1="0" y1="0" x2="0" y2="24"><stop stop-color="#fff" stop-opacity=".34"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>' +
    fade(.75, at([0, SEA + 26], row)) + fade(.5, at([-100, SEA + 53], row))
  );
};

const CARD = { x0: 0, y0: 0, x1: W, y1: H };
// Makes the texts at the left easy to read.
const shadow = () =>
  `<linearGradient id="shadow"><stop offset=".25" stop-color="#0B1B4A" stop-opacity=".28"/><stop offset="1" stop-color="#0B1B4A" stop-opacity="0"/></linearGradient>` +
  box(0, 0, 640, H, 0, 'url(#shadow)');
export const postcard = world => svg(scene(world) + (VIEWS[world.skin].sea ? waves() : '') + shadow(), CARD, { mode: 'whole', scale: 1.05, group: `map-${world.skin}` });
// The same picture around the landmark, with more sky for the texts of the announcement. The lighthouse is lower here, so
// that its lamp is below them.
export const portrait = world => svg(scene(world, .8), { x0: 2 * SPOT - END, y0: TOP, x1: END, y1: H }, { mode: 'whole', group: `new-${world.skin}` });

// The colour at the lower edge of a sea's picture
export const waterBelow = world => VIEWS[world.skin].below ?? VIEWS[world.skin].sea[2];

// The picture behind the stage's name in the fish book: the landmark at the left, and a boat at the right. The name is
// black, so it has a pale board.
const STRIP = { x0: 0, y0: 0, x1: 995, y1: 110 };
export function skyline(world) {
  const { x1: w, y1: h } = STRIP,
    { sky, sea, below, land, ahead } = VIEWS[world.skin],
    [name, skin, hat, rod, fish] = world.card,
    size = .44,
    level = 83, // y of the horizon
    part = (x, inner) => at([x, level - SEA * size, size], inner),
    left = 160 - SPOT * size,
    air = box(0, 0, w, h, 0, 'url(#sky)') + (below ? box(0, level, w, h, 0, below) : ''),
    board = (d, y, c) => box(270 - d, 20 - d + y, 455 + 2 * d, 66 + 2 * d, 20 + d, c),
    crest = wave(level);
  return svg(
    clip(
      box(0, 0, w, h, 20, '#000'),
      shade('sky', sky.map((c, i) => [[0, .55, 1][i], c])) +
        air + part(w - 290, land()) +
        clip(box(0, 0, w / 2, h, 0, '#000'), air + part(left, land())) + // the land at the right begins behind the board
        (sea ? shade('sea', sea.map((c, i) => [[0, .5, 1][i], c])) + soft(`${crest} V${h} H-60Z`, 'url(#sea)') + line(crest, '#F4FFFC', 3) : '') +
        part(left, ahead?.() ?? '') +
        (below ? swimmer(fish, w - 134, 54, 130) : at([w - 134, level + 2, .56], boat(name, skin, hat, rod))) +
        board(5, 5, 'rgba(58,27,16,.3)') + board(5, 0, '#E0A465') + board(0, 0, '#FFF6DF'),
    ),
    STRIP,
    { mode: 'whole', scale: .5, group: `skyline-${world.skin}` },
  );
}
