// Rods. They are held at 0,0 and point to the right. The reel hangs below the end of the grip.
import { dark, shape, line, dot, oval, solid } from './pen.mjs';
import { GOLD, star } from './stuff.mjs';

export const TIP = [118, -8], REEL = [16, 3];

const pole = (w, c, draw) =>
  solid([[-26, -w * .4], [20, -w * .38], [72, -2 - w * .26], [118, -9], [118, -7], [72, .6 + w * .14], [20, w * .38], [-26, w * .4]], c, draw, {
    shade: w * .18,
    lit: w * .1,
  });
const grip = c =>
  solid([[-30, -4], [6, -4], [6, 4], [-30, 4]], c, () => [-24, -17, -10, -3].map(x => line([[x, -6], [x + 3, 6]], dark(c, .22), 1.7)).join(''), {
    shade: 2,
  });
const rings = c =>
  [[38, 0], [66, -1], [92, -4], [118, -8]].map(
    ([x, y], i) => `<circle cx="${x}" cy="${y + 5 - i * .5}" r="${3.6 - i * .5}" fill="none" stroke="${c}" stroke-width="1.7"/>`,
  ).join('');

export const RODS = {
  Rod1: () =>
    pole(8, '#a8713f', () => [20, 54].map(x => dot(x, 0, 2.4, dark('#a8713f', .25))).join('')) +
    line([[56, -3], [66, -15]], '#a8713f', 3.6) +
    oval(71, -19, 7, 4, '#6cc24a', -40),
  Rod2: () =>
    pole(8.5, '#9ccf5a', () => [-10, 17, 44, 70, 94].map(x => line([[x, -8], [x, 8]], '#5f9a3a', 2.6)).join('')) +
    grip('#e8c07a') +
    rings('#5f9a3a'),
  Rod3: () =>
    pole(7.5, '#ffffff', () =>
      [10, 26, 42, 58, 74, 90, 106].map(x => shape([[x, -12, 1], [x + 7, -12, 1], [x + 12, 12, 1], [x + 5, 12, 1]], '#3f8fe0')).join(''),
    ) +
    grip('#2f4a8a') +
    rings('#2f4a8a'),
  Rod4: () =>
    pole(8.5, '#fff4f4', () =>
      [10, 26, 42, 58, 74, 90, 106].map(x => shape([[x, -12, 1], [x + 8, -12, 1], [x - 2, 12, 1], [x - 10, 12, 1]], '#ff5f86')).join(''),
    ) +
    grip('#7bd8c0') +
    rings('#e0457a') +
    dot(-34, 0, 6.5, '#ff5f86') +
    dot(-35.5, -1.5, 2, '#fff'),
  Rod5: () =>
    [[32, -14], [52, 12], [74, -18], [92, 6]].map(
      ([x, y]) => line([[x - 8, -1], [x, y * .6], [x + 6, y]], '#ff8f5a', 5) + line([[x - 2, y * .5], [x + 8, y * .45]], '#ff8f5a', 4),
    ).join('') +
    pole(9, '#ff6f55') +
    grip('#3a7fd0') +
    dot(-34, 0, 6, '#e8fbff'),
  Rod6: () =>
    pole(9.5, GOLD, () => [14, 36, 58, 80].map(x => shape([[x, -12, 1], [x + 9, 0], [x, 12, 1], [x + 5, 0]], '#ff8a2b')).join('')) +
    grip('#7a4fd0') +
    rings('#e08a1e') +
    star(-37, 0, 9, '#7fe8ff') +
    [[48, -12, 3], [82, 10, 3.4], [106, -19, 4]].map(([x, y, r]) => star(x, y, r * 1.5, '#ffc93c')).join(''),
};
