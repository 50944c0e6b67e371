// Materials and shapes that boats, gear and costumes share: wood, iron, gold, paper.
import { dark, shape, line, oval } from './pen.mjs';

export const WOOD = '#c98a4f',
  PALE = '#e8b878',
  IRON = '#8d9bb5',
  GOLD = '#ffc93c',
  PAPER = '#fff3d9';
export const plank = (x0, x1, y, c = WOOD) => line([[x0, y], [x1, y]], dark(c, .28), 1.6, 'opacity=".7"');
export const star = (x, y, r, c) =>
  shape(
    Array.from({ length: 10 }, (_, i) => [
      x + Math.sin((i * Math.PI) / 5) * r * (i % 2 ? .48 : 1),
      y - Math.cos((i * Math.PI) / 5) * r * (i % 2 ? .48 : 1),
      1,
    ]),
    c,
    `stroke="${c}" stroke-width="${r * .2}" stroke-linejoin="round"`,
  );
export const fishSign = (x, y, k, c) =>
  oval(x - 3 * k, y, 11 * k, 7 * k, c) + shape([[x + 4 * k, y], [x + 16 * k, y - 8 * k, 1], [x + 13 * k, y], [x + 16 * k, y + 8 * k, 1]], c);

