// Chests, by rarity: 0,0 is the middle of the floor. Each is richer than the one before.
import { INK, dark, light, shape, line, dot, oval, solid } from './pen.mjs';
import { WOOD, PALE, GOLD, PAPER, plank, star } from './stuff.mjs';

const TIER = [[WOOD, '#a8713f', PAPER], ['#5fb86a', '#3f8a55', PALE], ['#4f9be8', '#2f6cc0', '#e6eef8'], ['#9a6be8', '#6a3fc0', '#ffd9f5'],
  ['#ffb92e', '#e8574a', '#fff0a0']];
export function chest(tier, open = false) {
  const [c, deep, trim] = TIER[tier - 1],
    w = 42 + tier * 2,
    h = 32,
    top = 20 + tier * 2;
  const base = solid(
    [[-w, -h, 1], [w, -h, 1], [w - 3, -3], [w - 7, 0], [7 - w, 0], [3 - w, -3]],
    c,
    () => plank(-w, w, -h * .36, c) + plank(-w, w, -h * .68, c),
    { shade: 5 },
  );
  const shell = Array.from({ length: 15 }, (_, i) => {
    const a = Math.PI * (1 - i / 14),
      k = i % 2 ? 1.06 : .92;
    return [Math.cos(a) * (w + 4) * k, -h - Math.sin(a) * (top + 12) * k];
  });
  const lid = solid(
    [
      [[-w - 3, -h, 1], [-w - 3, -h - 12, 1], [w + 3, -h - 12, 1], [w + 3, -h, 1]],
      [[-w - 2, -h, 1], [-w - 1, -h - top * .62], [-w * .72, -h - top], [w * .72, -h - top], [w + 1, -h - top * .62], [w + 2, -h, 1]],
      [[-w - 2, -h, 1], [-w * .9, -h - top * .8], [-w * .4, -h - top - 9], [w * .4, -h - top - 9], [w * .9, -h - top * .8], [w + 2, -h, 1]],
      [[-w - 4, -h, 1], ...shell, [w + 4, -h, 1]],
      [[-w - 2, -h, 1], [-w * .9, -h - top * .9], [-w * .4, -h - top - 8], [w * .4, -h - top - 8], [w * .9, -h - top * .9], [w + 2, -h, 1]],
    ][tier - 1],
    light(c, .1),
    () =>
      tier == 4
        ? [-3, -2, -1, 0, 1, 2, 3].map(i => line([[i * 4, -h], [i * 16, -h - top - 18 + Math.abs(i) * 5]], trim, 4)).join('')
        : tier > 1
          ? plank(-w, w, -h - top * .5, c)
          : '',
    { lit: 3 },
  );
  const high = [12, top - .6, top + 5, 0, top + 4][tier - 1],
    strap = x =>
      shape([[x - 5, -h - high, 1], [x + 5, -h - high, 1], [x + 5, 0, 1], [x - 5, 0, 1]], trim) +
      [-6, -h + 7, -h - high + 6].map(y => dot(x, y, 1.7, dark(trim, .3))).join('');
  const lock = [
    dot(0, -h, 7, dark(trim, .12)) + dot(0, -h, 3, INK),
    dot(0, -h, 8.5, GOLD) + dot(0, -h - 1, 2.6, INK) + line([[0, -h], [0, -h + 4]], INK, 2),
    dot(0, -h, 10, GOLD) + oval(-1, -h, 5, 3.4, '#fff') + shape([[3, -h], [8, -h - 4, 1], [8, -h + 4, 1]], '#fff'),
    dot(0, -h, 11, GOLD) + star(0, -h, 7, '#fff'),
    dot(0, -h, 13, '#fff6cf') + dot(0, -h, 10, '#6fe0f0') + dot(-3, -h - 3, 3, '#fff'),
  ][tier - 1];
  const crown =
    tier == 5
      ? solid([[-20, -h - top - 4, 1], [-24, -h - top - 26, 1], [-11, -h - top - 16, 1], [0, -h - top - 33, 1], [11, -h - top - 16, 1],
        [24, -h - top - 26, 1], [20, -h - top - 4, 1]], '#ffd84d', undefined, {
          round: 3,
        }) + [-24, 0, 24].map(x => dot(x, -h - top - (x ? 27 : 34), 4, '#6fe0f0')).join('')
      : '';
  const rope =
    tier == 1
      ? line([[-w - 1, -h * .55], [-w - 11, -h * .3], [-w, -h * .12]], '#dba45e', 4.4) +
        line([[w + 1, -h * .55], [w + 11, -h * .3], [w, -h * .12]], '#dba45e', 4.4)
      : '';
  const feet = tier > 2 ? [-w + 8, w - 8].map(x => oval(x, 1, 8, 5, tier == 5 ? '#ffd84d' : trim)).join('') : '';
  return (
    rope +
    feet +
    crown +
    base +
    lid +
    strap(-w * .6) +
    strap(w * .6) +
    shape([[-w - 2, -h - 2.6, 1], [w + 2, -h - 2.6, 1], [w + 2, -h + 2.6, 1], [-w - 2, -h + 2.6, 1]], tier > 3 ? '#ffd84d' : deep) +
    lock
  );
}
