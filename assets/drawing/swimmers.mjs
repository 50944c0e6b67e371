// Draws every species as the game loads it: five parts that move separately, and a whole picture for the menus.
import { svg } from './svg.mjs';
import { draw, whole } from './fish.mjs';
import { SPECIES } from './species.mjs';
import { SWIMMING } from './swimming.mjs';
import { ELEMENTS, special, glowPivots } from './elements.mjs';

const SHORTEST = 384; // minimum length of a body in pixels, because photos show it large
const MENU = 480; // length of the longer side of a menu picture, in pixels
const round = v => +v.toFixed(3);

const idOf = recipe => recipe.Id + (recipe.element ?? '');
const everyFish = () => SPECIES.flatMap(s => [s, ...(s.HasSpecialVariant == 'True' ? Object.keys(ELEMENTS).map(e => special(s, e)) : [])]);

// Adds the drawings of a fish to a list of [path, svg], and returns the facts that the game needs about it. Lengths are
// in world units, relative to the middle of the body, and y points up.
function fish(recipe, drawings) {
  const p = draw(recipe),
    id = idOf(recipe),
    world = `world${recipe.WorldId}`;
  const body = p.boxes.body ?? p.size,
    flesh = p.flesh ?? p.size,
    wide = Math.max(body.x1 - body.x0, body.y1 - body.y0); // the longer side, because a seahorse is upright
  // In hundredths of a world unit. Small fish are drawn larger than life, so that they are visible on a phone.
  const length = 220 + .7 * recipe.LengthPixel;
  const ppu = (wide / length) * 100,
    scale = Math.max(SHORTEST, .75 * length) / wide;
  const middle = b => [(b.x0 + b.x1) / 2, (b.y0 + b.y1) / 2],
    centre = middle(body);
  const put = ([x, y]) => [round((x - centre[0]) / ppu), round((centre[1] - y) / ppu)];
  const air = b => ({ x0: b.x0 - 12, y0: b.y0 - 12, x1: b.x1 + 12, y1: b.y1 + 12 }); // a margin, because some parts extend beyond their box

  const joints = { finBack: p.pivots.finBack, finFront: p.pivots.fin, mouth: p.pivots.mouth, mouthOpen: p.pivots.mouth, body: centre };
  const parts = {};
  for (const [name, hold] of Object.entries(joints)) {
    if (!p[name]) continue;
    drawings.push([
      `Fish/Game/${world}/${id}/${name}`,
      svg(p[name], air(p.boxes[name] ?? p.size), { ppu, scale, hold, mode: name == 'body' ? 'even' : 'trim' }),
    ]);
    parts[name] = put(hold);
  }
  const { x0, x1, y0, y1 } = p.size;
  drawings.push([`Fish/Menu/${world}/${id}Menu`, svg(whole(p), air(p.size), { ppu, scale: MENU / Math.max(x1 - x0, y1 - y0) })]);
  return {
    world,
    parts,
    mouth: put(p.pivots.mouth),
    size: [body.x1 - body.x0, body.y1 - body.y0].map(v => round(v / ppu)),
    collider: { offset: put(middle(flesh)), size: [flesh.x1 - flesh.x0, flesh.y1 - flesh.y0].map(v => round((v / ppu) * .8)) },
    glow: glowPivots(p.size).map(put),
    swims: recipe.swims ?? 'fish',
  };
}

export function swimmers(drawings) {
  const facts = {};
  for (const recipe of everyFish()) facts[idOf(recipe)] = fish(recipe, drawings);
  return { fish: facts, swimming: SWIMMING };
}
