// The map of the seas, which players see when they choose a stage. Each sea is one strip. The list shows the strips one
// above the other, the first sea at the bottom, so that the water and the route continue from each strip to the next.
import { mix } from './pen.mjs';
import { at, box, clip, line, soft, svg } from './svg.mjs';
import { whole, draw as drawFish } from './fish.mjs';
import { SPECIES } from './species.mjs';
import { gradient } from './scenery.mjs';
import { WORLDS } from './worlds.mjs';

const W = 1245,
  H = 300;
const GROUND = 240; // how much of an island's picture is above the ground
const EDGE = 1222; // x of the route between the strips: at the right edge, where no text hides it
const LANDING = [1150, 176]; // where the route reaches the island of an open stage
const FISH = [216, 250, 250, 84]; // middle and size; the player's progress hides it once the stage is open

// Dark enough for the pale islands to stand out, even when the game darkens the strip of a locked stage
function waterOf(place) {
  const { depths, disc } = WORLDS[Math.max(0, Math.min(WORLDS.length - 1, place))];
  return mix(depths[2], depths[3], disc ? .9 : .35); // the disc is the moon of Moonlight Trench, the darkest sea
}
// The colour of the water at the lower edge of a sea's strip
const lowerWater = place => mix(waterOf(place), waterOf(place - 1), .5);
export const waterBelow = world => lowerWater(WORLDS.indexOf(world));

function fishOn(id) {
  const fish = drawFish(SPECIES.find(({ Id }) => Id == id)),
    { x0, x1, y0, y1 } = fish.size,
    [x, y, w, h] = FISH,
    k = Math.min(w / (x1 - x0), h / (y1 - y0));
  return at([x - (k * (x0 + x1)) / 2, y - (k * (y0 + y1)) / 2, k], whole(fish));
}

export function strip(world) {
  const place = WORLDS.indexOf(world),
    side = place % 2 ? -1 : 1,
    water = waterOf(place),
    route = y => line(`M${EDGE},${y} C${EDGE},${(y + LANDING[1]) / 2} ${EDGE - 20},${LANDING[1]} ${LANDING}`, '#FFF3D3', 11, 'stroke-dasharray="16 24"'),
    // The edge of shallow or deep water. It is at the same x at the top and at the bottom of each strip.
    edge = (x, bulge) => `M${x},0 C${x + 20},60 ${x + bulge},70 ${x + bulge},150 S${x - 20},240 ${x},${H}`,
    ripple = ([x, y]) => line(`M${x},${y} q11,-10 22,0 t22,0`, mix(water, '#FFFFFF', .5), 6);
  return svg(
    clip(
      box(0, 0, W, H, 10, '#000'),
      gradient([[0, lowerWater(place + 1)], [.35, water], [.65, water], [1, lowerWater(place)]]) +
        box(0, 0, W, H, 0, 'url(#g)') +
        soft(`${edge(150, 90 * side)} H0 V0Z`, '#FFFFFF', 0, 'opacity=".08"') +
        soft(`${edge(70, 60 * side)} H0 V0Z`, '#FFFFFF', 0, 'opacity=".1"') +
        soft(`${edge(1150, 60 * side)} H${W} V0Z`, '#101B4A', 0, 'opacity=".1"') +
        [[36, 150], [470, 84], [520, 266], [1150, 250], [1010, 50], [420, 190], [1170, 120]].map(ripple).join('') +
        (place < WORLDS.length - 1 ? route(0) : '') +
        (place > 0 ? route(H) : '') +
        fishOn(world.card[4]),
    ),
    { x0: 0, y0: 0, x1: W, y1: H },
    { mode: 'whole', group: `map-${world.skin}` },
  );
}

// The island of a sea, with shallow water and light around it. It is as high as a strip. The game shows it
// in front of the strip, and smaller once the stage is open.
export function island(world) {
  const [pale] = world.depths,
    stops = [[0, 1], [.45, .75], [1, 0]].map(([at, a]) => `<stop offset="${at}" stop-color="${mix(pale, '#FFFFFF', .3)}" stop-opacity="${a}"/>`).join('');
  return svg(
    `<defs><radialGradient id="g">${stops}</radialGradient></defs><ellipse cy="-92" rx="240" ry="148" fill="url(#g)"/>` +
      `<ellipse cy="4" rx="236" ry="50" fill="${pale}" opacity=".6"/><ellipse cy="4" rx="212" ry="39" fill="#F4FFFC"/>` +
      world.isle(),
    { x0: -240, y0: -GROUND, x1: 240, y1: H - GROUND },
    { mode: 'whole', group: `map-${world.skin}` },
  );
}
