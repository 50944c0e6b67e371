// A picture of each sea, for the list of stages and for the announcement of a new stage. In the list, the stage's name is
// on the sky and the player's progress on the water, so both are calm, and the landmark stands between them. In a wide
// window, the list continues the picture with mirrored copies: whatever exists only once is at least 230 units from the
// left and right edges. In the announcement, a text is on the water below the landmark.
import { mix, random, shape, through } from './pen.mjs';
import { at, box, clip, dot, flip, line, soft, svg } from './svg.mjs';
import { BAY, LAND, hills, lamp } from './land.mjs';
import { swimmer } from './afloat.mjs';
import { BOATS } from './boats.mjs';
import { cloudShape, gradient, recolour } from './scenery.mjs';
import { PLANTS } from './plants.mjs';
import * as L from './landmarks.mjs';

const W = 1245,
  H = 300,
  SEA = 208; // y of the horizon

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
    dot(next() * W, next() * SEA * .7, 1.6 + next() * 2.4, lamp('#FFFFFF'), `opacity="${(.4 + next() * .6).toFixed(2)}"`),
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
    sea: ['#7DF0E4', '#1FB0DA', '#1476C4'],
    light: [930, '#FFFBE6'],
    land: () =>
      sun(930, 104, 42, '#FFE27A', '#FFF6CC', '#FFFFFF') +
      cloud([1130, 84, .56, 2], '#FFFFFF', '#C9EBFA') +
      at([-60, SEA + 8, .6], BAY.far()) + at([820, SEA + 8, .6], BAY.far()) +
      clip(box(0, 0, 400, H, 0, '#000'), at([-60, SEA + 6, .7], BAY.near())) +
      soft(`M470,${SEA + 14} C570,${SEA - 42} 660,${SEA - 60} 770,${SEA - 52} C880,${SEA - 42} 950,${SEA - 12} 1010,${SEA + 14}Z`, '#56BE88') +
      soft(`M530,${SEA - 14} C620,${SEA - 54} 700,${SEA - 60} 770,${SEA - 52} C710,${SEA - 46} 610,${SEA - 34} 530,${SEA - 14}Z`, '#83DB9C') +
      sand(750, 300) +
      on([756, 38, 1.75, LAND.lighthouse()], [862, 8, 2, LAND.hut()], [630, 8, 1.25, L.coconut()], [944, 2, 1.1, L.coconut()], [574, 2, .95, flip(L.coconut())]),
    afloat: () => on([440, 6, 1.3, sailing('#F0574A', '#FFD34D')]),
  },
  WorldReef: {
    sky: ['#DE4A6C', '#FF9A5C', '#FFE9A4'],
    sea: ['#FFD28A', '#1FA69C', '#0D7080'],
    light: [740, '#FFEFB8'],
    land: () =>
      glow(740, 140, 400, '#FFF3B8', .95) +
      far('#FFB274', .6, on([1050, 0, .7, L.volcano()], [400, 0, .55, L.volcano()])) +
      lit('#C07C98', `<g transform="translate(740 ${SEA + 2}) scale(1.75 1.1)">${L.volcano(true)}</g>`) +
      lit('#A07A98', sand(520, 90) + on([494, 4, 1.4, L.coconut()], [550, 2, 1.1, flip(L.coconut())],
        [30, 0, 1.6, L.coconut()], [90, -2, 1.2, flip(L.coconut())], [1140, 0, 1.2, L.coconut()], [1210, 0, 1.6, flip(L.coconut())])),
    afloat: () => lit('#E0A8A8', at([944, SEA + 4, .92], L.galleon(true))),
  },
  WorldFjord: {
    sky: ['#1C68BE', '#63AEEC', '#EAF8FF'],
    sea: ['#D3F1F7', '#3F94C0', '#1F5C92'],
    light: [400, '#FFFFFF'],
    land: () =>
      peak(90, 400, 104, '#9DBDE2') + peak(340, 360, 92, '#ABC8E8') + peak(1130, 420, 106, '#9DBDE2') +
      peak(560, 360, 112, '#86A9D8') + peak(960, 360, 104, '#86A9D8') +
      peak(756, 460, 150, '#6289C4') +
      hills(W, SEA, [[0, 22], [.1, 26], [.2, 12], [.34, 2], [.42, 12], [.52, 24], [.66, 22], [.76, 8], [.86, 4], [.94, 18], [1, 24]], '#3B7F78') +
      on([24, 20, 1.9, LAND.pine()], [86, 22, 1.5, LAND.pine()], [520, 8, 1.6, LAND.pine()], [578, 14, 2.1, LAND.pine()],
        [884, 14, 2.1, LAND.pine()], [1090, 8, 1.5, LAND.pine()],
        [1160, 16, 1.6, LAND.pine()], [1216, 18, 2.1, LAND.pine()], [680, 14, 2.7, LAND.cabin(true)], [800, 14, 2.3, LAND.cabin(true)]),
    afloat: () => { const { back, front } = BOATS.BoatTug(); return on([964, 4, .7, flip(back + front)]); },
  },
  WorldMist: {
    sky: ['#6676BA', '#D6A4C6', '#FFE6BC'],
    sea: ['#FFEBD6', '#4D9FA8', '#235F80'],
    light: [480, '#FFF6E0'],
    land: () =>
      sun(480, 146, 40, '#FFEFC8', '#FFFBEA', '#FFF1D0') +
      far('#E6B6CC', .5, on([270, 0, 1, L.cliff(400, 104, '#7f92c4', .1)], [1050, 0, 1, L.cliff(420, 110, '#7f92c4', -.1)])) +
      on([776, 0, 1, L.cliff(430, 148, '#5a6fa8')], [20, 0, 1, L.cliff(300, 104, '#5a6fa8')], [1230, 0, 1, L.cliff(280, 110, '#5a6fa8')]) +
      soft(`M732,${SEA - 116} q28,-12 56,0 l8,58 l12,66 h-96 l12,-66Z`, '#FFFFFF') +
        line(`M746,${SEA - 100} V${SEA - 34} M766,${SEA - 80} V${SEA - 26} M782,${SEA - 104} V${SEA - 52}`, '#A9D2EC', 6) +
      [[706, 13], [734, 18], [766, 15], [794, 20], [822, 12]].map(([x, r]) => dot(x, SEA - 2, r, '#FFFFFF')).join('') +
      on([586, 0, 1.7, L.larch('#ff8a3c')], [640, 0, 1.3, L.larch('#ffd05a')], [868, 0, 1.7, L.larch('#ff7a3c')],
        [150, 0, 1.6, L.larch('#ff8a3c')], [212, 0, 1.2, L.larch('#ffd05a')], [1100, 0, 1.6, L.larch('#ff8a3c')], [1190, 0, 1.3, L.larch('#ffd05a')]) +
      L.mist(400, SEA - 22, 320, .75) + L.mist(1080, SEA - 56, 240, .7) + L.mist(762, SEA - 4, 320, .85),
    afloat: () => on([946, 6, 1.1, L.longship(true)]),
  },
  WorldLagoon: {
    sky: ['#1E9FD2', '#3CC9DA', '#96F5E2'],
    below: '#1F78B4',
    land: () => {
      const ray = (x, w) => shape([[x, -10, 1], [x + w, -10, 1], [x + w - 120, H, 1], [x - 190, H, 1]], '#FFFFFF', 'opacity=".13"');
      const reef = (pts, c) => shape([[-20, H, 1], ...pts.map(([x, y]) => [x, SEA + 12 - y * .8]), [W + 20, H, 1]], c);
      const grow = (...list) => on(...list.map(([x, size, kind, c]) => [x, -12, size * .88, PLANTS[kind](c)]));
      return shade('bank', [[0, '#6CC4E8'], [.25, '#3590CC'], [1, '#1F78B4']]) + ray(300, 60) + ray(620, 120) + ray(980, 70) + ray(1260, 130) +
        reef([[0, 116], [90, 124], [180, 70], [300, 60], [420, 94], [520, 70], [700, 50], [900, 80], [1010, 124], [1100, 110],
          [1245, 130]], '#6FDCE0') +
        reef([[0, 60], [80, 74], [200, 40], [360, 50], [520, 32], [800, 30], [980, 54], [1120, 60], [1245, 81]], '#46C2D4') +
        grow([60, 2.5, 'fan', '#b06be8'], [176, 2.5, 'tubes', '#ffc83a'], [290, 2.2, 'branch', '#ff8f5c'], [430, 2.1, 'anemone', '#ff8fc0'],
          [536, 2.7, 'fan', '#9a6bf4'], [650, 2.7, 'tubes', '#ffc83a'],
          [880, 2.5, 'brain', '#ff9a4a'], [772, 3.4, 'branch', '#ff4f7e'], [1060, 2.3, 'anemone', '#ff8fc0'], [1140, 2.2, 'fan', '#ff6f9a'],
            [1216, 2.4, 'branch', '#c86be8']) +
        soft(`M0,${H} V${SEA + 10} C200,${SEA - 2} 320,${SEA + 22} 560,${SEA + 12} S900,${SEA - 4} 1040,${SEA + 10} S1200,${SEA + 12} ${W},${SEA + 2} V${H}Z`, 'url(#bank)') +
        swimmer('fishClownfish', 936, 138, 124) + swimmer('fishAngelfish', 400, 150, 84, true);
    },
  },
  WorldAzure: {
    sky: ['#0D5CDC', '#4AA4FF', '#E4F6FF'],
    sea: ['#A8EAFF', '#227CEE', '#1846B8'],
    light: [400, '#FFFFFF'],
    land: () =>
      far('#CFE6FF', .5, on([1140, 0, .78, L.village()], [330, 0, .64, L.village()])) +
      soft(`M470,${SEA + 14} C520,${SEA - 10} 560,${SEA - 20} 640,${SEA - 22} H880 C950,${SEA - 20} 990,${SEA - 6} 1030,${SEA + 14}Z`, '#F3E3D2') +
      on([590, 12, 1.9, L.windmill(true)], [674, 18, 2.4, L.cube(30, 24, true, '#ff9a5c')], [880, 18, 2.3, L.cube(32, 22, true)], [776, 20, 2.7, L.chapel(true)],
        [928, 12, 1.7, L.cypress()], [530, 6, 1.5, L.cypress()],
        [632, 8, 1.4, L.blossom()], [842, 8, 1.4, L.blossom()]),
    afloat: () => on([972, 8, 1.2, sailing('#F0574A', '#FF9AC4')]),
  },
  WorldDeep: {
    sky: ['#2A1C7A', '#7B3FBC', '#FF9FCB'],
    sea: ['#F0A6E0', '#5650C4', '#292A84'],
    light: [760, '#C8FFF4'],
    land: () =>
      stars(36, 5) +
      far('#C878D0', .45, on([310, 0, 1.7, LAND.toadstool()], [400, 0, 1.2, LAND.toadstool()], [1090, 0, 1.8, LAND.toadstool()])) +
      hills(W, SEA, [[0, 20], [.08, 26], [.2, 8], [.34, 0], [.44, 10], [.54, 24], [.68, 22], [.8, 6], [.9, 4], [1, 16]], '#4A3F9C') +
      on([60, 16, 2, LAND.toadstool(true)], [156, 10, 1.4, LAND.toadstool(true)], [630, 12, 2, LAND.toadstool(true)],
        [888, 12, 2.1, LAND.toadstool(true)], [536, 4, 1.4, LAND.toadstool(true)],
        [980, 2, 1.4, LAND.toadstool(true)], [1226, 10, 1.8, LAND.toadstool(true)], [760, 10, 2.6, LAND.toadstool(true)]),
  },
  WorldMoon: {
    sky: ['#0A1240', '#183C8A', '#4A9CCC'],
    sea: ['#A8EEF4', '#1B689C', '#0D285E'],
    light: [790, '#E6FBFF'],
    land: () =>
      stars(60, 3) + at([790, SEA - 56, .56], L.moon().replace(/#(?:dfeaf6|f6fbff)/g, lamp)) +
      on([60, 0, 1.4, L.needle(64, 76)], [200, 0, 1.3, L.needle(44, 50)], [1180, 0, 1.4, L.needle(68, 78)], [1050, 0, 1.3, L.needle(40, 46)]) +
      on([120, 0, 1.9, L.gem(true)], [1116, 0, 2, L.gem(true, '#d6c8ff')], [420, 0, 1.4, L.gem(true)]),
    afloat: () => on([784, 0, 1.2, L.ghostShip(true).replaceAll('#c8f2f0', '#7FB4D6')]),
  },
};

const glint = (x, y, long, colour, a) =>
  soft(`M${x - long},${y} Q${x},${y - 6} ${x + long},${y} Q${x},${y + 6} ${x - long},${y}Z`, colour, 0, `opacity="${a.toFixed(2)}"`);

function scene(world) {
  if (!VIEWS[world.skin]) throw new Error(`assets/drawing/postcards.mjs lacks a picture of ${world.skin}`);
  const { sky, sea, light, land, afloat } = VIEWS[world.skin];
  const water = () => {
    const crest = `M-60,${SEA} ${'q15,-5 30,0 t30,0 '.repeat(22)}`;
    return soft(`${crest} V${H} H-60Z`, 'url(#sea)') + line(crest, '#F4FFFC', 4.5) + glint(light[0], SEA + 10, 110, light[1], .8);
  };
  return (
    shade('sky', sky.map((c, i) => [[0, .55, 1][i], c])) +
    (sea ? shade('sea', sea.map((c, i) => [[0, .22, 1][i], c])) : '') +
    box(0, 0, W, sea ? SEA + 4 : H, 0, 'url(#sky)') +
    land() + (afloat?.() ?? '') + (sea ? water() : '')
  );
}

const CARD = { x0: 0, y0: 0, x1: W, y1: H };
export const postcard = world => svg(scene(world), CARD, { mode: 'whole', scale: 1.05, group: `map-${world.skin}` });

// What still shines in the picture of a locked stage, which the game darkens: its lamps, and light on the landmark.
// Their light is soft, so less than half the resolution is enough.
export function lights(world) {
  const drawn = scene(world),
    lamps = recolour(drawn, () => '#000000').replace(/rgb\([\d,]+\)/g, '#FFFFFF').replace(/(id="|url\(#)/g, '$1lit-'),
    landmark = `<g transform="translate(770 160) scale(1.6 1)">${glow(0, 0, 260, '#FFFFFF')}</g>`;
  return svg(`<mask id="lit">${lamps}${landmark}</mask><g mask="url(#lit)">${drawn}</g>`, CARD, { mode: 'whole', scale: .45, group: 'map-lights' });
}

// The colour at the lower edge of a sea's picture
export const waterBelow = world => VIEWS[world.skin].below ?? VIEWS[world.skin].sea[2];
