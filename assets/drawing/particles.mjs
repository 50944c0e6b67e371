// The particles of effects. At size 1, each is one world unit wide. White ones can be tinted in any colour.
import { at, box, clip, dot, line, ring, soft, starPath, svg } from './svg.mjs';
import { MARKS, spark } from './marks.mjs';
import { ELEMENTS } from './elements.mjs';

const soften = (id, stops, c = '#fff') =>
  `<defs><radialGradient id="${id}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="50">${stops.map(([o, a]) => `<stop offset="${o}" stop-color="${c}" stop-opacity="${a}"/>`).join('')}</radialGradient></defs>`;
const piece = c => at([0, 0, 1, -12], box(-42, -20, 84, 40, 15, c));

// A star whose spikes differ in length.
const spikes = (count, r, inner) =>
  'M' +
  Array.from({ length: count * 2 }, (_, i) => {
    const a = (i * Math.PI) / count,
      long = i % 2 ? inner : r * [1, 0.8, 0.92, 0.74][(i / 2) % 4];
    return `${(Math.sin(a) * long).toFixed(2)},${(-Math.cos(a) * long).toFixed(2)}`;
  }).join(' L') +
  'Z';

// A mote that hovers around special fish of an element, with a glow
const mote = element =>
  soften(
    'g',
    [
      [0, 0.8],
      [.4, 0.4],
      [1, 0],
    ],
    element.ramp[2],
  ) +
  dot(0, 0, 50, 'url(#g)') +
  at([0, 0, 1.7], element.mote());

// Round heaps of foam, cut off at the water's surface. less: how much smaller each heap is
const foam = (c, less) =>
  clip(
    box(-50, -50, 100, 52, 0, c),
    [
      [-40, 2, 6],
      [-29, 1, 9],
      [-15, 0, 12],
      [3, -1, 14],
      [19, 1, 11],
      [32, 1, 8],
      [42, 2, 6],
    ]
      .map(([x, y, r]) => dot(x - less * .3, y - less * .2, r - less, c))
      .join(''),
  );

const PARTICLES = {
  dot: () => dot(0, 0, 46, '#fff'),
  glow: () =>
    soften('g', [
      [0, 1],
      [.25, .75],
      [.6, .22],
      [1, 0],
    ]) + dot(0, 0, 50, 'url(#g)'),
  ring: () => ring(0, 0, 42, '#fff', 9),
  burst: () => soft(spikes(14, 48, 27), '#fff', 3),
  rays: () =>
    soften('g', [
      [0, 0.9],
      [0.35, 0.5],
      [1, 0],
    ]) + Array.from({ length: 12 }, (_, i) => at([0, 0, 1, i * 30], soft('M0,0 L-6.5,-50 H6.5Z', 'url(#g)'))).join(''),
  star: () => soft(starPath(5, 38, 18), '#fff', 16),
  spark: () => soft(starPath(4, 46, 12), '#fff', 5),
  streak: () =>
    '<defs><linearGradient id="g"><stop offset="0" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-color="#fff"/></linearGradient></defs>' +
    soft('M-50,0 L40,-8 A8,8 0 0 1 40,8Z', 'url(#g)'),
  ray: () =>
    '<defs><linearGradient id="g" x1="0" y1="1" x2="0" y2="0"><stop offset="0" stop-color="#fff" stop-opacity=".8"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient></defs>' +
    soft('M-4,50 L-24,-50 H24 L4,50Z', 'url(#g)'),
  puff: () =>
    [
      [-18, 8, 28],
      [16, 12, 26],
      [2, -14, 30],
    ]
      .map(q => dot(...q, '#fff'))
      .join(''),
  rain: () => line('M-38,-46 v26 M-8,6 v34 M14,-30 v20 M40,-6 v30', '#fff', 3), // several drops, so that heavy rain needs few particles
  // A raindrop that hits the water, which is in the middle of the picture
  splat: () =>
    soft('M-24,4 C-23,-8 -30,-20 -40,-24 C-24,-25 -10,-14 -2,-7 C8,-12 18,-18 30,-17 C24,-13 21,-6 22,4 Q0,11 -24,4Z', '#fff', 4) +
    [[-14, -33, 5], [9, -40, 7], [27, -31, 4]].map(q => dot(...q, '#fff')).join(''),
  drop: () =>
    soft('M0,-42 C18,-14 30,0 30,16 C30,34 16,42 0,42 C-16,42 -30,34 -30,16 C-30,0 -18,-14 0,-42Z', '#BDF2F7', 4) +
    soft('M-4,-30 C10,-8 20,4 20,17 C20,30 10,35 -2,35 C-16,35 -24,28 -24,16 C-24,2 -14,-12 -4,-30Z', '#F1FEFF'),
  bubble: () =>
    dot(0, 0, 42, '#fff', 'fill-opacity=".16"') +
    ring(0, 0, 41, '#fff', 7, 'stroke-opacity=".8"') +
    line('M-22,-10 C-20,-20 -12,-25 -4,-26', '#fff', 8) +
    dot(15, 16, 5, '#fff', 'opacity=".7"'),
  confettiRed: () => piece('#FF5B6B'),
  confettiGold: () => piece('#FFD24A'),
  confettiGreen: () => piece('#63C43F'),
  confettiBlue: () => piece('#4ADAD8'),
  confettiOrange: () => piece('#FF9B3A'),
  confettiViolet: () => soft(starPath(5, 36, 17), '#9A74FF', 16),
  coin: () => at([0, 0, 1.08], MARKS.coin()),
  cash: MARKS.cash,
  heart: MARKS.heart,
  goldStar: MARKS.star,
  sparkle: () => at([0, 0, 3.9], spark),
  bolt: () => soft('M12,-46 L-30,8 H-6 L-16,46 L30,-12 H6Z', '#FFE14A', 6),
  // An exclamation mark
  alert: () =>
    [['#5B2A17', 24], ['#FFD91F', 10]].map(([c, edge]) => soft('M-13,-36 H13 L5,4 H-5Z', c, edge) + dot(0, 28, edge / 2 + 6, c)).join(''),
  leaf: () => soft('M-42,30 C-38,-20 0,-44 42,-36 C40,6 6,42 -42,30Z', '#6CC24A', 4) + line('M-38,28 C-16,10 8,-12 30,-26', '#3F8F3A', 6),
  note: () => line('M-18,22 V-32 L26,-40 V14', '#fff', 9) + dot(-27, 24, 13, '#fff') + dot(17, 16, 13, '#fff'),
  // A thin jet of water that flies to the right, with a round tip
  jet: () =>
    soft('M-48,0 C-20,-5 0,-13 26,-15 A15,15 0 0 1 26,15 C0,13 -20,5 -48,0Z', '#A6ECF5') +
    soft('M-34,-2 C-10,-6 6,-11 25,-11 A10,10 0 0 1 25,8 C4,7 -14,3 -34,-2Z', '#F4FFFF'),
  // A mound of foam. The water's surface is in the middle of the picture.
  foam: () => foam('#A6ECF5', 0) + foam('#F4FFFF', 3.5),
  // A curved stroke, as if something had whipped through the water
  swish: () => soft('M-2,-44 A46,46 0 0 1 -2,44 A60,60 0 0 0 -2,-44Z', '#fff', 3),
  // A ripple on the water, seen from the side
  ripple: () => '<ellipse rx="46" ry="6.5" fill="none" stroke="#fff" stroke-width="4.5"/>',
  birds: () => line('M-40,4 C-32,-12 -16,-12 -8,2 C0,-12 18,-12 26,4', '#fff', 8),
};

const LARGE = { glow: 1.28, alert: 1.92, foam: 1.92, ripple: 2.56, rain: 1.6, burst: 2.56, swish: 2.56, ring: 2.56, rays: 3.84 }; // pixels per unit, for particles that fill much of the screen

export function particles(drawings) {
  const all = {
    ...PARTICLES,
    ...Object.fromEntries(Object.entries(ELEMENTS).map(([name, element]) => [`mote${name}`, () => mote(element)])),
  };
  for (const [name, draw] of Object.entries(all))
    drawings.push([
      `Particles/${name}`,
      svg(draw(), { x0: -50, y0: -50, x1: 50, y1: 50 }, { ppu: 100, scale: LARGE[name] ?? .8, mode: 'whole' }),
    ]);
  for (const [name, colour] of [
    ['SquareRed', '#F2564B'],
    ['SquareBlue', '#3C9BE8'],
    ['SquareYellow', '#FFC93C'],
  ])
    drawings.push([`Entity/${name}`, svg(box(0, 0, 32, 32, 0, colour), { x0: 0, y0: 0, x1: 32, y1: 32 }, { ppu: 32, mode: 'edge', group: 'sea' })]);
}
