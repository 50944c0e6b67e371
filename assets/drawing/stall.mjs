// The inside of the shop, behind the list of its goods: a plank wall or the sea, and the shopkeeper at the counter. Each
// drawing belongs to a nine-slice like those in prints.mjs, so its middle is plain.
import { at, box, dot, flip, line, soft } from './svg.mjs';
import { BOATS } from './boats.mjs';
import { CHESTS, chest } from './chests.mjs';
import { HATS } from './hats.mjs';
import { LAND } from './land.mjs';
import { coconut } from './landmarks.mjs';
import { MARKS } from './marks.mjs';
import { cloudShape } from './scenery.mjs';
import { fisher } from './fisher.mjs';
import { flask } from './icons.mjs';

const PLANK = 88, // width of a plank
  SIDE = 5, // planks in the left and in the right part
  COUNTER = 84; // height of the counter

const STALL = { left: SIDE * PLANK, right: SIDE * PLANK, top: 130 };

const shadow = (x, y, w) => `<ellipse cx="${x}" cy="${y}" rx="${w}" ry="${w * .14}" fill="#3A1B10" opacity=".3"/>`;
const glow = (x, y, r = 170) => dot(x, y, r, 'url(#shine)');
const gradient = (id, stops) =>
  `<linearGradient id="${id}" x1="0" y1="0" x2="0" y2="1">${stops.map(([o, c]) => `<stop offset="${o}" stop-color="${c}"/>`).join('')}</linearGradient>`;
const SHINE =
  '<radialGradient id="shine"><stop stop-color="#FFE9A0" stop-opacity=".75"/><stop offset="1" stop-color="#FFD070" stop-opacity="0"/></radialGradient>';
const joints = (w, count) => Array.from({ length: count }, (_, i) => (i + 1) * PLANK).flatMap(x => [x, w - x]);
const wall = (w, h, count = SIDE - 1) =>
  box(0, 0, w, h, 0, '#B47240') +
  joints(w, count).map(x => line(`M${x},0 V${h}`, '#96582C', 5) + line(`M${x + 5},0 V${h}`, '#C98A55', 3)).join('');
const counter = (w, h, top, count = SIDE - 1) =>
  box(0, top, w, h - top, 0, '#8A4B26') +
  joints(w, count).map(x => line(`M${x - PLANK / 2},${top} V${h}`, '#6E3819', 5)).join('') +
  box(0, top + 26, w, 16, 0, '#3A1B10', 'opacity=".3"') +
  box(0, top - 8, w, 38, 0, '#7A3F1E') +
  box(0, top - 8, w, 28, 0, '#E0A465') +
  box(0, top - 8, w, 7, 0, '#FFD8A0');
// The shopkeeper, standing behind a counter whose top is at y 0
const KEEPER = at(
  [0, 36],
  fisher({ skin: 'FisherOlaf', pose: { face: 'happy', rodArm: -128, arm: 14, rod: 0, head: -4, lean: 0 }, hat: HATS.HatCaptain() }),
);

// The stall with what is behind the counter and what stands on it
const room = (w, h, behind = '', upon = '') =>
  SHINE +
  wall(w, h) +
  behind +
  counter(w, h, h - COUNTER) +
  upon;

// A shelf whose top is at y, with goods in a row: [distance from x, drawing, scale]. Drawings stand on 0,0.
const shelf = (x, y, long, goods) =>
  box(x, y + 24, long, 14, 0, '#3A1B10', 'opacity=".25"') +
  goods.map(([along, drawing, scale = 1]) => at([x + along, y, scale], drawing)).join('') +
  box(x, y, long, 26, 3, '#7A3F1E') +
  box(x, y, long, 18, 3, '#E0A465') +
  box(x, y, long, 5, 2, '#FFD8A0');
// A jar, 92 wide and 118 high, with a cloth over its lid
const jar = (cloth, shade, goods) =>
  box(-46, -98, 92, 98, 20, '#BFE9EA') +
  box(-39, -84, 78, 77, 14, '#E6FAF6') +
  goods +
  line('M-33,-70 V-30', '#FFFFFF', 7) +
  soft('M-44,-88 L-36,-114 H36 L44,-88 L28,-94 L14,-86 L0,-94 L-14,-86 L-28,-94Z', cloth, 8) +
  box(-42, -100, 84, 8, 4, shade);
const worm = (x, y, colour, deep, turn = 0) =>
  at(
    [x, y, 1, turn],
    line('M-24,5 C-16,-13 -7,-11 0,2 C7,14 16,10 22,-8', deep, 17) +
      line('M-24,4 C-16,-14 -7,-12 0,1 C7,13 16,9 22,-9', colour, 13) +
      dot(21, -10, 3, '#2A1836'),
  );
const worms = worm(-6, -20, '#FF8FAE', '#D9527A') + worm(8, -42, '#FFA98F', '#D96A52', 160) + worm(-4, -62, '#FF8FAE', '#D9527A', 8);
const inJar = (mark, scale = .66) => at([4, -44, scale], MARKS[mark]());
const JARS = {
  worms: jar('#F2564B', '#A92B30', worms),
  shrimps: jar('#FFC42E', '#C9781A', inJar('BaitShrimp')),
  squid: jar('#63C43F', '#37822C', inJar('BaitSquid')),
  glow: jar('#4F9BE0', '#2F74B8', inJar('BaitGlow')),
  gold: jar('#A06BE0', '#6A3FD0', inJar('BaitGold')),
};
// A tub, 196 wide, with worms that look over its rim
const tub =
  [[-56, -92, -14], [-4, -104, 4], [50, -92, 16]]
    .map(([x, y, turn]) =>
      at(
        [x, y, 1, turn],
        line('M0,50 C-12,24 12,10 0,-14', '#D9527A', 37) +
          line('M0,50 C-12,24 12,10 0,-14', '#FF8FAE', 30) +
          dot(-7, -17, 7, '#FFFFFF') + dot(9, -17, 7, '#FFFFFF') + dot(-6, -16, 4, '#2A1836') + dot(10, -16, 4, '#2A1836') +
          line('M-4,-4 C-1,0 4,0 7,-4', '#8A2F45', 3.5),
      ),
    )
    .join('') +
  soft('M-90,-70 H90 L76,-4 H-76Z', '#2F74B8', 8) +
  soft('M-90,-70 H62 L52,-4 H-76Z', '#4F9BE0', 8) +
  box(-98, -80, 196, 22, 11, '#86C2F5') +
  at([-8, -30, .62], MARKS.BaitShrimp());

// A spool of fishing line, 56 wide and 70 high
const spool = (colour, deep) =>
  box(-22, -62, 44, 54, 4, deep) + box(-22, -62, 32, 54, 4, colour) + line('M-20,-48 H20 M-20,-35 H20 M-20,-22 H20', deep, 3) +
  box(-28, -70, 56, 13, 6, '#FFF3D3') + box(-28, -13, 56, 13, 6, '#E3C48D');
const LIQUIDS = {
  pink: ['#FF7FB6', '#D9527A'], blue: ['#3C9BE8', '#2678C4'], green: ['#63C43F', '#37822C'], gold: ['#FFC42E', '#E08A1C'], violet: ['#A06BE0', '#6A3FD0'],
};
const each = draw => Object.fromEntries(Object.entries(LIQUIDS).map(([name, colours]) => [name, draw(...colours)]));
const bubbles = places => places.map(([x, y, r]) => dot(x, y, r, '#FFFFFF', 'opacity=".75"')).join('');
const FLASKS = each((colour, deep) => at([0, -42], flask(colour, deep, bubbles([[-10, 18, 5], [10, 24, 4], [2, 10, 3.5]]))));
// A narrow bottle, 60 wide and 116 high
const BOTTLES = each(
  (colour, deep) =>
    box(-10, -116, 20, 18, 5, '#B9763C') +
    soft('M-10,-98 H10 V-78 C10,-70 28,-68 28,-52 V-2 H-28 V-52 C-28,-68 -10,-70 -10,-78Z', '#E4FAFF', 4) +
    box(-24, -56, 48, 53, 7, deep) + box(-24, -56, 36, 53, 7, colour) +
    box(-24, -42, 48, 24, 0, '#FFF6DF') + soft('M0,-38 L4,-32 L10,-30 L4,-28 L0,-22 L-4,-28 L-10,-30 L-4,-32Z', colour, 2) +
    line('M-18,-64 C-16,-70 -10,-70 -8,-74', '#FFFFFF', 5),
);
// A big flask that boils over a flame, 144 wide and 184 high
const cauldron =
  line('M-62,0 L-48,-46 M62,0 L48,-46', '#5B6B7C', 9) +
  soft('M0,-40 C24,-22 20,0 0,0 C-20,0 -24,-22 0,-40Z', '#FF8A2B', 4) +
  soft('M0,-24 C12,-14 10,0 0,0 C-10,0 -12,-14 0,-24Z', '#FFE27A', 2) +
  box(-72, -52, 144, 11, 5, '#8FA8BC') +
  at([0, -118, 1.5], flask('#A06BE0', '#6A3FD0', bubbles([[-20, 18, 5], [-4, 26, 6], [14, 20, 4.5], [24, 27, 3.5], [4, 12, 3]])));

// Cards and titles cover much of the two stalls, each in another place in upright and in wide windows. So each shelf is
// where it is either free or completely covered. Numbers are heights above the lower edge.
// Bait: in wide windows, cards cover all but 220 units at each side from 115 to 524, and nearly everything above that.
export const BAIT_STALL = { ...STALL, top: 30, high: 720 };
export function baitStall(w, h) {
  const top = h - COUNTER,
    frog = at([0, 36], fisher({ skin: 'FisherFrog', pose: { face: 'happy', rodArm: -128, arm: 14, rod: 0, head: -4, lean: 0 }, hat: HATS.HatRain() }));
  return room(
    w,
    h,
    glow(112, top - 60) + glow(w - 112, top - 60) +
      shelf(0, h - 590, 168, [[104, JARS.squid]]) + shelf(w - 168, h - 590, 168, [[64, JARS.gold]]) +
      shelf(0, h - 394, 168, [[60, JARS.shrimps, .92], [132, spool('#F2564B', '#A92B30')]]) + shelf(w - 168, h - 394, 168, [[108, JARS.worms, .92], [36, spool('#63C43F', '#37822C')]]) +
      shelf(224, h - 176, w - 448, [[54, JARS.worms], [158, JARS.glow], [w - 606, JARS.shrimps], [w - 502, JARS.gold]]) +
      at([104, top, 2.15], frog),
    shadow(w - 116, top + 4, 100) + at([w - 118, top + 6], tub),
  );
}

// Power-ups: in wide windows, a title covers everything from 272 to 423 and above 895. In upright windows, one covers
// everything from 532 to 680, and cards all but 174 units at each side above that.
export const POWER_STALL = { ...STALL, top: 30, high: 1016 };
export function powerStall(w, h) {
  const top = h - COUNTER,
    octopus = at([0, 36], fisher({ skin: 'FisherOctopus', pose: { face: 'happy', rodArm: -128, arm: 14, rod: 0, head: -4, lean: 0 } })),
    both = (y, long, left, right) => shelf(0, h - y, long, left) + shelf(w - long, h - y, long, right);
  return room(
    w,
    h,
    glow(112, top - 60) + glow(w - 112, top - 60) +
      both(916, 164, [[100, FLASKS.pink]], [[64, FLASKS.gold]]) +
      both(760, 168, [[58, FLASKS.green], [134, BOTTLES.gold]], [[34, BOTTLES.pink], [110, FLASKS.violet]]) +
      both(574, 208, [[84, BOTTLES.blue, .9], [160, FLASKS.pink]], [[48, FLASKS.gold], [124, BOTTLES.green, .9]]) +
      both(300, 296, [[80, BOTTLES.pink], [164, FLASKS.gold, 1.2], [248, BOTTLES.green]], [[48, BOTTLES.blue], [132, FLASKS.pink, 1.2], [216, BOTTLES.gold]]) +
      at([104, top, 2.15], octopus),
    at([254, top + 6], FLASKS.blue) + shadow(w - 112, top + 4, 100) + at([w - 112, top + 6], cauldron) + at([w - 254, top + 6], BOTTLES.violet),
  );
}

// An empty stall for long lists, which would cover most of what stands in it
export const EMPTY_STALL = { ...STALL, high: COUNTER + 14 };
export const emptyStall = (w, h) => room(w, h);

// Behind the few coins on offer: the stall is open at the back, and treasure is on the counter in front of the sea.
// In wide windows the cards end 650 units above the lower edge, so only clouds are higher.
const HORIZON = 430; // height above the lower edge
export const HARBOUR = { ...STALL, high: 870 };
export function harbour(w, h) {
  const top = h - COUNTER,
    sea = h - HORIZON,
    sun = w - 330,
    coin = ([x, y]) => at([x, top + 4 - y, .62], MARKS.coin()),
    ripple = (x, y, long, thick = 7, colour = '#FFFFFF') => line(`M${x - long},${sea + y} H${x + long}`, colour, thick, 'opacity=".7"'),
    { back, front } = BOATS.BoatDragon();
  return (
    SHINE +
    gradient('sky', [[0, '#52BDF2'], [.6, '#A9E4F6'], [1, '#FFF0BE']]) +
    gradient('sea', [[0, '#8FF0E2'], [.3, '#30C4DC'], [1, '#1A82CC']]) +
    box(0, 0, w, h, 0, '#52BDF2') +
    box(0, h - 860, w, 860 - HORIZON, 0, 'url(#sky)') +
    at([200, h - 735, .95], cloudShape(1, '#FFFFFF', '#D3EFFA')) +
    at([w - 220, h - 690, .8], cloudShape(2, '#FFFFFF', '#D3EFFA')) +
    glow(sun, sea - 40, 330) +
    dot(sun, sea - 40, 84, '#FFE27A') +
    dot(sun, sea - 40, 70, '#FFF6CC') +
    box(0, sea, w, HORIZON, 0, 'url(#sea)') +
    [[16, 74], [42, 56], [70, 66], [100, 40], [134, 52], [170, 30]].map(([y, long]) => ripple(sun, y, long, 11, '#FFF3B8')).join('') +
    [[60, 60, 24], [390, 90, 26], [340, 170, 34], [w - 60, 70, 22], [w - 200, 50, 18]].map(place => ripple(...place)).join('') +
    // an islet with a lighthouse
    soft(`M${w - 250},${sea + 10} C${w - 190},${sea - 40} ${w - 60},${sea - 46} ${w + 10},${sea - 40} V${sea + 10}Z`, '#FFE7AE', 6) +
    soft(`M${w - 200},${sea - 6} C${w - 160},${sea - 60} ${w - 60},${sea - 66} ${w + 10},${sea - 60} V${sea - 6}Z`, '#56BE88', 6) +
    at([w - 92, sea - 46, 1.5], LAND.lighthouse()) +
    at([w - 168, sea - 22, 1.1], coconut()) +
    at([218, sea + 26, 1.3], back + front) +
    ripple(220, 50, 160) +
    glow(150, top - 110, 210) +
    at([150, top, 2.9], KEEPER) +
    glow(w - 190, top - 140, 255) +
    counter(w, h, top) +
    shadow(w - 190, top + 4, 150) +
    at([w - 186, top - 104, 2.9], chest(CHESTS.iconChestEpic, true)) +
    [[w - 356, 14], [w - 318, 6], [w - 40, 10], [310, 14], [362, 10], [336, 30]].map(coin).join('')
  );
}

// Behind goods that a player is about to buy. They stand on the counter at the left, and the shopkeeper at the right
// tells about them: the point of his speech bubble is part of the drawing.
export const COUNTER_VIEW = { left: 3 * PLANK + 14, right: 3 * PLANK, top: 30, high: 352 };
export function counterView(w, h) {
  const top = h - 72,
    middle = h - 201, // of the goods' tile, which is 236 wide and high
    card = (colour, lip) => box(12, middle - 130, 250, top + 8 - lip - (middle - 130), 24, colour);
  return (
    SHINE +
    wall(w, h, 2) +
    at([136, middle, 1.9], dot(0, 0, 150, 'url(#shine)')) +
    soft(`M${w - 250},${h - 214} L${w - 212},${h - 188} L${w - 250},${h - 172}Z`, '#FFFFFF', 4) +
    at([w - 118, top, 2.5], flip(KEEPER)) +
    counter(w, h, top, 2) +
    shadow(138, top + 8, 136) +
    card('#B9763C', 0) +
    card('#FFF3D3', 9)
  );
}
