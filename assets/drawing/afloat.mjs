// Fish, and boats with a fisher, for large pictures
import { at, flip } from './svg.mjs';
import { whole, draw as drawFish } from './fish.mjs';
import { SPECIES } from './species.mjs';
import { BOATS } from './boats.mjs';
import { HATS } from './hats.mjs';
import { RODS } from './rods.mjs';
import { fisher } from './fisher.mjs';

export const boat = (name, skin, hat, rod) => {
  const b = BOATS[name]();
  return b.back + at([...b.seat, .92], fisher({ skin, hat: HATS[hat](), rod: RODS[rod](), pose: 'happy' })) + b.front;
};
export function swimmer(id, x, y, long, mirrored) {
  const p = drawFish(SPECIES.find(s => s.Id == id)),
    { x0, x1, y0, y1 } = p.size,
    k = long / Math.max(x1 - x0, 1.3 * (y1 - y0)),
    inner = at([(-k * (x0 + x1)) / 2, (-k * (y0 + y1)) / 2, k], whole(p));
  return at([x, y], mirrored ? flip(inner) : inner);
}
