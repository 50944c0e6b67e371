// The islands in the headings of the fish book, in daylight colours. Each has one large landmark. An island stands on
// 0,0. It is up to 400 wide, and up to 225 high.
import { line, oval } from './pen.mjs';
import { at, soft } from './svg.mjs';
import { LAND, peak } from './land.mjs';
import { PLANTS } from './plants.mjs';
import * as L from './landmarks.mjs';

const all = (...things) => things.map(([x, y, s, inner, turn]) => at([x, y, s, turn], inner)).join('');
// A flat top with a shaded edge
const ground = (w, h, top, edge) => oval(0, 6, w, h, edge) + oval(0, -4, w, h, top);

export const lighthouse = () =>
  ground(190, 30, '#FFE9B8', '#E3BE7C') +
  oval(4, -14, 150, 26, '#3FA56B') +
  oval(-4, -20, 130, 22, '#6CCB82') +
  all([0, -16, 2.2, LAND.lighthouse()], [-104, -6, 1.3, L.coconut()], [100, -6, 1.7, LAND.hut()], [152, 0, .9, L.coconut()]);
export const volcano = () =>
  ground(195, 28, '#FFF4D2', '#DCD2A4') +
  all([0, -6, 1.5, L.volcano().replaceAll('#7d6a8e', '#a98fc4').replaceAll('#655579', '#8a72a8')], [-138, 2, 1.2, L.coconut()], [136, 6, 1.4, L.coconut()]);
export const mountain = () =>
  ground(195, 30, '#6FB08C', '#3F7466') +
  peak(-88, -6, 190, 124, '#8aa8d4', '#ffffff') +
  peak(86, -6, 200, 146, '#8aa8d4', '#ffffff') +
  peak(-4, 0, 270, 216, '#a4c0e6', '#ffffff') +
  all([-128, 6, 2, LAND.pine()], [-82, 12, 1.5, LAND.pine()], [124, 6, 2.1, LAND.pine()], [20, 14, 2.2, LAND.cabin()]);
export const waterfall = () =>
  ground(195, 28, '#c48fb4', '#8a5480') +
  at([0, 2], L.cliff(310, 206, '#6f86c4', -.06)) +
  soft('M-34,-172 q16,-8 32,0 l8,96 l10,76 h-68 l10,-76Z', '#ffffff') +
  line('M-24,-150 V-30 M-10,-120 V-10', '#bcdcf0', 6) +
  all([-142, 8, 2.1, L.larch('#ff8a3c')], [-96, 14, 1.6, L.larch('#ffd05a')], [146, 8, 2.2, L.larch('#ffb03c')], [98, 14, 1.5, L.larch('#ff8a3c')]) +
  L.mist(-118, -58, 130, .85) + L.mist(104, -84, 120, .85);
export const corals = () =>
  ground(190, 26, '#FFE9CF', '#EAC2A4') +
  all([4, 0, 4.7, PLANTS.branch('#ff6f8f')], [-106, 4, 2.7, PLANTS.fan('#c07af4')], [112, 6, 3, PLANTS.tubes('#ffc83a')], [-40, 12, 1.7, PLANTS.brain('#ff9a4a')], [62, 14, 1.5, PLANTS.anemone('#ff8fc0')]);
export const chapel = () =>
  ground(195, 28, '#FFF0DC', '#E2C8AE') +
  all([-104, -8, 3, L.windmill()], [92, -4, 3.2, L.cube(34, 24)], [4, 4, 4.3, L.chapel()], [-62, 10, 2, L.cypress()], [128, 14, 1.7, L.blossom()], [-134, 14, 1.5, L.blossom()]);
export const toadstools = () =>
  ground(190, 28, '#8f86e0', '#453f92') +
  all([0, 2, 4.3, LAND.toadstool(true)], [-120, 8, 2.8, LAND.toadstool(true)], [118, 10, 2.4, LAND.toadstool(true)]).replaceAll('#a06be8', '#c98aff');
export const ghostShip = () => at([0, -116, .55], L.moon()) + at([0, 4, 1.65], L.ghostShip(true));
