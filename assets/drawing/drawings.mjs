// Collects all drawings in a list of [path, svg], and the facts that the game needs about them, such as where the seat
// of a boat is (parts.json).
import { floating } from './floating.mjs';
import { icons } from './icons.mjs';
import { menus } from './menus.mjs';
import { particles } from './particles.mjs';
import { rarities } from './rarity.mjs';
import { scenery } from './scenery.mjs';
import { slices } from './slices.mjs';
import { swimmers } from './swimmers.mjs';

export function everything() {
  const drawings = [],
    facts = {};
  for (const room of [swimmers, floating, slices, icons, scenery, particles, rarities, menus]) Object.assign(facts, room(drawings));
  return { drawings, facts };
}
