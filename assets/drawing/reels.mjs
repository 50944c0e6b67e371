// Reels. They hang from 0,0, where they are attached to the rod.
import { dark, light, dot, line, oval, shape, solid } from './pen.mjs';
import { PAPER, star } from './stuff.mjs';

const around = (count, r) => Array.from({ length: count }, (_, i) => [Math.cos((i * 2 * Math.PI) / count) * r, 12 + Math.sin((i * 2 * Math.PI) / count) * r]);
// The mark is drawn on the face, below the handle.
const reel = (c, face = light(c, .45), knob = PAPER, mark = '', rim = '') =>
  line([[0, 0], [0, 7]], dark(c, .3), 4) +
  solid(around(8, 9), c, () => rim, { shade: 1.5, lit: .8 }) +
  dot(0, 12, 6.3, dark(c, .25)) +
  solid(around(8, 5.8), face, () => mark, { shade: -1.2, lit: 0 }) +
  line([[0, 12], [9, 17]], dark(c, .35), 3) +
  line([[.4, 11.5], [8, 15.7]], light(c, .15), .7) +
  dot(0, 12, 1.1, knob) +
  dot(10, 17.5, 3, knob) +
  oval(9.2, 16.4, 1.1, .7, '#ffffff', -35, 'opacity=".7"');
const holes = c => around(5, 7.6).map(([x, y]) => dot(x, y, .8, dark(c, .35))).join('');
const coral = c =>
  shape([[-7, 14.6], [-4, 13.6], [-1, 14.8], [2, 13.6], [7, 14.8], [7, 20, 1], [-7, 20, 1]], '#8fe6d8') + // waves
  line([[-2.2, 18], [-2.4, 13], [-1.6, 8.4]], c, 1.5) +
  line([[-2.4, 14.6], [-4.5, 12.9], [-4.3, 10.6]], c, 1.3) +
  line([[-2.2, 12.3], [.6, 10.4], [1.4, 8]], c, 1.3);

export const REELS = {
  Reel1: () => reel('#b9854f'),
  Reel2: () => reel('#e8574a', '#ffd9c0', '#ffd34d'),
  Reel3: () => reel('#3f8fe0', '#dff1ff', '#ffffff', '', holes('#3f8fe0')),
  Reel4: () => reel('#ff86ad', '#fff0f5', '#7bd8c0', '', holes('#ff86ad')),
  Reel5: () => reel('#1fb5a8', '#d5fff4', '#ff8f5a', coral('#ff6f55'), holes('#1fb5a8')),
  Reel6: () => reel('#8a5cf0', '#ffe27a', '#7fe8ff', star(0, 12, 4, '#ff9d2e'), holes('#8a5cf0')),
};
