// The water behind the fish in the fish book. Each rarity and each element has its own, so that rare collections look
// precious. The game stretches these pictures to any shape, so they have only soft forms.
import { at, box, dot, line, soft, svg } from './svg.mjs';
import { random } from './pen.mjs';
import { find, findsIn } from './finds.mjs';
import { FISH } from './marks.mjs';
import { PLANTS } from './plants.mjs';
import { gradient } from './scenery.mjs';

const SIZE = { x0: 0, y0: 0, x1: 320, y1: 240 },
  GLOW = [176, 130]; // the centre of the light behind the fish

// water: colours from the surface to the floor. glow: the light behind the fish. rays, burst: light from above or from
// behind the fish, with its strength. motes: colour, number and strength.
const WATERS = {
  Common: { water: ['#E6FFF2', '#8FF2E0', '#35CBD6'], glow: ['#F4FFF4', .7], rays: ['#FFFFFF', .3], motes: ['#FFFFFF', 10, .5] },
  Uncommon: { water: ['#C6F4FF', '#46B6F7', '#1668C8'], glow: ['#D2F6FF', .75], rays: ['#FFFFFF', .34], motes: ['#E8FBFF', 12, .55] },
  Rare: { water: ['#D9FFB8', '#2FC08A', '#06605C'], glow: ['#DCFFC4', .8], rays: ['#F4FFC8', .42], motes: ['#F0FFD0', 14, .7] },
  Epic: { water: ['#F09CFF', '#8A3FE0', '#36128A'], glow: ['#FFC8FA', .8], rays: ['#FFC4FF', .4], motes: ['#FFE0FF', 20, .85] },
  Legendary: { water: ['#FFF3B0', '#FFBE2E', '#C2560E'], glow: ['#FFFCE4', 1], burst: ['#FFF6C0', .5], motes: ['#FFFFFF', 22, .95] },
  Dark: { water: ['#EBD6FF', '#CDA6FA', '#4A2A8C'], glow: ['#FBD8FF', .9], burst: ['#C88AFF', .22], motes: ['#FF9AF0', 18, .85] },
  Electric: { water: ['#8FA4FF', '#4B3FC8', '#1F1670'], glow: ['#FFF6A8', .7], burst: ['#FFE95A', .3], motes: ['#FFF27A', 18, .9] },
  Fire: { water: ['#FFF0B4', '#FFD68C', '#C2402E'], glow: ['#FFFBE6', 1], burst: ['#FFF4B8', .5], motes: ['#FFD24A', 20, .9] },
  Grass: { water: ['#FBFFCC', '#E4F4A0', '#3F8E4C'], glow: ['#FFFFEC', 1], burst: ['#FFFFD8', .5], motes: ['#F0FFB0', 18, .8] },
  Ice: { water: ['#B8E4FF', '#2F7BDC', '#16308F'], glow: ['#CFF0FF', .4], burst: ['#FFFFFF', .26], motes: ['#FFFFFF', 24, .9] },
  Light: { water: ['#FFC888', '#D4558E', '#6A2F9C'], glow: ['#FFE9C0', .5], burst: ['#FFF8D0', .4], motes: ['#FFFFFF', 24, .95] },
};

const stops = (...list) => list.map(([offset, colour, opacity]) => `<stop offset="${offset}" stop-color="${colour}" stop-opacity="${opacity}"/>`).join('');

// Light that falls from the surface
const raysOf = ([colour, strength]) =>
  `<linearGradient id="ray" x1="0" y1="0" x2="0" y2="1">${stops([0, colour, strength], [1, colour, 0])}</linearGradient>` +
  [[20, 22, 34, 190], [76, 34, 30, 236], [150, 18, 22, 170], [206, 40, 14, 226], [286, 20, 6, 180]]
    .map(([x, wide, lean, long]) => soft(`M${x},-4 h${wide} l${lean + wide},${long} h${-wide * 2.6}Z`, 'url(#ray)'))
    .join('');

// Light that shines in all directions from behind the fish
const burstOf = ([colour, strength]) =>
  `<radialGradient id="burst" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="230">${stops([0, colour, strength], [1, colour, 0])}</radialGradient>` +
  at(GLOW, Array.from({ length: 12 }, (_, i) => at([0, 0, 1, i * 30 + 13], soft('M0,0 L-43,-327 H43Z', 'url(#burst)'))).join(''));

function water({ water: [top, middle, low], glow: [colour, strength], rays, burst, motes: [mote, count, clear] }) {
  const { x1: W, y1: H } = SIZE,
    [x, y] = GLOW,
    next = random(7);
  return (
    gradient([[0, top], [.45, middle], [1, low]]) +
    `<radialGradient id="glow">${stops([0, colour, strength], [.45, colour, strength * .55], [1, colour, 0])}</radialGradient>` +
    box(0, 0, W, H, 0, 'url(#g)') +
    `<ellipse cx="${x}" cy="${y}" rx="150" ry="112" fill="url(#glow)"/>` +
    (rays ? raysOf(rays) : burstOf(burst)) +
    Array.from({ length: count }, () => dot(next() * W, next() * H * .8, 1 + next() * 2.2, mote, `opacity="${(clear * (.4 + .6 * next())).toFixed(2)}"`)).join('')
  );
}

// The light behind the silhouette of a fish that the player hasn't caught yet
const mystery = () =>
  `<radialGradient id="light" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="64">${stops([0, '#FFFFFF', 1], [.45, '#FFFFFF', .8], [1, '#FFFFFF', 0])}</radialGradient>` +
  Array.from({ length: 10 }, (_, i) => at([0, 0, 1, i * 36 + 12], soft('M0,0 L-15,-90 H15Z', 'url(#light)'))).join('') +
  dot(0, 0, 52, 'url(#light)');

export function waters(drawings) {
  drawings.push(['Icons/mystery', svg(mystery(), { x0: -60, y0: -60, x1: 60, y1: 60 }, { mode: 'edge' })]);
  for (const [name, look] of Object.entries(WATERS)) {
    drawings.push([`Icons/water${name}`, svg(water(look), SIZE, { mode: 'edge' })]);
    for (const [found, draw] of findsIn(name)) drawings.push([`Icons/find${found}`, find(draw, look.water[1])]);
  }
}

// The sea floor in front of that water, with the plants of a world. It is a nine-slice: what is at the left and the
// right keeps its shape, and the flat floor between them is stretched.
const REEF = { left: 240, right: 268, bottom: 250, top: 4 };
export function reef(world) {
  const { left, right, bottom, top } = REEF,
    W = left + right + 4,
    H = top + bottom + 4,
    [pale, sand, low] = world.floor,
    ground = H - 56,
    far = world.depths[3],
    grown = Object.values(world.plants).sort((a, b) => a[2] - b[2]),
    tall = grown.find(([kind]) => /kelp/i.test(kind)),
    small = grown.filter(([kind]) => !/kelp/i.test(kind)),
    plant = ([kind, colour], x, size, turn = 0) => at([x, ground + 8, size, turn], PLANTS[kind](colour ?? undefined)),
    behind = ([d, more = ''], high, opacity) =>
      `<g opacity="${opacity}" transform="translate(0 ${ground + 12 - high * 640}) scale(${W / 1300} ${high})">${soft(d, far) + more.replaceAll('REEF', far)}</g>`,
    shoal = [[0, 0, .26], [34, 14, .22], [28, -18, .2], [62, -4, .22], [70, 22, .18], [-30, 18, .2]];
  const floor = `M0,${ground - 6} C60,${ground - 20} 160,${ground} ${left},${ground} H${W - right} C${W - 200},${ground} ${W - 100},${ground - 22} ${W},${ground - 8}`;
  const inner =
    behind(world.below[0], .42, .3) +
    shoal.map(([x, y, size]) => at([128 + x, top + 40 + y, size], soft(FISH, far, 0, 'opacity=".4"'))).join('') +
    behind(world.below[1], .46, .45) +
    plant(tall, 34, 1.25, -3) +
    plant(tall, W - 34, 1.35, 3) +
    small.slice(0, 5).map((one, i) => plant(one, [100, W - 44, 172, W - 222, 20][i], [1.5, 1.3, 1.2, 1.2, 1.2][i])).join('') +
    soft(`${floor} V${H} H0Z`, sand) +
    soft(`M0,${H - 22} C80,${H - 34} 180,${H - 24} ${left},${H - 24} H${W - right} C${W - 180},${H - 24} ${W - 90},${H - 40} ${W},${H - 26} V${H} H0Z`, low) +
    line(floor, pale, 5);
  return svg(inner, { x0: 0, y0: 0, x1: W, y1: H }, { borders: [left, bottom, right, top], ppu: 33.75, mode: 'edge' });
}
