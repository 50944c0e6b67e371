// Fishing lines: a strip that is repeated along the line in the game, and a spool for the icon.
import { dark, light, line } from './pen.mjs';
import { box, clip, svg } from './svg.mjs';

const KINDS = {
  Line1: ['#ffffff'],
};
export const LINES = Object.fromEntries(
  Object.entries(KINDS).map(([name, [c, second = c]]) => [
    name,
    () =>
      svg(
        box(0, 0, 64, 8, 0, c) + box(16, 0, 32, 8, 0, second) + box(0, 0, 64, 2, 0, light(c, .6)) + box(0, 6, 64, 2, 0, dark(c, .12)),
        { x0: 0, y0: 0, x1: 64, y1: 8 },
        { mode: 'edge', ppu: 100 },
      ),
  ]),
);

export function spool(name) {
  const [c, second = dark(c, .12)] = KINDS[name];
  const turns = [-20, -12, -4, 4, 12, 20].map((y, i) => line(`M-24,${y + 3} C-10,${y + 8} 10,${y + 8} 24,${y + 3}`, i % 2 ? second : c, 8)).join('');
  return (
    line('M20,20 C34,34 44,26 38,14', c, 5) +
    box(-32, -42, 64, 16, 8, '#B9763C') +
    box(-32, -42, 64, 11, 5.5, '#E0A465') +
    clip(box(-26, -28, 52, 56, 6, '#000'), box(-26, -28, 52, 56, 6, dark(second, .1)) + turns) +
    box(-32, 26, 64, 16, 8, '#8A4B26') +
    box(-32, 26, 64, 11, 5.5, '#B9763C')
  );
}
