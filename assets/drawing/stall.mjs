// The inside of the shop, behind the list of its goods: a plank wall under an awning, and the shopkeeper at the
// counter. Each drawing belongs to a nine-slice like those in prints.mjs, so its middle is plain.
import { at, box, dot, flip, line, soft, svg } from './svg.mjs';
import { CHESTS, chest } from './chests.mjs';
import { HATS } from './hats.mjs';
import { fisher } from './fisher.mjs';

const PLANK = 88, // width of a plank and of a stripe of the awning
  SIDE = 5, // planks in the left and in the right part
  COUNTER = 84; // height of the counter

export const STALL = { left: SIDE * PLANK, right: SIDE * PLANK, top: 130, high: COUNTER + 230 };

const shadow = (x, y, w) => `<ellipse cx="${x}" cy="${y}" rx="${w}" ry="${w * .14}" fill="#3A1B10" opacity=".3"/>`;
const glow = (x, y, r = 170) => dot(x, y, r, 'url(#shine)');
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
const STRIPES = [['#2BA8B8', '#1C7F94'], ['#FFF6DF', '#E3CFA2']];
const stripes = first =>
  Array.from({ length: SIDE }, (_, i) => [i * PLANK, ...STRIPES[(i + first) % 2]])
    .map(([x, face, dark]) => soft(`M${x},0 H${x + PLANK} V92 A${PLANK / 2},34 0 0 1 ${x},92Z`, dark) + box(x, 0, PLANK, 84, 0, face))
    .join('');

const awning = w =>
  stripes(0) +
  `<g transform="translate(${w} 0) scale(-1 1)">${stripes(1)}</g>` +
  // The stripe in the middle overlaps its neighbours, so that their colours don't bleed into it when it is stretched.
  box(SIDE * PLANK - 6, 0, w - 2 * SIDE * PLANK + 12, 92, 0, STRIPES[0][1]) +
  box(SIDE * PLANK - 6, 0, w - 2 * SIDE * PLANK + 12, 84, 0, STRIPES[0][0]);

// The stall with what is behind the counter and what stands on it
const room = (w, h, behind = '', upon = '') =>
  SHINE +
  wall(w, h) +
  behind +
  counter(w, h, h - COUNTER) +
  upon +
  awning(w);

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
// For a long list, which would hide all but scraps of the rest
export const EMPTY_STALL = { ...STALL, high: COUNTER + 14 };
export const emptyStall = (w, h) => room(w, h);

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

// The shopkeeper alone, cut off where a counter or another edge hides the rest
export const keeper = () => svg(flip(KEEPER), { x0: -46, y0: -84, x1: 40, y1: 0 }, { scale: 2, mode: 'whole' });
