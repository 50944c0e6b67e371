// Costumes: full-body suits with a head of their own. They have the same joints and moods as the other fishers, and a
// zip shows that somebody is inside. Hats cover everything above the brow, so a costume must be recognisable by what is
// below it.
import { INK, dark, dot, light, line, oval, shape, solid } from './pen.mjs';
import { GOLD } from './stuff.mjs';

const ear = (x, y, r, c) => dot(x, y, r, c) + dot(x + r * .15, y + r * .15, r * .55, light(c, .4));
const cheeks = (c, y = -7) => oval(-11, y, 5, 3.2, c, 0, 'opacity=".6"') + oval(22, y - 1, 3.6, 3, c, 0, 'opacity=".6"');
const nostrils = (x, y, s) => dot(x, y, 1.2, dark(s.skin, .45)) + dot(x + 5, y, 1.1, dark(s.skin, .45));
const WING = '#ff9a3a';
const ribs = (from, ends) => ends.map(end => line([from, end], dark(WING, .2), 2)).join('');

// back: parts behind the body, such as a tail. eyes, mouth: where the face from fisher.mjs goes, as [x, y, scale]
const SUITS = {
  FisherOtter: {
    skin: '#a86a40', belly: '#fbe6c0', boots: '#84502f', glove: '#c98a58', mouth: [-.4, 1.6],
    back: s => solid([[-8, 22], [-22, 26], [-35, 16], [-41, 2], [-34, 4], [-26, 12], [-12, 10]], dark(s.skin, .08)),
    head: s =>
      ear(-24, -25, 5.6, dark(s.skin, .08)) + ear(24, -27, 5, dark(s.skin, .08)) +
      solid([[-28, -9], [-22, -31], [0, -42], [21, -33], [28, -11], [20, 2], [3, 6], [-19, 3]], s.skin, () =>
        shape([[-34, 12], [-30, -8], [-14, -8], [0, -7], [8, -14], [15, -7], [26, -9], [36, -8], [34, 12]], s.belly) + cheeks('#ff8a7a', -3)),
    nose: s =>
      [[-6, -27, -4], [-3, -29, 0], [22, 36, -4], [21, 35, 0]].map(([x, to, y]) => line([[x, y], [to, y - 1]], dark(s.skin, .35), 1.2)).join('') +
      oval(8, -9.6, 5, 3.5, INK) + oval(6.5, -10.8, 1.7, .9, '#ffffff'),
  },
  FisherFrog: {
    skin: '#63bd4b', belly: '#f1f8b8', boots: '#ffb52e', glove: '#8fdc6a', eyes: [-3, 7, 1.45], mouth: [-3.5, 3.6, 1.5],
    head: s =>
      solid([[-30, -6], [-21, -28], [0, -39], [20, -31], [30, -8], [20, 5], [3, 9], [-19, 5]], s.skin, () =>
        oval(5, 10, 28, 11, s.belly) + cheeks('#ff8d6b', -3)) +
      dot(-4.5, -18, 11.6, light(s.skin, .16)) + dot(17.5, -18, 11, light(s.skin, .16)),
    nose: s => nostrils(4.4, -11, s),
  },
  FisherShark: {
    skin: '#4f8fca', belly: '#f7fbff', boots: '#346a9c', glove: '#8fb9dd', mouth: [-2, 3, 1.15],
    back: s => solid([[-8, -4], [-24, -13], [-41, -14, 1], [-31, -1], [-27, 14], [-10, 22]], dark(s.skin, .1)),
    head: s =>
      solid([[-9, -36], [-6, -45], [-6, -52, 1], [5, -47], [13, -37]], dark(s.skin, .1)) +
      solid([[-27, -12], [-21, -32], [0, -43], [21, -37], [36, -20], [25, -3], [3, 6], [-19, 2]], s.skin, () => {
        const teeth = Array.from({ length: 13 }, (_, i) => [4 * i - 14, i % 2 ? -12 : -6, 1]);
        return shape([...teeth, [38, 12], [-14, 12]], s.belly) + cheeks('#ff9c9c', -2);
      }) +
      [-23, -18.5, -14].map(x => line([[x, -17], [x - 1, -8]], dark(s.skin, .35), 2)).join(''),
    nose: s => dot(27, -20, 1.3, dark(s.skin, .45)),
  },
  FisherOctopus: {
    skin: '#b26be2', belly: '#ffd0f0', boots: '#8a4fc0', glove: '#d49af2', eyes: [-.5, -2, 1.1], mouth: [0, -3],
    head: s =>
      solid([[-26, -6], [-30, -28], [-15, -46], [13, -46], [30, -30], [27, -6], [14, 4], [-13, 4]], s.skin, () =>
        cheeks('#ff6fa5') + dot(-20, -25, 4, s.belly) + dot(-25, -15, 2.4, s.belly) + dot(25, -26, 2.4, s.belly)) +
      [-5, 7, -14, 16, -23, 25].map((x, i) => line(`M${x},-3 q${x < 0 ? '-1,14 -9,9' : '1,14 9,9'}`, i >> 1 & 1 ? dark(s.skin, .12) : light(s.skin, .28), 5.6)).join(''),
    nose: () => '',
  },
  FisherDragon: {
    skin: '#ea4b50', belly: '#ffd45e', boots: '#b32f45', glove: '#ff8a6b', eyes: [0, -1.4], mouth: [4, 5],
    back: () => solid([[-6, 14], [-18, -8], [-44, -18], [-41, -4], [-46, 4], [-36, 8], [-36, 18], [-24, 15]], WING, () => ribs([-8, 9], [[-43, -16], [-45, 4]])),
    head: s =>
      solid([[-18, -28], [-38, -30], [-32, -21], [-40, -14], [-31, -10], [-34, -1], [-18, -4]], WING, () => ribs([-16, -16], [[-36, -28], [-38, -14], [-33, -2]])) +
      [-8, 8].map(x => solid([[x - 5, -36], [x - 4, -44], [x, -51, 1], [x + 4, -44], [x + 5, -36]], GOLD)).join('') +
      solid([[-25, -12], [-21, -32], [0, -43], [20, -36], [25, -18], [20, 0], [2, 5], [-18, 1]], s.skin, () => cheeks('#ffb03a')) +
      shape([[23, -12], [29, -23, 1], [31, -10]], GOLD) +
      solid([[-5, -2], [3, -10], [17, -12], [30, -10], [33, -2], [25, 5], [8, 7], [-2, 4]], light(s.skin, .2), () => oval(14, 9, 22, 7, s.belly)),
    nose: s => nostrils(20, -8, s),
  },
};

const torso = s =>
  (s.back?.(s) ?? '') +
  solid(
    [[-15, 32], [-17, 14], [-12, 0], [0, -3], [12, 0], [18, 14], [16, 32]],
    s.skin,
    () => oval(3, 19, 11, 15, s.belly) + line([[3, -2], [3, 34]], dark(s.belly, .2), 1.6) + dot(3, 8, 2.4, GOLD),
    { shade: 3, lit: 1.4 },
  );

export const COSTUMES = Object.fromEntries(Object.entries(SUITS).map(([name, s]) => [name, { shirt: s.skin, trousers: s.skin, torso, ...s }]));
