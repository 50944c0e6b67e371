// Treasure chests and crates, seen from the front, a little from above and from the right. They are computed from points
// in space, so that light and shade agree on all of them, and a chest stays in its place when it opens.
import { at, box, dot, line, soft } from './svg.mjs';
import { beam, fishShape, spark } from './marks.mjs';

const TURN = .3, // radians
  TILT = .27, // radians
  FAR = 330; // from the eye to the middle of the chest
const WIDE = 37, // half the width
  DEEP = 25, // half the depth
  HIGH = 33, // without the lid
  LID = 30;
const EDGE = 9, // width of the fittings along the edges
  OUT = 1.5; // how far they stick out
const OPEN = 1.95; // radians by which an open lid is turned back

// Returns where a point is seen. x points to the right, y up from the ground, z to the front.
const seen = ([x, y, z]) => {
  const near = x * Math.sin(TURN) + z * Math.cos(TURN),
    size = FAR / (FAR - near);
  return [(x * Math.cos(TURN) - z * Math.sin(TURN)) * size, (near * Math.sin(TILT) - y * Math.cos(TILT)) * size];
};

// --- Flat surfaces. `out` is how far they lie outside the box, and `round` rounds their corners.
const face = (points, fill, round = 0) =>
  soft(`M${points.map(point => seen(point).map(v => v.toFixed(1)).join()).join(' L')}Z`, fill, round);
const corners = (a0, a1, b0, b1) => [
  [a0, b0],
  [a1, b0],
  [a1, b1],
  [a0, b1],
];
const front = (x0, x1, y0, y1, fill, out = 0, round = 0) =>
  face(
    corners(x0, x1, y0, y1).map(([x, y]) => [x, y, DEEP + out]),
    fill,
    round,
  );
const side = (z0, z1, y0, y1, fill, out = 0, round = 0) =>
  face(
    corners(z0, z1, y0, y1).map(([z, y]) => [WIDE + out, y, z]),
    fill,
    round,
  );
const level = (y, fill, out = 0, round = 0) =>
  face(
    corners(-WIDE - out, WIDE + out, DEEP + out, -DEEP - out).map(([x, z]) => [x, y, z]),
    fill,
    round,
  );
// Waves painted on the front
const waves = fill =>
  face([...Array.from({ length: 57 }, (_, i) => [i - 28, 8 + 2.6 * Math.abs(Math.sin((i * Math.PI) / 14)), DEEP]), [28, 2, DEEP], [-28, 2, DEEP]], fill);
const rivet = (point, fill) => dot(...seen(point), 1.9, fill);

// --- The curved lid
const STEPS = 16;
// Returns points on the lid's curve between two places, where 0 is the front edge and 1 the back edge. `open` is the
// angle by which the lid is turned back.
const curve = (x, from, to, out = 0, open = 0) =>
  Array.from({ length: STEPS + 1 }, (_, i) => {
    const turn = (from + ((to - from) * i) / STEPS) * Math.PI,
      z = (DEEP + out) * Math.cos(turn) + DEEP,
      y = (LID + out) * Math.sin(turn);
    return [x, HIGH + y * Math.cos(open) + z * Math.sin(open), z * Math.cos(open) - y * Math.sin(open) - DEEP];
  });
const heights = curve(0, 0, 1).map(point => seen(point)[1]);
const CREST = heights.indexOf(Math.min(...heights)) / STEPS; // the place behind which the lid can't be seen
const onCrest = x => seen(curve(x, CREST, CREST, 2)[0]);
const strip = (x0, x1, from, to, fill, out = 0, round = 0) =>
  face([...curve(x0, from, to, out), ...curve(x1, from, to, out).reverse()], fill, round);

function closedLid([paint, dark, light], [metal, metalDark, metalLight], planks) {
  const hoop = (x0, x1) =>
    strip(x0, x1, 0, CREST, metal, OUT, 3) + strip(x0, x1, .2, .42, metalLight, OUT) + rivet(curve((x0 + x1) / 2, .11, 1, OUT)[0], metalDark);
  return (
    face(curve(WIDE, 0, 1), dark, 4) +
    strip(-WIDE, WIDE, 0, CREST, paint, 0, 4) +
    (planks ? strip(-WIDE, WIDE, .13, .16, dark) : '') +
    strip(-WIDE, WIDE, .2, .42, light) +
    strip(EDGE + 6 - WIDE, EDGE + 18 - WIDE, .28, .34, '#FFFFFF', 0, 2) +
    face([...curve(WIDE + OUT, 0, 1, OUT), ...curve(WIDE + OUT, 0, 1, OUT - EDGE).reverse()], metalDark, 2) +
    hoop(-WIDE, EDGE - WIDE) +
    hoop(WIDE - EDGE, WIDE + 1)
  );
}

function openLid([metal, metalDark]) {
  const end = x => face(curve(x, 0, 1, OUT, OPEN), metalDark, 4);
  // The opening of the lid, which faces the front
  const [, top, back] = curve(0, 0, 1, 0, OPEN)[0];
  const opening = (inset, fill, round) =>
    face(
      corners(inset - WIDE, WIDE - inset, inset / 46, 1).map(([x, down]) => [x, top + (HIGH - top) * down, back + (-DEEP - back) * down]),
      fill,
      round,
    );
  return end(-WIDE) + end(WIDE) + opening(0, metal, 5) + opening(6, '#5B2C18', 3);
}

// --- What an open box holds
const GOLD =
  soft('M-39,4 C-34,-11 -26,-11 -20,-16 C-12,-25 2,-25 8,-18 C18,-23 28,-17 40,6Z', '#F0A01E', 3) +
  [
    [-27, -5, 7],
    [-12, -13, 8],
    [6, -13, 8],
    [24, -9, 8],
    [-2, -5, 8],
    [14, -2, 7],
  ]
    .map(([x, y, r]) => dot(x, y + 1.5, r, '#D9821A') + dot(x, y, r, '#FFCB2E') + dot(x - 1, y - 1, r * .55, '#FFF0A0'))
    .join('');
const STRAW =
  soft('M-39,4 L-36,-8 L-28,-6 L-22,-14 L-12,-9 L-4,-17 L5,-10 L14,-16 L21,-8 L31,-12 L34,-4 L41,6Z', '#DDB45E', 4) +
  line('M-28,0 L-20,-10 M-14,2 L-8,-8 M2,0 L-3,-12 M8,1 L15,-11 M22,2 L28,-8 M-34,2 L-32,-4', '#F8DF9C', 3.5);
const filled = (high, content) =>
  level(high, '#4A2412', 0, 4) +
  at(seen([0, high, 0]), at([2, 3], beam(38, 52, 60)) + content + at([-22, -33, .8], spark) + at([4, -43], spark) + at([26, -31, .7], spark));

// --- Whole chests and crates. Colours are listed as [front, shaded side, light].
export function chest({ body, fittings, planks, clasp, top = '', place = [-1, 27], content = GOLD }, open = false) {
  const [paint, dark, light] = body,
    [metal, metalDark, metalLight] = fittings;
  const upright = x =>
    front(x, x + EDGE, 0, HIGH, metal, OUT, 3) +
    front(x, x + 3, 2, HIGH, metalLight, OUT, 1) +
    rivet([x + 5.5, 4, DEEP + OUT], metalDark) +
    rivet([x + 5.5, 20, DEEP + OUT], metalDark);
  const low =
    side(-DEEP, DEEP, 0, HIGH, dark, 0, 3) +
    front(-WIDE, WIDE, 0, HIGH, paint, 0, 3) +
    front(-WIDE, WIDE, HIGH - 11, HIGH, dark) + // the shadow of the rim
    (planks ? front(-WIDE, WIDE, 11, 13.5, dark) : waves(light)) +
    side(-DEEP, DEEP, 0, 4, metalDark, OUT, 4) +
    side(-DEEP, EDGE - DEEP, 0, HIGH, metalDark, OUT, 3) +
    side(DEEP - EDGE, DEEP, 0, HIGH, metalDark, OUT, 3) +
    front(-WIDE, WIDE, 0, 4, metal, OUT, 4) +
    upright(-WIDE) +
    upright(WIDE - EDGE);
  const rim =
    side(-DEEP, DEEP, HIGH - 4, HIGH + 3, metalDark, OUT + 1, 4) +
    front(-WIDE, WIDE, HIGH - 4, HIGH + 3, metal, OUT + 1, 4) +
    front(-WIDE, WIDE, HIGH + 1, HIGH + 3, metalLight, OUT + 1, 3);
  const lock = at(seen([0, HIGH - (open ? 12 : 1), DEEP + 4]), clasp);
  return at(place, (open ? openLid(fittings) + filled(HIGH, content) + low : low + top + closedLid(body, fittings, planks)) + rim + lock);
}

export function crate({ body, fittings }, open = false) {
  const [paint, dark, light] = body,
    [metal, metalDark, metalLight] = fittings,
    high = 53,
    lid = 9;
  const corner = (x, y) => front(x, x + EDGE, y, y + EDGE, metal, OUT + 1, 3) + rivet([x + EDGE / 2, y + EDGE / 2, DEEP + OUT + 1], metalDark);
  const low =
    side(-DEEP, DEEP, 0, high, dark, 0, 3) +
    front(-WIDE, WIDE, 0, high, paint, 0, 3) +
    front(-WIDE, WIDE, 17, 19, dark) +
    front(-WIDE, WIDE, 34, 36, dark) +
    side(-DEEP, EDGE - DEEP, 0, high, paint, OUT, 2) +
    side(DEEP - EDGE, DEEP, 0, high, paint, OUT, 2) +
    side(-DEEP, DEEP, 0, 7, paint, OUT, 2) +
    front(-WIDE, EDGE - WIDE, 0, high, light, OUT, 2) +
    front(WIDE - EDGE, WIDE, 0, high, light, OUT, 2) +
    front(-WIDE, WIDE, 0, 7, light, OUT, 2) +
    corner(-WIDE, 0) +
    corner(WIDE - EDGE, 0) +
    at(seen([0, 28, DEEP]), dot(0, 2.5, 16, metalDark) + dot(0, 0, 16, metalLight) + at([0, 0, .36], fishShape(metalDark)));
  const cover =
    front(-WIDE, WIDE, high - 4, high, dark, OUT) + // the shadow of the lid
    side(-DEEP, DEEP, high, high + lid, dark, 3, 4) +
    front(-WIDE, WIDE, high, high + lid, paint, 3, 4) +
    level(high + lid, light, 2.5, 4) +
    rivet([8 - WIDE, high + lid / 2, DEEP + 4], dark) +
    rivet([WIDE - 8, high + lid / 2, DEEP + 4], dark);
  return at([-1, 27], open ? filled(high, STRAW) + low : low + cover);
}

// --- The kinds of chests and crates, by the names of their icons. Each kind of chest has an outline of its own, so
// that players recognise it even when it is small.
const gem = (r, [front, dark, light]) =>
  soft(`M0,${-r} L${r * .9},${-r * .2} L0,${r} L${-r * .9},${-r * .2}Z`, dark, 4) +
  soft(`M0,${-r} L${r * .9},${-r * .2} L0,${r * .3} L${-r * .9},${-r * .2}Z`, front, 3) +
  soft(`M0,${-r} L0,${r * .3} L${-r * .9},${-r * .2}Z`, light, 2) +
  line(`M${-r * .55},${-r * .2} L${-r * .2},${-r * .55}`, '#FFFFFF', r * .16);
const pearl = (x, y, r) => dot(x, y, r, '#D9C6E8') + dot(x - r * .12, y - r * .14, r * .84, '#FFFFFF');
const SHELL = 'M0,14 C-16,11 -21,-4 -16,-10 C-13,-17 -7,-17 -5,-16 C-3,-20 3,-20 5,-16 C7,-17 13,-17 16,-10 C21,-4 16,11 0,14Z';
const CROWN = 'M-23,7 L-28,-16 L-12,-6 L0,-21 L12,-6 L28,-16 L23,7Z';
export const crown =
  at([0, 2], soft(CROWN, '#E0961C', 5)) +
  soft(CROWN, '#FFD84A', 5) +
  line('M-26,-11 L-21,6 M-3,-13 L-9,-4 M22,-10 L14,-2', '#FFF6C4', 3.5) +
  dot(0, -5, 5, '#8A4CF0') +
  pearl(-28, -18, 5) +
  pearl(0, -23, 5.5) +
  pearl(28, -18, 5);

export const CHESTS = {
  iconChestCommon: {
    body: ['#C67A3A', '#8A4B26', '#E8A868'],
    fittings: ['#8FA8BC', '#5F7A92', '#D3E0EA'],
    planks: true,
    clasp: box(-11, -11, 22, 27, 7, '#5F7A92') + box(-11, -12, 22, 24, 7, '#D3E0EA') + dot(0, -3, 4.6, '#3A1B10') + box(-2, -3, 4, 11, 2, '#3A1B10'),
  },
  iconChestRare: {
    body: ['#2F8DE8', '#1C5FA8', '#86CBFF'],
    fittings: ['#DCE8F2', '#94AFC6', '#FFFFFF'],
    clasp: at([0, 3], soft(SHELL, '#7E9DB8', 4)) + soft(SHELL, '#FFFFFF', 3) + line('M0,9 V-11 M-5,8 L-11,-6 M5,8 L11,-6', '#A9C2D6', 3.5),
  },
  iconChestEpic: {
    body: ['#E8404F', '#9E2448', '#FF8A86'],
    fittings: ['#FFC42E', '#CC8218', '#FFEDA0'],
    clasp: dot(0, 3, 17, '#CC8218') + dot(0, 0, 17, '#FFDC6A') + gem(11, ['#3FD6F0', '#1A8FC4', '#BFF6FF']),
    top: [4 - WIDE, WIDE - 4].map(x => at(onCrest(x), dot(0, -1, 9, '#CC8218') + pearl(0, -5, 8))).join(''),
    place: [-1, 28, .97],
  },
  iconChestLegendary: {
    body: ['#F08C14', '#B3560C', '#FFB63C'],
    fittings: ['#FFD84A', '#E0961C', '#FFF6C4'],
    clasp: gem(18, ['#A66BFF', '#6A34D0', '#E2CCFF']),
    top: at([...onCrest(0), .85], crown),
    place: [-1, 32, .9],
  },
};
// The free chest looks like the epic chest on its button in the shop, but has no pearls on its lid and holds only gear.
CHESTS.iconLootBoxCommon = { ...CHESTS.iconChestEpic, top: '', content: STRAW };

// The ghost of a chest, in a slot that waits for one
export const NO_CHEST = {
  body: ['#D6EAF8', '#BBD9EF', '#EAF5FD'],
  fittings: ['#FFFFFF', '#DCEDF9', '#FFFFFF'],
  planks: true,
  clasp: box(-11, -12, 22, 26, 7, '#FFFFFF') + dot(0, -3, 4.6, '#BBD9EF') + box(-2, -3, 4, 11, 2, '#BBD9EF'),
};

export const CRATES = {
  iconLootBoxRare: { body: ['#2F8DE8', '#1C5FA8', '#86CBFF'], fittings: ['#DCE8F2', '#5C86AC', '#FFFFFF'] },
  iconLootBoxLegendary: { body: ['#F08C14', '#B3560C', '#FFC65C'], fittings: ['#A66BFF', '#6A34D0', '#EBDCFF'] },
};
