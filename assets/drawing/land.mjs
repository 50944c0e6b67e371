// Things on the shores, in daylight colours. The parameter `on` is true while lamps are lit.
import { dark, shape, line, dot, glow, oval, solid } from './pen.mjs';
import { at as put, box, clip, soft } from './svg.mjs';

// The colour of something that gives off light. Written as rgb(), it isn't changed by recolour() in scenery.mjs, which
// tints only colours such as #ffe08a.
export const lamp = c => `rgb(${[1, 3, 5].map(i => parseInt(c.slice(i, i + 2), 16)).join()})`;
export const halo = (on, x, y, r, c = '#ffe08a') => (on ? glow(x, y, r, lamp(c), .55) : '');
export const LAND = {
  palm: () =>
    line([[0, 2], [3, -20], [12, -42]], '#b07a48', 5) +
    [[-26, -34], [-16, -56], [12, -66], [38, -54], [42, -32]].map(([x, y], i) =>
      solid([[12, -46], [(x + 12) / 2, y - 10], [x, y + 4, 1], [(x + 12) / 2 + 2, y + 2]], i % 2 ? '#4fbf5f' : '#36a457', undefined, {
        shade: 1.6,
        lit: 1,
      }),
    ).join('') +
    dot(10, -41, 3.4, '#8a5a3a') +
    dot(15, -40, 3.4, '#7a4d30'),
  hut: on =>
    halo(on, 9, -12, 17) +
    shape([[-15, 0, 1], [-13, -20, 1], [13, -20, 1], [15, 0, 1]], '#e0aa6a') +
    shape([[-4, 0, 1], [-4, -13], [4, -13], [4, 0, 1]], '#8a5a3a') +
    dot(9, -12, 3, lamp('#ffe79a')) +
    solid([[-21, -16, 1], [-8, -34], [0, -38], [8, -34], [21, -16, 1], [0, -19]], '#f0cf7a', undefined, { shade: 2.4 }),
  pine: () =>
    shape([[-2.5, 2, 1], [-2.5, -10, 1], [2.5, -10, 1], [2.5, 2, 1]], '#7a5238') +
    [[15, -6, 20], [12, -18, 19], [8.5, -30, 18]].map(([w, y, h], i) =>
      solid(
        [[-w, y], [-w * .4, y - h * .6], [0, y - h - 3], [w * .4, y - h * .6], [w, y], [0, y + 3]],
        ['#2f7d6b', '#37907a', '#42a389'][i],
        undefined,
        { shade: 2, lit: 1 },
      ),
    ).join(''),
  cabin: on =>
    halo(on, 0, -8, 26) +
    shape([[-15, 0, 1], [-15, -15, 1], [15, -15, 1], [15, 0, 1]], '#d9534a') +
    [-8, 5].map(x => shape([[x, -4, 1], [x, -11, 1], [x + 6, -11, 1], [x + 6, -4, 1]], lamp('#ffe79a'))).join('') +
    shape([[6, -20, 1], [6, -32, 1], [11, -32, 1], [11, -18, 1]], '#9a6a58') +
    solid([[-19, -13, 1], [0, -29, 1], [19, -13, 1]], '#f4f8ff', undefined, { shade: 2, round: 3 }),
  stilts: on =>
    halo(on, 1, -21, 27) +
    [-14, -4, 6, 16].map(x => line([[x, 4], [x, -12]], '#a8713f', 2.6)).join('') +
    shape([[-20, -10, 1], [-20, -14, 1], [22, -14, 1], [22, -10, 1]], '#c98a4f') +
    shape([[-14, -14, 1], [-14, -29, 1], [16, -29, 1], [16, -14, 1]], '#fff0d0') +
    [-8, 5].map(x => shape([[x, -18, 1], [x, -25, 1], [x + 6, -25, 1], [x + 6, -18, 1]], lamp('#ffd76a'))).join('') +
    solid([[-21, -26, 1], [-9, -42], [11, -42], [23, -26, 1]], '#ff8a7a', undefined, { shade: 2.4 }),
  flowers: () =>
    [[-18, -6, 12], [0, -13, 16], [19, -6, 12]].map(([x, y, r], i) => dot(x, y, r, i % 2 ? '#5fc98a' : '#48b57c')).join('') +
    [[-20, -12], [-8, -20], [4, -25], [14, -14], [25, -8], [-2, -8]].map(([x, y], i) => dot(x, y, 3.2, i % 2 ? '#ff8fc0' : '#fff0f6')).join(''),
  lighthouse: on =>
    (on
      ? `<defs><radialGradient id="beam" gradientUnits="userSpaceOnUse" cx="0" cy="-74" r="300"><stop stop-color="${lamp('#fff3b0')}" stop-opacity=".4"/><stop offset="1" stop-color="${lamp('#fff3b0')}" stop-opacity="0"/></radialGradient></defs>` +
        shape([[4, -74, 1], [130, -104, 1], [130, -58, 1]], 'url(#beam)') +
        shape([[-4, -74, 1], [-300, -110, 1], [-300, -50, 1]], 'url(#beam)')
      : '') +
    solid(
      [[-12, 2, 1], [-8, -64, 1], [8, -64, 1], [12, 2, 1]],
      '#fff4ea',
      () => [-56, -34, -12].map(y => shape([[-20, y, 1], [20, y, 1], [20, y + 11, 1], [-20, y + 11, 1]], '#ef5a6a')).join(''),
      { shade: 2 },
    ) +
    shape([[-7, -64, 1], [-7, -78, 1], [7, -78, 1], [7, -64, 1]], lamp('#ffe79a')) +
    solid([[-10, -77, 1], [0, -90], [10, -77, 1]], '#ef5a6a') +
    line([[-11, -64], [11, -64]], '#4a4a7c', 3.4),
  toadstool: on =>
    halo(on, 0, -34, 36, '#8ff5e6') +
    solid([[-5, 2, 1], [-3, -26], [3, -26], [6, 2, 1]], '#e9dcff') +
    solid(
      [[-24, -22], [-18, -40], [0, -50], [18, -40], [24, -22], [0, -18]],
      '#a06be8',
      () => [[-11, -34, 4], [4, -42, 4.6], [13, -30, 3.4], [-3, -26, 2.6]].map(([x, y, r]) => dot(x, y, r, lamp('#8ff5e6'))).join(''),
      { shade: 4 },
    ),
};

export const hills = (W, base, pts, c) => shape([[-20, base + 14, 1], ...pts.map(([x, y, k]) => [x * W, base - y, k]), [W + 20, base + 14, 1]], c);
export const peak = (x, base, w, h, c, snow) => {
  const cap = [[x - w * .2, base - h * .6, 1], [x, base - h, 1], [x + w * .2, base - h * .6, 1], [x + w * .1, base - h * .66, 1],
    [x + w * .02, base - h * .54, 1], [x - w * .08, base - h * .66, 1]];
  return (
    shape([[x - w * .5, base + 14, 1], [x, base - h, 1], [x + w * .5, base + 14, 1]], c, `stroke="${c}" stroke-width="4" stroke-linejoin="round"`) +
    shape([[x, base - h, 1], [x + w * .5, base + 14, 1], [x + w * .08, base + 14, 1], [x + w * .14, base - h * .45, 1]], dark(c, .12)) +
    (snow ? shape(cap, snow, `stroke="${snow}" stroke-width="4" stroke-linejoin="round"`) : '')
  );
};

// The bay of the first world (BAY) and its parts. It is 1300 wide, and the water line is at y 0.
const tree = (x, y, s, c = '#3FA56B', pale = '#63C77F') =>
  put([x, y, s], box(-5, -24, 10, 28, 4, '#8A5A34') + [[0, -48, 30], [-20, -34, 20], [20, -34, 20]].map(q => dot(...q, c)).join('') + dot(-7, -54, 19, pale));
const LEAF = ['M24,-92 C-4,-122 -36,-108 -46,-80 C-26,-92 0,-92 24,-92Z', 'M24,-92 C52,-122 84,-108 92,-78 C72,-92 48,-92 24,-92Z',
  'M24,-92 C8,-84 -14,-66 -14,-46 C0,-64 14,-76 24,-92Z', 'M24,-92 C46,-84 62,-66 60,-44 C48,-62 36,-76 24,-92Z',
  'M24,-94 C14,-126 -10,-134 -24,-126 C-4,-118 10,-108 24,-94Z', 'M24,-94 C36,-124 58,-132 72,-122 C52,-116 38,-108 24,-94Z'];
const tallPalm = (x, y, s, side = 1) =>
  `<g transform="translate(${x} ${y}) scale(${s * side} ${s})">` + line('M0,4 C4,-40 12,-66 24,-92', '#A8703C', 11) + line('M2,-10 C6,-42 14,-66 24,-88', '#C98E54', 4) +
  LEAF.map((d, i) => soft(d, i < 4 ? '#34A06C' : '#5CC785', 3)).join('') + dot(18, -86, 7, '#8A5A34') + dot(30, -85, 7, '#A8703C') + '</g>';
const tower = on => {
  const body = soft('M-25,0 L-16,-150 H16 L25,0Z', '#FFFFFF');
  return halo(on, 0, -173, 72) + body + clip(body, box(-40, -38, 80, 30, 0, '#F0574A') + box(-40, -100, 80, 30, 0, '#F0574A') + box(6, -160, 40, 170, 0, '#0E3158', 'opacity=".12"')) +
    box(-25, -160, 50, 13, 6, '#23427A') + box(-15, -188, 30, 30, 5, lamp('#FFE680')) + box(2, -188, 13, 30, 4, lamp('#FFC93C')) +
    soft('M-22,-186 C-18,-208 18,-208 22,-186Z', '#F0574A', 4) + dot(0, -207, 5, '#23427A') + box(-7, -24, 14, 24, 7, '#23427A') + box(-5, -128, 10, 14, 5, on ? lamp('#FFE680') : '#23427A');
};
const house = on => halo(on, -10, -15, 60) + box(-26, -34, 52, 38, 4, '#FFF1D6') + box(6, -34, 20, 38, 4, '#E3CBA2') + soft('M-34,-32 L0,-62 L34,-32Z', '#3C9BE8', 6) +
  box(-17, -22, 14, 14, 3, on ? lamp('#FFE680') : '#5BB4E0') + box(6, -20, 13, 24, 4, '#A05A28');
export const BAY = {
  far: () => soft('M-20,60 V-90 C50,-150 110,-150 170,-102 C230,-180 330,-188 400,-110 C450,-138 500,-130 540,-94 C600,-152 690,-162 760,-102 C820,-178 920,-188 990,-122 C1050,-150 1130,-150 1190,-104 C1240,-130 1290,-126 1320,-106 V60Z', '#A6DCEB') +
    soft('M170,-102 C230,-180 330,-188 400,-110 C340,-148 240,-142 170,-102Z M760,-102 C820,-178 920,-188 990,-122 C930,-152 830,-142 760,-102Z M540,-94 C600,-152 690,-162 760,-102 C700,-130 610,-128 540,-94Z', '#C3EAF2'),
  near: () => soft('M-20,60 V-80 C40,-130 130,-130 190,-84 C230,-60 260,-44 300,-28 C340,-16 380,-8 430,0 V60Z', '#56BE88') + soft('M-20,-62 C40,-120 130,-120 186,-78 C120,-102 40,-90 -20,-40Z', '#83DB9C') +
    soft('M240,10 C300,-18 400,-16 460,10Z', '#FFE7AE') +
    tree(30, -94, .9) + tree(84, -110, 1.1) + tree(132, -98, .7, '#4FB578', '#78D08E') +
    put([200, 0], soft('M560,60 V-2 C640,-10 690,-44 750,-62 C830,-94 900,-102 960,-84 C1020,-90 1060,-80 1120,-66 V60Z', '#56BE88') +
      soft('M700,-42 C800,-90 900,-98 960,-82 C900,-78 800,-66 700,-42Z M960,-84 C1020,-90 1060,-80 1120,-66 C1060,-68 1010,-72 960,-84Z', '#83DB9C') + soft('M500,10 C580,-18 700,-20 760,10Z', '#FFE7AE') +
      tree(936, -84, .7, '#4FB578', '#78D08E') + tree(1000, -84, 1.1) + tree(1056, -76, .8)),
  landmarks: [
    on => tallPalm(388, -8, .6, -1) + put([330, -14, 1.6], LAND.hut(on)),
    on => put([200, -64], tower(on)) + oval(200, -64, 34, 8, '#56BE88'),
    on => tallPalm(806, -8, .66) + tallPalm(790, -4, .46, -1) + put([900, -44, .62], house(on)),
  ],
};
