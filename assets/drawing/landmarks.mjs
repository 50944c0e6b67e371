// Things on the shores of the second sea of each world, in daylight colours. They stand on 0,0. The parameter `on` is
// true while lamps are lit.
import { dark, light, shape, line, dot, glow, oval, solid } from './pen.mjs';
import { at, box, fade, ring, soft, starPath } from './svg.mjs';
import { halo, lamp } from './land.mjs';
import { PLANTS } from './plants.mjs';

const glass = (x, y, w, h) => box(x, y, w, h, Math.min(w, h) / 2.4, lamp('#ffd76a'));

// --- Palm Reef
// For each leaf: x and y of its tip, then of the point where it bends
const LEAVES = [[-34, -58, -14, -84], [-24, -84, -2, -94], [20, -96, 14, -98], [46, -78, 32, -92], [44, -50, 34, -78], [-18, -46, -4, -74]];
export const coconut = () =>
  line([[-6, 4], [-3, -26], [4, -52], [14, -76]], '#b98552', 6) +
  line([[-4, -2], [-1, -28], [6, -54]], '#dba971', 2) +
  LEAVES.map(([x, y, bendX, bendY], i) =>
    soft(`M14,-78 Q${bendX},${bendY} ${x},${y} Q${(x + bendX) / 2 + 4},${(y + bendY) / 2 + 14} 14,-78Z`, i % 2 ? '#3fbf74' : '#1f9c63', 2),
  ).join('') +
  dot(10, -74, 3.6, '#8a5a3a') +
  dot(17, -74, 3.6, '#a06a42');
// A steep green mountain
export const ridge = (w, h, c) =>
  solid(
    [[-w * 1.3, 14, 1], [-w * .6, -h * .34], [-w * .22, -h * .84], [-w * .08, -h, 1], [w * .1, -h * .94, 1], [w * .24, -h * .6], [w * .7, -h * .26],
      [w * 1.3, 14, 1]],
    c,
    () =>
      shape([[-w * .08, -h - 4, 1], [w * 2, -h, 1], [w * 2, 20, 1], [w * .2, 20, 1], [w * .3, -h * .2], [w * .02, -h * .5]], dark(c, .16)) +
      shape([[-w * 2, -h, 1], [-w * .1, -h - 4, 1], [-w * .14, -h * .66], [-w * .36, -h * .5], [-w * .4, -h * .2], [-w * .9, 20, 1], [-w * 2, 20, 1]], light(c, .3)),
    { shade: 0 },
  );
export const sandbar = w => oval(0, 3, w, 7, '#fff4d2') + oval(w * -.12, -1, w * .72, 3.5, '#ffffff');
// A volcano that always smokes, and glows while lamps are lit.
export const volcano = on =>
  fade(.4, [[5, -128, 8], [14, -138, 10], [28, -144, 9]].map(puff => dot(...puff, '#fff6ee')).join('')) +
  halo(on, 2, -118, 58, '#ff9a4a') +
  solid(
    [[-104, 12, 1], [-60, -34], [-24, -92], [-14, -118, 1], [-4, -112], [8, -113], [18, -118, 1], [30, -88], [64, -36], [112, 12, 1]],
    '#7d6a8e',
    () =>
      shape([[20, -122, 1], [130, 20, 1], [40, 20, 1], [22, -60], [12, -112, 1]], '#655579') +
      shape([[-110, 20, 1], [-70, -28], [-42, -44], [-24, -26], [-4, -42], [22, -24], [48, -40], [74, -26], [120, 20, 1]], '#3fae7c') +
      shape([[-110, 24, 1], [-80, -12], [-40, -20], [0, -8], [50, -20], [120, 24, 1]], '#63c98f'),
  ) +
  shape(
    [[-14, -118, 1], [-4, -112], [8, -113], [18, -118, 1], [13, -100], [11, -74], [6, -98], [0, -82], [-5, -102]],
    on ? lamp('#ff7a3a') : '#ff8a5a',
  ) +
  line([[-12, -117], [-4, -112], [8, -113], [16, -117]], on ? lamp('#ffe08a') : '#ffc27a', 3);
export const galleon = on =>
  halo(on, -44, -34, 30) +
  at(
    [0, 0, 1, -9],
    line([[-18, -20], [-18, -104]], '#8a5f3c', 5) +
      line([[26, -18], [26, -78]], '#8a5f3c', 5) +
      line([[-40, -78], [8, -78]], '#8a5f3c', 3) +
      line([[8, -58], [46, -58]], '#8a5f3c', 3) +
      shape([[-38, -76, 1], [4, -76, 1], [8, -54], [0, -38, 1], [-12, -46], [-24, -34, 1], [-36, -44], [-42, -56]], '#fff3dc') +
      shape([[10, -56, 1], [44, -56, 1], [46, -40], [36, -30, 1], [26, -38], [12, -28, 1]], '#ffe3c0') +
      solid(
        [[-66, -44, 1], [-40, -42, 1], [-34, -22, 1], [40, -20, 1], [70, -34, 1], [58, -4], [40, 14], [-46, 14], [-62, -10]],
        '#a8693c',
        () =>
          line([[-70, -12], [0, -6], [70, -14]], '#7a4728', 3) +
          [-20, 0, 20].map(x => box(x - 4, -17, 8, 7, 2, '#5b3420')).join('') +
          shape([[-8, 20, 1], [-2, -3], [10, 1], [14, 20, 1]], '#5b3420'),
      ),
  ) +
  glass(-50, -40, 7, 8);

// --- Misty Fjord
export const larch = (c = '#f2a23c') =>
  line([[0, 3], [0, -30]], '#7a5238', 4) +
  [[15, -10, 20], [12, -22, 19], [8, -34, 20]].map(([w, y, h], i) =>
    solid(
      [[-w, y], [-w * .4, y - h * .6], [0, y - h - 2], [w * .4, y - h * .6], [w, y], [0, y + 4]],
      [dark(c, .16), c, light(c, .25)][i],
      undefined,
      { shade: 2, lit: 1 },
    ),
  ).join('');
// A bank of fog whose edges fade out
export const mist = (x, y, w, a) => {
  const id = `mist${Math.round(x)}-${Math.round(y)}`;
  return (
    `<radialGradient id="${id}"><stop offset=".2" stop-color="#ffffff" stop-opacity="${a}"/><stop offset="1" stop-color="#ffffff" stop-opacity="0"/></radialGradient>` +
    [[0, 0, 1.2], [-.3, 6, .8], [.3, -6, .8]].map(([dx, dy, k]) => oval(x + dx * w, y + dy, (w * k) / 2, 12, `url(#${id})`)).join('')
  );
};
// A cliff with heather on top. falls: where its waterfalls are, as shares of its width from the middle
export const cliff = (w, h, c, ...falls) =>
  solid(
    [[-w * .62, 14, 1], [-w * .5, -h * .46], [-w * .44, -h * .78, 1], [-w * .3, -h * .84, 1], [-w * .16, -h, 1], [w * .04, -h * .88, 1],
      [w * .2, -h * .93, 1], [w * .38, -h * .7, 1], [w * .46, -h * .4], [w * .62, 14, 1]],
    c,
    () =>
      [[-.32, .5], [-.02, .6], [.22, .4]].map(([x, y], i) =>
        shape([[w * x, -h * 1.1, 1], [w * (x + .12), -h * 1.1, 1], [w * (x + .1), -h * y, 1], [w * (x + .22), 20, 1], [w * (x + .02), 20, 1]],
          i % 2 ? light(c, .14) : dark(c, .12)),
      ).join('') +
      shape([[-w, -h * 1.2, 1], [w, -h * 1.2, 1], [w * .5, -h * .5], [w * .3, -h * .72, 1], [w * .16, -h * .8], [w * .02, -h * .74, 1],
        [-w * .12, -h * .86], [-w * .28, -h * .7, 1], [-w * .4, -h * .66], [-w, -h * .4, 1]], '#c48fb4'),
    { shade: 0 },
  ) +
  falls.map(x =>
    soft(`M${w * x - 4.5},${-h * .84} q4.5,-4 9,0 l2,${h * .5} l3,${h * .4} h-19 l3,${-h * .4}Z`, '#ffffff') +
    line([[w * x, -h * .74], [w * x, -h * .1]], '#cfe6f4', 2),
  ).join('');
// A wooden stave church, with one roof above the other
export const stave = on => {
  const roof = (w, y, h) =>
    solid([[-w, y, 1], [-w * .55, y - h * .5], [0, y - h, 1], [w * .55, y - h * .5], [w, y, 1]], '#5a4a5e', undefined, { shade: 2.4, lit: 1.4 });
  return (
    halo(on, 0, -14, 46) +
    box(-26, -22, 52, 24, 1, '#8a5a44') +
    glass(-19, -15, 6, 10) +
    glass(13, -15, 6, 10) +
    box(-6, -17, 12, 19, 5, '#4a3040') +
    roof(35, -18, 22) +
    box(-16, -46, 32, 16, 1, '#9c684c') +
    glass(-3, -42, 6, 8) +
    roof(23, -42, 22) +
    box(-8, -70, 16, 14, 1, '#8a5a44') +
    roof(14, -66, 34) +
    at([0, -106], soft(starPath(5, 7, 3), '#e9b84a', 2)) +
    [-1, 1].map(side => line([[35 * side, -18], [42 * side, -26]], '#5a4a5e', 3)).join('')
  );
};
export const longship = on =>
  line([[0, -6], [0, -66]], '#7a5238', 4) +
  solid([[-28, -62, 1], [28, -62, 1], [32, -40], [27, -20, 1], [0, -15], [-27, -20, 1], [-24, -40]], '#fff3e0', () =>
    [-30, -10, 10, 30].map(x => box(x - 5, -70, 10, 60, 0, '#d9534a')).join(''),
  ) +
  line([[-50, -10], [-62, -24], [-60, -42], [-68, -46]], '#8a5a3a', 6) +
  line([[50, -10], [62, -24], [60, -40], [54, -44]], '#8a5a3a', 6) +
  solid([[-56, -16, 1], [-20, -9], [20, -9], [56, -16, 1], [42, 8], [-42, 8]], '#a8693c', undefined, { shade: 3 }) +
  [-30, -15, 0, 15, 30].map((x, i) => dot(x, -6, 6, i % 2 ? '#f2a23c' : '#4f9a94') + dot(x, -6, 2, '#fff3e0')).join('') +
  halo(on, -56, -48, 22) +
  dot(-58, -50, 4, lamp('#ffe08a'));
export const stones = on =>
  halo(on, 0, -28, 50, '#8fe8dc') +
  [[-34, 6, .6, -7], [32, 6, .7, 6], [0, 2, 1, 0]].map(where => at(where, PLANTS.rune(lamp('#8fe8dc')))).join('');

// --- Coral Garden
// A tall rock with forest on top
export const karst = (w, h) =>
  solid(
    [[-w * .8, 14, 1], [-w * .7, -h * .6], [-w * .3, -h], [w * .3, -h * .96], [w * .66, -h * .5], [w * .8, 14, 1]],
    '#dca88c',
    () =>
      [[-.5, .3], [-.08, .24], [.28, .2]].map(([x, wide]) =>
        shape([[x * w, -h, 1], [(x + wide) * w, -h, 1], [(x + wide * .8) * w, 20, 1], [(x - .06) * w, 20, 1]], '#a87c98'),
      ).join('') +
      shape([[-w, -h * 1.2, 1], [w, -h * 1.2, 1], [w * .9, -h * .4], [w * .5, -h * .62], [w * .2, -h * .5], [-w * .1, -h * .72], [-w * .4, -h * .5], [-w, -h * .48]], '#2fae62') +
      shape([[-w, -h * 1.2, 1], [w, -h * 1.2, 1], [w * .5, -h * .76], [w * .16, -h * .7], [-w * .12, -h * .84], [-w * .46, -h * .7], [-w, -h * .6]], '#6fd06c'),
    { shade: 0 },
  );

// --- Blue Lagoon
const WALL = '#ffffff', SHADED = '#dfe8f6', BLUE = '#2f7fe8';
export const chapel = on =>
  halo(on, 10, -12, 30) +
  box(-17, -24, 34, 28, 2, WALL) +
  box(5, -24, 12, 28, 2, SHADED) +
  soft('M-15,-23 C-15,-46 15,-46 15,-23Z', BLUE) +
  soft('M-11,-26 C-9,-38 -2,-40 2,-39 C-4,-36 -6,-32 -6,-26Z', light(BLUE, .4)) +
  dot(0, -43, 3, '#f2c14a') +
  box(-10, -12, 9, 16, 4.5, BLUE) +
  glass(7, -16, 6, 8);
export const cube = (w, h, on, door = BLUE) =>
  halo(on, w * .24, -h * .6, 18) +
  box(-w / 2, -h, w, h + 3, 1.6, WALL) +
  box(w * .16, -h, w * .34, h + 3, 1.6, SHADED) +
  box(-w / 2 - 1.5, -h - 2, w + 3, 4, 1.6, '#f6f9ff') +
  box(-w * .32, -h * .52, w * .24, h * .52 + 2, 2, door) +
  glass(w * .14, -h * .74, w * .2, h * .3);
export const windmill = on =>
  halo(on, 0, -24, 34) +
  solid([[-13, 4, 1], [-10, -42, 1], [10, -42, 1], [13, 4, 1]], WALL, () => box(4, -50, 20, 60, 0, SHADED), { shade: 0 }) +
  solid([[-14, -40, 1], [0, -60], [14, -40, 1]], '#c98a5a', undefined, { shade: 2 }) +
  glass(-3, -28, 6, 8) +
  box(-4, -10, 8, 14, 4, BLUE) +
  [12, 72, 132, 192, 252, 312].map(turn =>
    at([-2, -44, 1, turn], line([[0, 0], [0, -29]], '#a8713f', 1.8) + soft('M1,-8 L10,-26 L1,-28Z', '#fffaf0')),
  ).join('') +
  dot(-2, -44, 3, '#a8713f');
export const cypress = () =>
  soft('M0,-40 C8,-24 8,-8 4,3 H-4 C-8,-8 -8,-24 0,-40Z', '#2f8f72') + soft('M-1,-36 C-6,-22 -6,-10 -4,-2 C-1,-12 0,-24 -1,-36Z', '#4fb58c');
export const blossom = () =>
  [[-11, -4, 8], [0, -10, 11], [12, -4, 9]].map(([x, y, r], i) => dot(x, y, r, i % 2 ? '#ff5fa2' : '#e8458c')).join('') +
  [[-6, -12], [5, -15], [12, -8], [-12, -7]].map(([x, y]) => dot(x, y, 2.4, '#ffb3d4')).join('');
// An islet covered with white houses
export const village = on =>
  solid(
    [[-84, 12, 1], [-78, -10], [-58, -16, 1], [-50, -34], [-30, -38, 1], [-22, -56], [20, -58, 1], [30, -38], [50, -34, 1], [60, -14], [80, -8], [88, 12, 1]],
    '#f3e3d2',
    undefined,
    { shade: 5 },
  ) +
  [[0, -56, 1, windmill(on)], [-34, -37, 1, cube(20, 16, on)], [38, -34, 1, chapel(on)], [-14, -36, .9, cypress()],
    [10, -32, 1, cube(24, 18, on, '#ff9a5c')], [-62, -12, 1, cube(22, 18, on, '#ff9a5c')], [-36, -10, 1.12, chapel(on)], [-8, -8, 1, cube(22, 16, on)],
    [62, -8, 1, cube(24, 18, on)], [32, -6, 1, cube(22, 17, on)], [13, -2, .6, blossom()], [46, -2, .5, blossom()], [-80, -2, .5, blossom()],
  ].map(([x, y, s, house]) => at([x, y, s], house)).join('');

// --- Lantern Slope
// A tower of rock with moss on top
export const pillar = (w, h) =>
  solid(
    [[-w * 1.1, 14, 1], [-w * .7, -h * .5], [-w * .4, -h], [w * .3, -h * 1.04], [w * .7, -h * .45], [w * 1.2, 14, 1]],
    '#6c5cd0',
    () =>
      shape([[-w * 2, 20, 1], [-w * 2, -h * 1.2, 1], [-w * .3, -h * 1.2, 1], [-w * .1, -h * .7], [-w * .4, -h * .4], [-w * .2, 20, 1]], '#4c3cae') +
      shape([[-w * 2, -h * 1.3, 1], [w * 2, -h * 1.3, 1], [w, -h * .6], [w * .4, -h * .78], [w * .1, -h * .62], [-w * .2, -h * .8], [-w, -h * .62]], '#d83cb4'),
    { shade: 0 },
  );
// A tree in blossom
export const bloom = c =>
  line([[0, 3], [1, -10], [0, -20]], '#7a4a6a', 4) +
  [[-11, -20, 9], [11, -21, 9], [0, -29, 12]].map(q => dot(...q, dark(c, .14))).join('') +
  [[-11, -23, 7], [10, -24, 6.5], [0, -32, 9.5]].map(q => dot(...q, c)).join('') +
  dot(3, -36, 4.5, light(c, .5));
const lantern = (on, x, y, c) =>
  halo(on, x, y, 15, c) + line([[x, y - 10], [x, y - 5]], '#4a3a6a', 1.4) + oval(x, y, 5.6, 6.4, lamp(c)) + oval(x - 1, y, 2, 5.4, lamp(light(c, .5))) +
  box(x - 3, y - 7.4, 6, 2.4, 1, '#4a3a6a') + box(x - 3, y + 5, 6, 2.4, 1, '#4a3a6a');
// Lanterns on a rope between two posts
export const lanterns = on =>
  [-42, 42].map(x => line([[x, 4], [x, -44]], '#6a4668', 3.4)).join('') +
  line([[-42, -42], [-22, -34], [0, -31], [22, -34], [42, -42]], '#4a3a6a', 1.6) +
  [[-26, -25, '#ff8a4a'], [-9, -21, '#ffd05a'], [9, -21, '#ff6f8a'], [26, -25, '#ffd05a']].map(([x, y, c]) => lantern(on, x, y, c)).join('');
export const teahouse = (on, roof = '#f03048') =>
  box(-17, -20, 34, 23, 1, '#fff0dc') +
  box(6, -20, 11, 23, 1, '#ecd2d4') +
  glass(-13, -15, 8, 9) + glass(6, -15, 8, 9) +
  box(-3, -13, 7, 16, 1, '#a84a5a') +
  solid([[-27, -20, 1], [-14, -26], [-8, -36, 1], [8, -36, 1], [14, -26], [27, -20, 1], [0, -17]], roof, undefined, { shade: 2 }) +
  box(-7, -42, 14, 8, 1, '#fff0dc') +
  solid([[-17, -40, 1], [-6, -46], [0, -54, 1], [6, -46], [17, -40, 1], [0, -38]], roof, undefined, { shade: 2 }) +
  lantern(on, -23, -10, '#ff8a4a') + lantern(on, 23, -10, '#ffd05a');

// --- Moonlight Trench
export const moon = () =>
  glow(0, 0, 244, '#cfe9ff', .45, .82) +
  dot(0, 0, 206, '#dfeaf6') +
  dot(8, 6, 194, '#f6fbff') +
  [[-84, -60, 42], [46, 54, 56], [82, -72, 26], [-62, 92, 30], [-8, -118, 20], [-130, 28, 22], [122, 26, 18], [-10, -18, 16]].map(([x, y, r]) =>
    dot(x, y, r, '#cfdff0') + dot(x + r * .14, y + r * .16, r * .82, '#dfeaf6'),
  ).join('');
export const needle = (w, h) =>
  shape([[-w, 14, 1], [-w * .5, -h * .55, 1], [-w * .1, -h, 1], [w * .45, -h * .6, 1], [w, 14, 1]], '#4f7cb8') +
  shape([[-w * .1, -h, 1], [w * .45, -h * .6, 1], [w, 14, 1], [w * .5, 14, 1], [w * .12, -h * .55, 1]], '#7fb0dc');
export const gem = (on, c = '#8ff5e6') =>
  halo(on, 0, -16, 30, c) +
  [[-9, 20, -7, 5], [9, 16, 8, 5], [0, 32, 1, 6]].map(([x, h, lean, w]) =>
    shape([[x - w, 4, 1], [x + lean - w, -h * .7, 1], [x + lean, -h, 1], [x + lean + w, -h * .7, 1], [x + w, 4, 1]], lamp(c)) +
    shape([[x, 4, 1], [x + lean, -h, 1], [x + lean + w, -h * .7, 1], [x + w, 4, 1]], lamp(dark(c, .25))),
  ).join('');
// A ring of stone with moonlight in it
export const moongate = on =>
  halo(on, 0, -46, 72, '#a8f5ff') +
  dot(0, -46, 32, lamp('#7fe0f0'), 'opacity=".45"') +
  ring(0, -46, 36, '#4a6a9c', 13) +
  ring(-1.5, -48, 39, '#86aacc', 3) +
  [0, 45, 90, 135, 180, 225, 270, 315].map(turn => at([0, -46, 1, turn], dot(0, -36, 3.4, lamp('#c8fff6')))).join('') +
  solid([[-42, 6, 1], [-34, -14, 1], [34, -14, 1], [42, 6, 1]], '#4a6a9c', undefined, { shade: 3 });
export const ghostShip = on =>
  halo(on, 0, -40, 84, '#8ff5e6') +
  [[-26, 92, 20], [14, 108, 24], [46, 76, 17]].map(([x, h, w]) =>
    line([[x, -14], [x, -h]], '#3b5580', 4) +
    fade(.85, shape([[x - w, 8 - h, 1], [x + w, 8 - h, 1], [x + w * 1.15, -h * .55], [x + w * .8, -26, 1], [x + w * .2, -36], [x - w * .3, -25, 1],
      [x - w * .9, -34, 1], [x - w * .7, -h * .6]], '#c8f2f0')),
  ).join('') +
  solid([[-66, -38, 1], [-44, -34, 1], [-38, -18, 1], [46, -18, 1], [88, -40, 1], [62, 0], [50, 10], [-48, 10], [-62, -8]], '#35507c', () =>
    line([[-70, -8], [0, -4], [80, -16]], '#5f86ac', 3),
  ) +
  [-50, -26, -6, 14, 34].map((x, i) => dot(x, i ? -8 : -24, 4, lamp('#a8fff0'))).join('');
