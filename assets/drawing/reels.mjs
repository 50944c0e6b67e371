// Reels. They hang from 0,0, where they are attached to the rod.
import { dark, light, dot, line } from './pen.mjs';
import { PAPER, star } from './stuff.mjs';

const reel = (c, face, knob = PAPER, mark = '') =>
  line(
    [
      [0, 0],
      [0, 7],
    ],
    dark(c, .3),
    4,
  ) +
  dot(0, 12, 9, c) +
  dot(0, 12, 5.8, face ?? light(c, .45)) +
  mark +
  line(
    [
      [0, 12],
      [9, 17],
    ],
    dark(c, .35),
    3,
  ) +
  dot(10, 17.5, 3, knob);
const holes = c => [0, 1, 2, 3, 4].map(i => dot(Math.cos(i * 1.257) * 7.3, 12 + Math.sin(i * 1.257) * 7.3, 1, dark(c, .35))).join('');

export const REELS = {
  Reel1: () => reel('#b9854f'),
  Reel2: () => reel('#e8574a', '#ffd9c0', '#ffd34d'),
  Reel3: () => reel('#3f8fe0', '#dff1ff', '#ffffff', holes('#3f8fe0')),
  Reel4: () => reel('#ff86ad', '#fff0f5', '#7bd8c0', holes('#ff86ad')),
  Reel5: () => reel('#1fb5a8', '#d5fff4', '#ff8f5a', holes('#1fb5a8') + dot(0, 12, 2, '#ff6f55')),
  Reel6: () => reel('#8a5cf0', '#ffe27a', '#7fe8ff', holes('#8a5cf0') + star(0, 12, 4, '#ff9d2e')),
};
