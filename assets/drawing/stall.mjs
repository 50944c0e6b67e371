// The inside of the shop, behind the list of its goods: a plank wall with shelves under an awning, and the shopkeeper at
// the counter. It belongs to a nine-slice like the drawings in prints.mjs, so only plain planks are in its middle.
import { at, box, dot, flip, line, soft, svg } from './svg.mjs';
import { CHESTS, chest } from './chests.mjs';
import { HATS } from './hats.mjs';
import { MARKS } from './marks.mjs';
import { fisher } from './fisher.mjs';

const PLANK = 88, // width of a plank and of a stripe of the awning
  SIDE = 5, // planks in the left and in the right part
  COUNTER = 126; // height of the counter

export const STALL = { left: SIDE * PLANK, right: SIDE * PLANK, top: 130, high: 880 };

const shadow = (x, y, w) => `<ellipse cx="${x}" cy="${y}" rx="${w}" ry="${w * .14}" fill="#3A1B10" opacity=".3"/>`;
const shelf = (x, y, w) =>
  box(x + 10, y + 22, w - 20, 26, 4, '#3A1B10', 'opacity=".22"') +
  [x + 26, x + w - 40].map(left => soft(`M${left},${y + 18} h16 v34 l-16,-12Z`, '#7A3F1E', 4)).join('') +
  box(x, y, w, 24, 7, '#7A3F1E') +
  box(x, y, w, 17, 7, '#D98F4E') +
  box(x + 6, y + 3, w - 12, 5, 2.5, '#F3BE82');
const jar = (x, y, colour, light) =>
  at(
    [x, y],
    box(-24, -62, 48, 62, 12, '#E4FAFF', 'opacity=".75"') +
      box(-20, -44, 40, 40, 9, colour) +
      box(-20, -44, 40, 9, 4, light) +
      box(-20, -74, 40, 16, 5, '#F2564B') +
      box(-17, -56, 7, 44, 3.5, '#FFFFFF', 'opacity=".7"'),
  );
const lamp = (x, y) =>
  dot(x, y + 40, 150, 'url(#shine)') +
  line(`M${x},0 V${y}`, '#5A2C14', 6) +
  soft(`M${x - 26},${y + 12} L${x},${y - 12} L${x + 26},${y + 12}Z`, '#5F7A92', 8) +
  box(x - 22, y + 14, 44, 50, 10, '#FFE680') +
  box(x - 12, y + 24, 24, 32, 10, '#FFFBE0') +
  box(x - 28, y + 60, 56, 12, 5, '#5F7A92');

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
const awning = first =>
  Array.from({ length: SIDE }, (_, i) => [i * PLANK, ...STRIPES[(i + first) % 2]])
    .map(([x, face, dark]) => soft(`M${x},0 H${x + PLANK} V92 A${PLANK / 2},34 0 0 1 ${x},92Z`, dark) + box(x, 0, PLANK, 84, 0, face))
    .join('');

// The stall with what is behind the counter and what stands on it
const room = (w, h, behind = '', upon = '') =>
  SHINE +
  wall(w, h) +
  behind +
  counter(w, h, h - COUNTER) +
  upon +
  awning(0) +
  `<g transform="translate(${w} 0) scale(-1 1)">${awning(1)}</g>` +
  // The stripe in the middle overlaps its neighbours, so that their colours don't bleed into it when it is stretched.
  box(SIDE * PLANK - 6, 0, w - 2 * SIDE * PLANK + 12, 92, 0, STRIPES[0][1]) +
  box(SIDE * PLANK - 6, 0, w - 2 * SIDE * PLANK + 12, 84, 0, STRIPES[0][0]);

export function stall(w, h) {
  const top = h - COUNTER,
    coin = ([x, y]) => at([x, top - 16 - y, .5], MARKS.coin());
  return room(
    w,
    h,
    lamp(72, h - 840) +
      lamp(w - 72, h - 840) +
      shelf(22, h - 590, 330) +
      jar(66, h - 592, '#FF8FAE', '#FFC2D3') +
      jar(126, h - 592, '#8FE86A', '#D2FFB8') +
      jar(186, h - 592, '#FFC42E', '#FFF0A8') +
      at([286, h - 640, 1.04], MARKS.BaitSquid()) +
      shelf(w - 352, h - 590, 330) +
      at([w - 276, h - 612, 1.5], HATS.HatPirate()) +
      at([w - 164, h - 640, 1.04], MARKS.BaitGold()) +
      at([w - 76, h - 634, .9], MARKS.medal()) +
      at([170, top, 3.3], KEEPER),
    shadow(w - 140, top + 4, 112) +
      at([w - 136, top - 72, 2], chest(CHESTS.iconChestEpic, true)) +
      shadow(70, top + 4, 56) +
      [[42, 0], [92, 0], [68, 17], [62, 34]].map(coin).join(''),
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
