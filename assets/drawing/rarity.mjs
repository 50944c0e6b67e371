// What marks rare goods on their tan tiles: light behind the picture, brighter and with more rays the rarer they are.
import { at, box, clip, dot, soft, svg } from './svg.mjs';

const SPARK = soft('M0,-11 L2.6,-2.6 L11,0 L2.6,2.6 L0,11 L-2.6,2.6 L-11,0 L-2.6,-2.6Z', '#FFFFFF', 2);
const LIGHTS = {
  // [outer colour, inner colour, number of rays, [x, y, size] of each spark]
  Common: ['#FFF0C8', '#FFF0C8', 0, []],
  Uncommon: ['#9FDCFF', '#D8F2FF', 8, []],
  Rare: ['#8FE86A', '#E6FFC8', 10, [[72, -18, 1.2]]],
  Epic: ['#D77BFF', '#FBD8FF', 12, [[-72, 46, 1.3], [76, -16, 1.7], [64, 64, 1]]],
  Legendary: ['#FFB81E', '#FFF2A0', 14, [[-74, 42, 1.5], [76, -18, 2], [66, 66, 1.2], [-66, -24, 1.1]]],
};
const radial = (id, r, stops) =>
  `<radialGradient id="${id}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="${r}">${stops.map(([o, colour, a]) => `<stop offset="${o}" stop-color="${colour}" stop-opacity="${a}"/>`).join('')}</radialGradient>`;

function light([outer, inner, rays, sparks]) {
  const half = 8.8 + 60 / rays, // of a ray's width, at its end
    ray = (_, i) => at([0, 0, 1, ((i + .5) * 360) / rays], soft(`M0,0 L${-half},-130 H${half}Z`, 'url(#ray)'));
  return (
    radial('glow', rays ? 112 : 90, [[0, inner, 1], [.3, inner, .85], [.62, outer, rays ? .6 : .3], [1, outer, 0]]) +
    radial('ray', 124, [[.2, inner, .9], [.6, inner, .6], [1, outer, .12]]) +
    clip(
      box(-100, -100, 200, 192, 24, '#000'), // a little less high than wide, like a tile without its lip
      at([0, 10], Array.from({ length: rays }, ray).join('') + box(-112, -112, 224, 224, 0, 'url(#glow)')),
    ) +
    sparks.map(place => at(place, SPARK)).join('')
  );
}

// Light behind a large picture. It is stretched over a wide panel in the colour of the rarity, reaches the panel's upper
// and lower edge, and fades out at the sides.
function showcase() {
  const ray = (_, i) => at([0, 0, 1, i * 22.5 + 11.25], soft('M0,0 L-34,-330 H34Z', 'url(#ray)'));
  return (
    radial('ray', 300, [[0, '#FFFFFF', .8], [.5, '#FFFFFF', .4], [1, '#FFFFFF', 0]]) +
    radial('glow', 190, [[0, '#FFFFFF', .8], [.4, '#FFFFFF', .5], [1, '#FFFFFF', 0]]) +
    Array.from({ length: 16 }, ray).join('') +
    dot(0, 0, 190, 'url(#glow)') +
    [[-176, -44, 2], [-226, 46, 1.4], [182, 42, 2.2], [222, -48, 1.4], [-130, 66, 1], [134, -68, 1]].map(place => at(place, SPARK)).join('')
  );
}

export function rarities(drawings) {
  drawings.push(['Icons/showcaseLight', svg(showcase(), { x0: -310, y0: -105, x1: 310, y1: 105 }, { mode: 'whole', scale: .5, group: 'showcase' })]);
  for (const [rarity, look] of Object.entries(LIGHTS))
    drawings.push([`Icons/light${rarity}`, svg(light(look), { x0: -100, y0: -100, x1: 100, y1: 92 }, { mode: 'whole', scale: 1.28, group: 'light' })]);
}
