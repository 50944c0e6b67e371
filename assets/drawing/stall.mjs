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

const PLANK = 88, // width of a plank
  SIDE = 5, // planks in the left and in the right part
  COUNTER = 84; // height of the counter

export const STALL = { left: SIDE * PLANK, right: SIDE * PLANK, top: 130, high: COUNTER + 230 };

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

// Everything stands at the sides, because cards cover the middle down to the counter. In wide windows they also cover
// all but 210 units at each side, and the header of a section ends 190 units above the counter.
export function stall(w, h) {
  const top = h - COUNTER;
  return room(
    w,
    h,
    glow(112, top - 60) + glow(w - 112, top - 60) + at([104, top, 2.15], KEEPER),
    shadow(w - 104, top + 4, 92) + at([w - 102, top - 62, 1.72], chest(CHESTS.iconChestEpic, true)),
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
export const COUNTER_VIEW = { left: 3 * PLANK, right: 3 * PLANK, top: 30, high: 352 };
export function counterView(w, h) {
  const top = h - 72,
    middle = h - 201, // of the goods' tile, which is 236 wide and high
    card = (colour, lip) => box(0, middle - 130, 250, top + 8 - lip - (middle - 130), 24, colour);
  return (
    SHINE +
    wall(w, h, 2) +
    at([124, middle, 1.9], dot(0, 0, 150, 'url(#shine)')) +
    soft(`M${w - 250},${h - 214} L${w - 212},${h - 188} L${w - 250},${h - 172}Z`, '#FFFFFF', 4) +
    at([w - 118, top, 2.5], flip(KEEPER)) +
    counter(w, h, top, 2) +
    shadow(126, top + 8, 136) +
    card('#B9763C', 0) +
    card('#FFF3D3', 9)
  );
}
