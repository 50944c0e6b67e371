// A picture of each sea, for the list of stages and for the announcement of a new stage. In the list, the stage's name is
// on the sky and the player's progress on the water, so both are calm. One landmark stands between them, at SPOT, which is
// also between two counters. In a wide window, the list continues the picture with mirrored copies, so the landmark is at
// least 230 units from the left and right edges. In the announcement, a text is on the water below the landmark.
import { mix, random, shape, through } from './pen.mjs';
import { at, box, dot, flip, line, soft, svg } from './svg.mjs';
import { BAY, LAND, hills, lamp } from './land.mjs';
import { swimmer } from './afloat.mjs';
import { gradient, recolour } from './scenery.mjs';
import { PLANTS } from './plants.mjs';
import * as L from './landmarks.mjs';

const W = 1245,
  H = 300,
  SEA = 208, // y of the horizon
  SPOT = 811; // x of the landmark

const shade = (id, stops) => gradient(stops).replace('id="g"', `id="${id}"`);
// Places [x, height above the horizon, size, drawing].
const on = (...things) => things.map(([x, up, size, inner]) => at([x, SEA - up, size], inner)).join('');
// Returns a drawing as it looks in coloured light, or through haze.
const lit = (colour, inner) => recolour(inner, c => through(c, colour));
const far = (air, share, inner) => recolour(inner, c => mix(c, air, share));
// A large, hazy shape at the left edge, behind the stage's name. A wide window also shows its mirrored half. Its lamps
// become plain colours, so that they don't shine while the stage is locked.
const aside = (air, share, size, inner) => far(air, share, at([0, SEA, size], inner).replace(/rgb\([\d,]+\)/g, '#FFFFFF'));
const glow = (x, y, r, c, a = .8) =>
  `<radialGradient id="r${x}-${y}"><stop stop-color="${c}" stop-opacity="${a}"/><stop offset="1" stop-color="${c}" stop-opacity="0"/></radialGradient>` +
  dot(x, y, r, `url(#r${x}-${y})`);
const stars = (count, seed) => {
  const next = random(seed);
  return Array.from({ length: count }, () =>
    dot(next() * W, next() * SEA * .7, 1.6 + next() * 2.4, lamp('#FFFFFF'), `opacity="${(.4 + next() * .6).toFixed(2)}"`),
  ).join('');
};
const sand = (x, w, top = '#FFF0C4', edge = '#F2D79C') =>
  soft(`M${x - w},${SEA + 8} C${x - w * .5},${SEA - 16} ${x + w * .5},${SEA - 16} ${x + w},${SEA + 8}Z`, edge) +
  soft(`M${x - w * .9},${SEA + 4} C${x - w * .5},${SEA - 16} ${x + w * .5},${SEA - 16} ${x + w * .8},${SEA}Z`, top);
// For landmarks in front of the horizon. These drawings are narrow, because there is a counter on each side.
const FOOT = SEA + 44; // the lowest y of a landmark: the text of the announcement begins just below
const foam = (y, w) => line(`M${SPOT - w},${y} q${w / 4},-6 ${w / 2},0 t${w / 2},0 t${w / 2},0 t${w / 2},0`, '#F4FFFC', 4.5);
const islet = (c, top) =>
  soft(`M${SPOT - 50},${FOOT} C${SPOT - 46},${FOOT - 22} ${SPOT + 46},${FOOT - 22} ${SPOT + 50},${FOOT}Z`, c) +
  soft(`M${SPOT - 40},${FOOT - 10} C${SPOT - 34},${FOOT - 19} ${SPOT + 34},${FOOT - 19} ${SPOT + 40},${FOOT - 10} Q${SPOT},${FOOT - 14} ${SPOT - 40},${FOOT - 10}Z`, top) +
  foam(FOOT, 52);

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
// water. land: what is in front of the sky. afloat: what is partly under water. ahead: what is in front of the water.
// Coral Garden is under water, and `below` is the colour at its lower edge.
const VIEWS = {
  WorldTropical: {
    sky: ['#2797E6', '#7CD2F7', '#FFF3CF'],
    sea: ['#7DF0E4', '#1FB0DA', '#1476C4'],
    light: '#FFFBE6',
    land: () =>
      far('#BDEBF6', .5, at([-60, SEA + 8, .42], BAY.far()) + at([480, SEA + 8, .42], BAY.far()) + at([1010, SEA + 8, .42], BAY.far())) +
      glow(SPOT, 110, 190, '#FFFFFF') +
      aside('#8FDCF2', .35, 1, at([52, -108, .8], L.coconut()) + soft('M-270,10 C-180,-40 -120,-130 0,-130 S180,-40 270,10Z', '#56BE88')) +
      soft(`M${SPOT - 260},${SEA + 14} C${SPOT - 180},${SEA - 26} ${SPOT - 80},${SEA - 40} ${SPOT},${SEA - 40} S${SPOT + 180},${SEA - 26} ${SPOT + 260},${SEA + 14}Z`, '#56BE88') +
      sand(SPOT, 250) +
      on([SPOT, 30, 1.72, LAND.lighthouse()], [SPOT - 106, 8, 1.1, flip(L.coconut())], [SPOT + 104, 8, 1.1, L.coconut()]),
  },
  WorldReef: {
    sky: ['#DE4A6C', '#FF9A5C', '#FFE9A4'],
    sea: ['#FFD28A', '#1FA69C', '#0D7080'],
    light: '#FFEFB8',
    land: () =>
      glow(SPOT, 150, 360, '#FFF3B8', .95) +
      aside('#C23E62', .8, 1.8, soft('M-60,8 Q0,-20 60,8Z', '#FFF0C4') + at([18, -2], L.coconut())) +
      lit('#C07C98', `<g transform="translate(${SPOT} ${SEA + 2}) scale(1.8 .66)">${L.volcano(true)}</g>`) +
      lit('#A07A98', sand(SPOT + 294, 60) + on([SPOT + 288, 2, .88, L.coconut()])),
  },
  WorldFjord: {
    sky: ['#1C68BE', '#63AEEC', '#EAF8FF'],
    sea: ['#D3F1F7', '#3F94C0', '#1F5C92'],
    light: '#FFFFFF',
    land: () =>
      far('#CFE6F8', .55, peak(0, 520, 170, '#9DBDE2') + peak(400, 420, 84, '#9DBDE2') + peak(W, 460, 100, '#9DBDE2')) +
      hills(W, SEA, [[0, 4], [.3, 2], [.48, 6], [.56, 16], [.74, 16], [.82, 6], [1, 4]], '#F4FAFF') +
      on([SPOT - 130, 10, 1.5, LAND.pine()], [SPOT + 130, 10, 1.5, LAND.pine()], [SPOT - 92, 6, 1.2, LAND.pine()], [SPOT + 92, 6, 1.2, LAND.pine()], [SPOT, 2, 2.7, LAND.cabin(true)]),
  },
  WorldMist: {
    sky: ['#6676BA', '#D6A4C6', '#FFE6BC'],
    sea: ['#FFEBD6', '#4D9FA8', '#235F80'],
    light: '#FFF6E0',
    land: () =>
      glow(SPOT, 170, 300, '#FFF1D0') +
      far('#E6B6CC', .45, on([0, 0, 1, L.cliff(560, 170, '#7f92c4')], [W, 0, 1, L.cliff(420, 100, '#7f92c4')])) +
      L.mist(400, SEA - 16, 320, .6) + L.mist(1120, SEA - 30, 240, .6),
    ahead: () => on([SPOT, -12, 1.2, L.longship(true)]) + foam(SEA + 22, 52),
  },
  WorldLagoon: {
    sky: ['#1E9FD2', '#3CC9DA', '#96F5E2'],
    below: '#1F78B4',
    land: () => {
      const ray = (x, w) => shape([[x, -10, 1], [x + w, -10, 1], [x + w - 120, H, 1], [x - 190, H, 1]], '#FFFFFF', 'opacity=".1"');
      const reef = (pts, c) => shape([[-20, H, 1], ...pts.map(([x, y]) => [x, SEA + 12 - y * .8]), [W + 20, H, 1]], c);
      const grow = (...list) => on(...list.map(([x, size, kind, c]) => [x, -12, size * .88, PLANTS[kind](c)]));
      return shade('bank', [[0, '#6CC4E8'], [.25, '#3590CC'], [1, '#1F78B4']]) + ray(300, 60) + ray(980, 70) +
        reef([[0, 40], [180, 60], [420, 40], [700, 50], [1010, 70], [1245, 50]], '#5AD2DC') +
        far('#46C2D4', .55, grow([420, 1.8, 'fan', '#b06be8'], [520, 1.7, 'tubes', '#ffc83a'], [1150, 1.9, 'fan', '#ff6f9a'])) +
        far('#35BFD6', .5, grow([0, 4.2, 'fan', '#b06be8'])) +
        grow([630, 2.3, 'branch', '#ff4f7e'], [990, 2.3, 'branch', '#ff4f7e']) +
        soft(`M0,${H} V${SEA + 10} C200,${SEA - 2} 320,${SEA + 22} 560,${SEA + 12} S900,${SEA - 4} 1040,${SEA + 10} S1200,${SEA + 12} ${W},${SEA + 2} V${H}Z`, 'url(#bank)') +
        swimmer('fishClownfish', SPOT - 3, 183, 184);
    },
  },
  WorldAzure: {
    sky: ['#0D5CDC', '#3C98FA', '#A6DAFF'],
    sea: ['#A8EAFF', '#227CEE', '#1846B8'],
    light: '#FFFFFF',
    land: () =>
      aside('#A8D4FF', .3, 1, L.cliff(520, 120, '#6E8FD0').replaceAll('#c48fb4', '#F3E3D2') +
        at([0, -112, 1.7], L.chapel()) + at([62, -104, 1.4], L.cube(30, 22)) + at([112, -98, 1.2], L.cube(26, 18))),
    ahead: () => islet('#F3E3D2', '#FFF8EE') + on([SPOT, SEA - FOOT + 10, 2.42, L.chapel(true)]),
  },
  WorldDeep: {
    sky: ['#2A1C7A', '#7B3FBC', '#FF9FCB'],
    sea: ['#F0A6E0', '#5650C4', '#292A84'],
    light: '#C8FFF4',
    land: () =>
      stars(14, 5) +
      aside('#6A3CB4', .45, 3.9, LAND.toadstool()) +
      hills(W, SEA, [[0, 20], [.08, 26], [.2, 8], [.34, 0], [.44, 10], [.54, 24], [.68, 22], [.8, 6], [.9, 4], [1, 16]], '#7a52b8'),
    ahead: () => islet('#8A63D8', '#C9A6FF') + `<g transform="translate(${SPOT} ${FOOT - 10}) scale(3.2 2.36)">${LAND.toadstool(true)}</g>`,
  },
  WorldMoon: {
    sky: ['#0A1240', '#183C8A', '#4A9CCC'],
    sea: ['#A8EEF4', '#1B689C', '#0D285E'],
    light: '#E6FBFF',
    land: () =>
      stars(18, 3) +
      aside('#1D4C94', .2, 1, at([-8, 0], L.needle(130, 120)) + at([52, 0], L.needle(84, 176))) +
      at([SPOT, SEA + 6, .42], L.moon().replace(/#(?:dfeaf6|f6fbff)/g, lamp)) +
      on([W, 0, 1, L.needle(80, 80)]),
    afloat: () => on([SPOT - 5, 0, .74, L.ghostShip(false).replaceAll('#c8f2f0', '#34609C')]),
  },
};

const glint = (x, y, long, colour, a) =>
  soft(`M${x - long},${y} Q${x},${y - 6} ${x + long},${y} Q${x},${y + 6} ${x - long},${y}Z`, colour, 0, `opacity="${a.toFixed(2)}"`);

// Deepens the colours far from the landmark, between two heights, so that the landmark stands out.
const deepen = (top, bottom, c) =>
  `<radialGradient id="deep${top}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="600" gradientTransform="translate(${SPOT} 170) scale(1 .6)">` +
  `<stop offset=".2" stop-color="${c}" stop-opacity="0"/><stop offset="1" stop-color="${c}" stop-opacity=".42"/></radialGradient>` +
  box(0, top, W, bottom - top, 0, `url(#deep${top})`);

function scene(world) {
  if (!VIEWS[world.skin]) throw new Error(`assets/drawing/postcards.mjs lacks a picture of ${world.skin}`);
  const { sky, sea, light, land, afloat, ahead } = VIEWS[world.skin];
  const water = () => {
    const crest = `M-60,${SEA} ${'q15,-5 30,0 t30,0 '.repeat(22)}`;
    return soft(`${crest} V${H} H-60Z`, 'url(#sea)') + deepen(SEA + 4, H, sea[2]) + line(crest, '#F4FFFC', 4.5) + glint(SPOT, SEA + 10, 110, light, .8);
  };
  return (
    shade('sky', sky.map((c, i) => [[0, .55, 1][i], c])) +
    (sea ? shade('sea', sea.map((c, i) => [[0, .22, 1][i], c])) : '') +
    box(0, 0, W, sea ? SEA + 4 : H, 0, 'url(#sky)') +
    land() + deepen(0, sea ? SEA + 4 : H, sky[0]) + (afloat?.() ?? '') + (sea ? water() : '') + (ahead?.() ?? '')
  );
}

const CARD = { x0: 0, y0: 0, x1: W, y1: H };
export const postcard = world => svg(scene(world), CARD, { mode: 'whole', scale: 1.05, group: `map-${world.skin}` });

// What still shines in the picture of a locked stage, which the game darkens: its lamps, and light on the landmark.
// Their light is soft, so less than half the resolution is enough.
export function lights(world) {
  const drawn = scene(world),
    lamps = recolour(drawn, () => '#000000').replace(/rgb\([\d,]+\)/g, '#FFFFFF').replace(/(id="|url\(#)/g, '$1lit-'),
    landmark =
      '<radialGradient id="near"><stop offset=".4" stop-color="#fff"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>' +
      `<g transform="translate(${SPOT} 160) scale(1.6 1)">${dot(0, 0, 190, 'url(#near)')}</g>`;
  return svg(`<mask id="lit">${lamps}${landmark}</mask><g mask="url(#lit)">${drawn}</g>`, CARD, { mode: 'whole', scale: .45, group: 'map-lights' });
}

// The colour at the lower edge of a sea's picture
export const waterBelow = world => VIEWS[world.skin].below ?? VIEWS[world.skin].sea[2];
