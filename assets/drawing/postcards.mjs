// A picture of each sea, for the list of stages and for the announcement of a new stage. In the list, the stage's name
// covers the upper third and the player's progress the lower third, so most landmarks end below the name. In the
// announcement, a text is on the water below the landmark, so there are no reflections except near the horizon.
import { mix, random, shape, through } from './pen.mjs';
import { at, box, clip, dot, flip, line, soft, svg } from './svg.mjs';
import { BAY, LAND, hills } from './land.mjs';
import { swimmer } from './afloat.mjs';
import { BOATS } from './boats.mjs';
import { cloudShape, gradient, recolour } from './scenery.mjs';
import { PLANTS } from './plants.mjs';
import * as L from './landmarks.mjs';

const W = 1245,
  H = 300,
  SEA = 238; // y of the horizon

const shade = (id, stops) => gradient(stops).replace('id="g"', `id="${id}"`);
// Places [x, height above the horizon, size, drawing].
const on = (...things) => things.map(([x, up, size, inner]) => at([x, SEA - up, size], inner)).join('');
// Returns a drawing as it looks in coloured light, or through haze.
const lit = (colour, inner) => recolour(inner, c => through(c, colour));
const far = (air, share, inner) => recolour(inner, c => mix(c, air, share));
const cloud = ([x, y, size, kind], face, shade) => at([x, y, size], cloudShape(kind, face, shade));
const glow = (x, y, r, c, a = .8) =>
  `<radialGradient id="r${x}-${y}"><stop stop-color="${c}" stop-opacity="${a}"/><stop offset="1" stop-color="${c}" stop-opacity="0"/></radialGradient>` +
  dot(x, y, r, `url(#r${x}-${y})`);
const sun = (x, y, r, rim, face, halo) => glow(x, y, r * 3.6, halo) + dot(x, y, r, rim) + dot(x, y, r * .82, face);
const stars = (count, seed) => {
  const next = random(seed);
  return Array.from({ length: count }, () =>
    dot(next() * W, next() * SEA * .7, 1.6 + next() * 2.4, '#FFFFFF', `opacity="${(.4 + next() * .6).toFixed(2)}"`),
  ).join('');
};
const sand = (x, w, top = '#FFF0C4', edge = '#F2D79C') =>
  soft(`M${x - w},${SEA + 8} C${x - w * .5},${SEA - 16} ${x + w * .5},${SEA - 16} ${x + w},${SEA + 8}Z`, edge) +
  soft(`M${x - w * .9},${SEA + 4} C${x - w * .5},${SEA - 16} ${x + w * .5},${SEA - 16} ${x + w * .8},${SEA}Z`, top);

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
// A small boat with a sail
const sailing = (hull, cloth) =>
  line('M0,-6 V-62', '#8A5A34', 4) +
  soft('M5,-60 C30,-46 38,-28 38,-14 H5Z', cloth, 3) +
  soft('M-5,-52 C-22,-38 -28,-26 -28,-14 H-5Z', mix(cloth, '#FFFFFF', .55), 3) +
  soft('M-38,-8 H42 C38,4 32,12 24,14 H-24 C-32,10 -36,2 -38,-8Z', hull, 4) +
  soft('M-38,-8 H42 L40,-2 H-37Z', '#FFF6E0', 3);

// sky: from the top to the horizon. sea: from the horizon to the lower edge. light: x and colour of the reflection on
// the water. land: what is in front of the sky. afloat: what is partly under water. Coral Garden is under water, and
// `below` is the colour at its lower edge.
const VIEWS = {
  WorldTropical: {
    sky: ['#2797E6', '#7CD2F7', '#FFF3CF'],
    sea: ['#7DF0E4', '#27C3E0', '#1A82CC'],
    light: [1010, '#FFFBE6'],
    land: () =>
      sun(1010, 150, 50, '#FFE27A', '#FFF6CC', '#FFFFFF') +
      cloud([1170, 84, .6, 2], '#FFFFFF', '#C9EBFA') +
      at([-60, SEA + 8, .72], BAY.far()) + at([800, SEA + 8, .72], BAY.far()) +
      clip(box(0, 0, 400, H, 0, '#000'), at([-40, SEA + 6, .84], BAY.near())) +
      soft(`M460,${SEA + 14} C560,${SEA - 50} 660,${SEA - 74} 770,${SEA - 64} C880,${SEA - 52} 950,${SEA - 14} 1010,${SEA + 14}Z`, '#56BE88') +
      soft(`M520,${SEA - 18} C610,${SEA - 66} 700,${SEA - 74} 770,${SEA - 64} C710,${SEA - 56} 610,${SEA - 42} 520,${SEA - 18}Z`, '#83DB9C') +
      sand(750, 310) +
      on([756, 46, 1.85, LAND.lighthouse()], [862, 10, 2.2, LAND.hut()], [624, 10, 1.35, L.coconut()], [944, 2, 1.2, L.coconut()],
        [570, 2, 1, flip(L.coconut())]),
    afloat: () => on([1140, 8, 1.5, sailing('#F0574A', '#FFD34D')]),
  },
  WorldReef: {
    sky: ['#DE4A6C', '#FF9A5C', '#FFE9A4'],
    sea: ['#FFD28A', '#23B6A6', '#0D7888'],
    light: [750, '#FFEFB8'],
    land: () =>
      glow(750, 160, 420, '#FFF3B8', .95) + cloud([1140, 100, .66, 0], '#FFC9A0', '#F58A78') +
      far('#FFB274', .6, on([1060, 0, .8, L.volcano()], [400, 0, .6, L.volcano()])) +
      lit('#C07C98', `<g transform="translate(750 ${SEA + 2}) scale(1.75 1.25)">${L.volcano(true)}</g>`) +
      lit('#A07A98', sand(540, 100) + sand(970, 120) + on([506, 4, 1.7, L.coconut()], [566, 2, 1.3, flip(L.coconut())],
        [966, 4, 1.6, flip(L.coconut())], [1024, 2, 1.24, L.coconut()],
        [30, 0, 1.7, L.coconut()], [90, -2, 1.3, flip(L.coconut())], [1216, 0, 1.7, flip(L.coconut())])),
    afloat: () => lit('#E0A8A8', at([1124, SEA + 4, 1], L.galleon(true))),
  },
  WorldFjord: {
    sky: ['#1C68BE', '#63AEEC', '#EAF8FF'],
    sea: ['#D3F1F7', '#4AA2CA', '#23659A'],
    light: [270, '#FFFFFF'],
    land: () =>
      peak(90, 460, 136, '#9DBDE2') + peak(350, 400, 116, '#ABC8E8') + peak(1120, 480, 140, '#9DBDE2') +
      peak(560, 420, 140, '#86A9D8') + peak(950, 420, 128, '#86A9D8') +
      peak(756, 520, 206, '#6289C4') +
      hills(W, SEA, [[0, 26], [.1, 30], [.2, 14], [.34, 2], [.42, 14], [.52, 28], [.66, 26], [.76, 8], [.86, 4], [.94, 22], [1, 28]], '#3B7F78') +
      on([24, 24, 2.2, LAND.pine()], [86, 26, 1.7, LAND.pine()], [520, 10, 1.8, LAND.pine()], [582, 16, 2.4, LAND.pine()],
        [884, 18, 2.4, LAND.pine()], [944, 10, 1.8, LAND.pine()],
        [1170, 18, 1.8, LAND.pine()], [1220, 22, 2.4, LAND.pine()], [680, 18, 2.9, LAND.cabin()], [800, 18, 2.4, LAND.cabin()]),
    afloat: () => { const { back, front } = BOATS.BoatTug(); return on([1072, 4, .8, flip(back + front)]); },
  },
  WorldMist: {
    sky: ['#6676BA', '#D6A4C6', '#FFE6BC'],
    sea: ['#FFEBD6', '#5CACB0', '#276A88'],
    light: [520, '#FFF6E0'],
    land: () =>
      sun(520, 164, 44, '#FFEFC8', '#FFFBEA', '#FFF1D0') +
      far('#E6B6CC', .5, on([270, 0, 1, L.cliff(400, 124, '#7f92c4', .1)], [1050, 0, 1, L.cliff(420, 134, '#7f92c4', -.1)])) +
      on([780, 0, 1, L.cliff(440, 176, '#5a6fa8')], [20, 0, 1, L.cliff(300, 122, '#5a6fa8')], [1230, 0, 1, L.cliff(280, 132, '#5a6fa8')]) +
      soft(`M732,${SEA - 140} q28,-14 56,0 l8,70 l12,80 h-96 l12,-80Z`, '#FFFFFF') +
        line(`M746,${SEA - 122} V${SEA - 40} M766,${SEA - 96} V${SEA - 30} M782,${SEA - 126} V${SEA - 62}`, '#A9D2EC', 6) +
      [[706, 13], [734, 18], [766, 15], [794, 20], [822, 12]].map(([x, r]) => dot(x, SEA - 2, r, '#FFFFFF')).join('') +
      on([586, 0, 2, L.larch('#ff8a3c')], [646, 0, 1.5, L.larch('#ffd05a')], [906, 0, 1.6, L.larch('#ffb03c')], [966, 0, 2.1, L.larch('#ff7a3c')],
        [150, 0, 1.9, L.larch('#ff8a3c')], [212, 0, 1.4, L.larch('#ffd05a')], [1190, 0, 1.5, L.larch('#ffd05a')]) +
      L.mist(400, SEA - 26, 320, .75) + L.mist(1060, SEA - 70, 240, .7) + L.mist(762, SEA - 4, 320, .85),
    afloat: () => on([1080, 6, 1.25, L.longship()]),
  },
  WorldLagoon: {
    sky: ['#1E9FD2', '#3CC9DA', '#96F5E2'],
    below: '#1F78B4',
    land: () => {
      const ray = (x, w) => shape([[x, -10, 1], [x + w, -10, 1], [x + w - 120, H, 1], [x - 190, H, 1]], '#FFFFFF', 'opacity=".13"');
      const reef = (pts, c) => shape([[-20, H, 1], ...pts.map(([x, y]) => [x, SEA + 12 - y]), [W + 20, H, 1]], c);
      const grow = (...list) => on(...list.map(([x, size, kind, c]) => [x, -16, size, PLANTS[kind](c)]));
      return shade('bank', [[0, '#8FD8F0'], [.25, '#3F9FD6'], [1, '#1F78B4']]) + ray(300, 60) + ray(620, 120) + ray(980, 70) + ray(1260, 130) +
        reef([[0, 116], [90, 124], [180, 70], [300, 60], [420, 94], [520, 70], [700, 50], [900, 80], [1010, 124], [1100, 110],
          [1245, 130]], '#6FDCE0') +
        reef([[0, 60], [80, 74], [200, 40], [360, 50], [520, 32], [800, 30], [980, 54], [1120, 60], [1245, 81]], '#46C2D4') +
        grow([60, 2.5, 'fan', '#b06be8'], [176, 2.5, 'tubes', '#ffc83a'], [290, 2.2, 'branch', '#ff8f5c'], [430, 2.1, 'anemone', '#ff8fc0'],
          [536, 2.7, 'fan', '#9a6bf4'], [650, 2.7, 'tubes', '#ffc83a'],
          [880, 2.5, 'brain', '#ff9a4a'], [772, 3.7, 'branch', '#ff4f7e'], [950, 2.3, 'anemone', '#ff8fc0'], [1040, 2.2, 'fan', '#ff6f9a'],
            [1216, 2.6, 'branch', '#c86be8']) +
        soft(`M0,${H} V${SEA + 10} C200,${SEA - 2} 320,${SEA + 26} 560,${SEA + 14} S900,${SEA - 4} 1040,${SEA + 12} S1200,${SEA + 14} ${W},${SEA + 2} V${H}Z`, 'url(#bank)') +
        swimmer('fishClownfish', 1120, 146, 118) + swimmer('fishAngelfish', 400, 150, 84, true);
    },
  },
  WorldAzure: {
    sky: ['#0D5CDC', '#4AA4FF', '#E4F6FF'],
    sea: ['#A8EAFF', '#2A86F6', '#1846B8'],
    light: [290, '#FFFFFF'],
    land: () =>
      cloud([1150, 96, .5, 0], '#FFFFFF', '#BFE0FF') +
      far('#CFE6FF', .5, on([1140, 0, .86, L.village()], [330, 0, .7, L.village()])) +
      soft(`M470,${SEA + 14} C520,${SEA - 10} 560,${SEA - 22} 640,${SEA - 26} H880 C950,${SEA - 22} 990,${SEA - 6} 1030,${SEA + 14}Z`, '#F3E3D2') +
      on([590, 14, 2, L.windmill()], [674, 22, 2.6, L.cube(30, 24, false, '#ff9a5c')], [880, 20, 2.5, L.cube(32, 22)], [776, 24, 3, L.chapel()],
        [934, 14, 1.9, L.cypress()], [530, 6, 1.7, L.cypress()],
        [632, 8, 1.5, L.blossom()], [842, 10, 1.5, L.blossom()], [964, 2, 1.3, L.blossom()]),
    afloat: () => on([1084, 8, 1.4, sailing('#F0574A', '#FF9AC4')]),
  },
  WorldDeep: {
    sky: ['#2A1C7A', '#7B3FBC', '#FF9FCB'],
    sea: ['#F0A6E0', '#5C56CC', '#292A84'],
    light: [760, '#C8FFF4'],
    land: () =>
      stars(36, 5) +
      far('#C878D0', .45, on([310, 0, 1.9, LAND.toadstool()], [400, 0, 1.3, LAND.toadstool()], [1090, 0, 2, LAND.toadstool()])) +
      hills(W, SEA, [[0, 24], [.08, 30], [.2, 8], [.34, 0], [.44, 12], [.54, 28], [.68, 26], [.8, 6], [.9, 4], [1, 20]], '#4A3F9C') +
      on([60, 20, 2.2, LAND.toadstool(true)], [156, 12, 1.6, LAND.toadstool(true)], [630, 14, 2.2, LAND.toadstool(true)],
        [888, 14, 2.3, LAND.toadstool(true)], [536, 4, 1.5, LAND.toadstool(true)],
        [980, 2, 1.5, LAND.toadstool(true)], [1226, 12, 2, LAND.toadstool(true)], [760, 12, 2.9, LAND.toadstool(true)]),
  },
  WorldMoon: {
    sky: ['#0A1240', '#183C8A', '#4A9CCC'],
    sea: ['#A8EEF4', '#1F6FA4', '#0D285E'],
    light: [760, '#E6FBFF'],
    land: () =>
      stars(60, 3) + at([760, SEA - 62, .72], L.moon()) +
      on([60, 0, 1.6, L.needle(64, 76)], [200, 0, 1.5, L.needle(44, 50)], [1180, 0, 1.6, L.needle(68, 78)], [1050, 0, 1.5, L.needle(40, 46)]) +
      on([120, 0, 2.1, L.gem(true)], [1116, 0, 2.2, L.gem(true, '#d6c8ff')], [420, 0, 1.5, L.gem(true)]),
    afloat: () => on([760, 0, 1.5, L.ghostShip(true).replaceAll('#c8f2f0', '#7FB4D6')]),
  },
};

const glint = (x, y, long, colour, a) =>
  soft(`M${x - long},${y} Q${x},${y - 6} ${x + long},${y} Q${x},${y + 6} ${x - long},${y}Z`, colour, 0, `opacity="${a.toFixed(2)}"`);

export function postcard(world) {
  if (!VIEWS[world.skin]) throw new Error(`assets/drawing/postcards.mjs lacks a picture of ${world.skin}`);
  const { sky, sea, light, land, afloat } = VIEWS[world.skin];
  const water = () => {
    const crest = `M-60,${SEA} ${'q15,-5 30,0 t30,0 '.repeat(22)}`;
    return (
      soft(`${crest} V${H} H-60Z`, 'url(#sea)') +
      line(crest, '#F4FFFC', 4.5) +
      [0, 1].map(i => glint(light[0] + (i ? 12 : -8), SEA + 10 + i * 12, 110 - i * 30, light[1], .8 - i * .2)).join('') +
      [[90, 18], [330, 40], [560, 16], [1100, 24], [200, 50], [1190, 50], [440, 54]].map(([x, y]) => glint(x, SEA + y, 26 + y * .5, '#FFFFFF', .3)).join('')
    );
  };
  return svg(
    clip(
      box(0, 0, W, H, 10, '#000'),
      shade('sky', sky.map((c, i) => [[0, .55, 1][i], c])) +
        (sea ? shade('sea', sea.map((c, i) => [[0, .3, 1][i], c])) : '') +
        box(0, 0, W, sea ? SEA + 4 : H, 0, 'url(#sky)') +
        land() +
        (afloat?.() ?? '') + (sea ? water() : ''),
    ),
    { x0: 0, y0: 0, x1: W, y1: H },
    { mode: 'whole', scale: 1.15, group: `map-${world.skin}` },
  );
}

// The colour at the lower edge of a sea's picture
export const waterBelow = world => VIEWS[world.skin].below ?? VIEWS[world.skin].sea[2];
