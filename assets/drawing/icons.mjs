// The icons of the user interface, by the names that the game uses. Most have a grid of 100 by 100 units around 0,0.
import { icon, svg, at, box, clip, dot, flip, line, ring, shadowed, soft, starPath } from './svg.mjs';
import { label } from './lettering.mjs';
import { CHESTS, CRATES, NO_CHEST, chest, crate, crown } from './chests.mjs';
import { FISH, MARKS as M, badge, beam, fishShape, person, spark } from './marks.mjs';

const LINE = '#3A1B10',
  BLUE = ['#4F9BE0', '#2F74B8', '#86C2F5'],
  NAVY = '#23427A';

// --- Small helpers
const plus = (x, y, r, c, sign) =>
  at(
    [x, y],
    dot(0, 3, r, c[1]) + dot(0, 0, r, c[0]) + line(`M${-r * .5},0 H${r * .5}${sign == '+' ? ` M0,${-r * .5} V${r * .5}` : ''}`, '#fff', r * .34),
  );
const GREEN = ['#63C43F', '#37822C'],
  SCARLET = ['#F2564B', '#A92B30'];
const struck = inner => inner + line('M-34,-32 L34,34', LINE, 17) + line('M-34,-32 L34,34', '#F2564B', 9);
const cloud = (c, shade) =>
  box(-40, 0, 80, 26, 13, shade) +
  [
    [-20, 0, 18],
    [6, -10, 24],
    [26, 4, 15],
  ]
    .map(q => dot(...q, shade))
    .join('') +
  box(-38, -3, 74, 22, 11, c) +
  [
    [-22, -3, 16],
    [4, -14, 22],
    [24, 0, 13],
  ]
    .map(q => dot(...q, c))
    .join('');
const sunRays = (n, r, c) => soft(starPath(n, r, r * .72), c, 8);
const moon =
  soft('M10,-36 C-26,-36 -40,-4 -24,20 C-10,40 20,40 34,20 C10,24 -8,8 -6,-12 C-4,-24 2,-32 10,-36Z', '#FFE9A0', 4) +
  soft('M-16,-14 C-22,2 -12,22 6,28 C-8,30 -22,24 -27,10 C-30,-2 -24,-12 -16,-14Z', '#FFF8DC', 2);
const drops = c => line('M-20,28 L-26,42 M2,28 L-4,42 M24,28 L18,42', c, 7);
const note = (c, shade) =>
  soft('M-14,-34 L30,-42 V-26 L-6,-19Z', c, 5) +
  line('M-10,-28 V24 M26,-36 V16', c, 9) +
  at([-20, 26, 1, -18], `<ellipse rx="14" ry="10.5" fill="${c}"/>`) +
  at([16, 18, 1, -18], `<ellipse rx="14" ry="10.5" fill="${c}"/>`);
const BROWN = '#6C4529'; // for icons on the pale paper of popups
const speaker = waves =>
  soft('M-38,-12 H-22 L0,-30 V30 L-22,12 H-38Z', BROWN, 8) + (waves ? line('M15,-14 C22,-6 22,6 15,14 M27,-26 C42,-10 42,10 27,26', BROWN, 8) : '');
const phone = waves =>
  box(-18, -38, 36, 76, 9, '#fff') +
  box(-12, -28, 24, 50, 3, '#5BB4E0') +
  dot(0, 30, 3.5, '#5BB4E0') +
  (waves ? line('M-30,-16 q-7,8 0,16 t0,16 M30,-16 q7,8 0,16 t0,16', '#fff', 7) : '');
const padlock = (face, deep, open) =>
  line(open ? 'M-19,-2 V-20 C-19,-44 15,-46 19,-26' : 'M-19,2 V-16 C-19,-42 19,-42 19,-16 V2', '#8FA8BC', 11) +
  line(open ? 'M-19,-6 V-20 C-19,-40 8,-43 15,-33' : 'M-19,-4 V-16 C-19,-38 6,-41 15,-30', '#DCE8F2', 5) +
  box(-32, -4, 64, 44, 12, deep) +
  box(-32, -4, 64, 38, 12, face) +
  dot(0, 12, 7, LINE) +
  box(-3, 12, 6, 15, 3, LINE);
const tick = (c, edge) => line('M-28,4 L-8,24 L30,-20', edge, 20, 'transform="translate(0 4)"') + line('M-28,4 L-8,24 L30,-20', c, 18);
const cross = (c, edge) =>
  line('M-25,-25 L25,25 M25,-25 L-25,25', edge, 22, 'transform="translate(0 4)"') + line('M-25,-25 L25,25 M25,-25 L-25,25', c, 20);
const seal = (face, edge, light, letter) => {
  const d = starPath(16, 43, 37.5);
  return (
    soft(d, edge, 5, 'transform="translate(0 4)"') +
    soft(d, face, 5) +
    ring(0, 0, 33.5, '#fff', 4, 'stroke-dasharray="8 5.15" stroke-linecap="round"') +
    soft('M-28,-6 A28.6,28.6 0 0 1 28,-6 C12,-13 -12,-13 -28,-6Z', light, 0, 'opacity=".85"') +
    label(letter, 58)
  );
};
const flag = inner =>
  clip(box(-44, -31, 88, 62, 12, '#000'), inner) + box(-44, -31, 88, 62, 12, 'none', `stroke="${LINE}" stroke-opacity=".25" stroke-width="3"`);
const bands = (colours, upright) =>
  flag(colours.map((c, i) => (upright ? box(-44 + (i * 88) / 3, -31, 30, 62, 0, c) : box(-44, -31 + (i * 62) / 3, 88, 21, 0, c))).join(''));
const face = (c, deep, look) =>
  dot(0, 3, 42, deep) + dot(0, 0, 42, c) + soft('M-32,-14 C-26,-30 -10,-36 4,-35 C-12,-30 -24,-24 -32,-14Z', '#fff', 2, 'opacity=".5"') + look;
const eyes = (y = -7, r = 6) =>
  dot(-15, y, r, '#2A1836') + dot(15, y, r, '#2A1836') + dot(-13, y - 2, r * .34, '#fff') + dot(17, y - 2, r * .34, '#fff');
const gift = (c, ribbon, open) => {
  const [body, deep, pale] = c,
    [bow, bowDeep] = ribbon,
    lid = box(-42, -22, 84, 20, 7, deep) + box(-42, -22, 84, 15, 7, pale);
  const knot =
    soft('M0,-22 C-10,-46 -34,-44 -30,-30 C-28,-22 -12,-20 0,-22 C12,-20 28,-22 30,-30 C34,-44 10,-46 0,-22Z', bow, 4) + dot(0, -24, 7, bowDeep);
  const base = box(-36, -8, 72, 48, 9, deep) + box(-36, -8, 72, 42, 9, body) + box(-9, -8, 18, 48, 0, bowDeep) + box(-9, -8, 18, 42, 0, bow);
  if (!open) return base + lid + box(-9, -22, 18, 21, 0, bow) + knot;
  return (
    beam(32, 46, 46) +
    base +
    box(-36, -10, 72, 8, 4, deep) +
    at([16, -19, .62, 22], lid + box(-9, -22, 18, 21, 0, bow) + knot) +
    at([-24, -28], spark) +
    at([-4, -40, .7], spark)
  );
};
const coins = list => list.map(([x, y, s]) => at([x, y, s], M.coin())).join('');
export const flask = (liquid, deep, mark) =>
  box(-13, -44, 26, 14, 6, '#B9763C') +
  soft('M-10,-32 H10 V-14 C28,-8 40,6 40,20 C40,36 26,42 0,42 C-26,42 -40,36 -40,20 C-40,6 -28,-8 -10,-14Z', '#E4FAFF', 3) +
  soft('M-35,12 C-18,4 10,18 36,10 C38,30 24,37 0,37 C-24,37 -38,30 -35,12Z', liquid) +
  soft('M-35,24 C-10,34 20,34 36,24 C32,34 20,37 0,37 C-20,37 -32,34 -35,24Z', deep) +
  mark +
  line('M-27,6 C-25,-2 -18,-6 -13,-8', '#fff', 5);
const BOLT = soft('M8,-12 L-16,16 H-2 L-8,36 L18,6 H4Z', '#FFE14A', 4);
const tag = inner =>
  soft(
    'M-40,-8 L-8,-40 H32 C38,-40 40,-38 40,-32 V8 L8,40 C4,44 0,44 -4,40 L-40,4 C-44,0 -44,-4 -40,-8Z',
    '#A92B30',
    4,
    'transform="translate(0 4)"',
  ) +
  soft('M-40,-8 L-8,-40 H32 C38,-40 40,-38 40,-32 V8 L8,40 C4,44 0,44 -4,40 L-40,4 C-44,0 -44,-4 -40,-8Z', '#F2564B', 4) +
  dot(24, -24, 7, '#FFF3D3') +
  inner;
const screen = (c, deep) =>
  box(-42, -30, 84, 66, 14, deep) + box(-42, -34, 84, 64, 14, c) + box(-33, -26, 66, 48, 8, '#FFF6DF') + soft('M-8,-16 L16,-2 L-8,12Z', '#F2564B', 7);
const gear = (c, hole = '') =>
  `<path fill-rule="evenodd" fill="${c}" stroke="${c}" stroke-width="5" stroke-linejoin="round" d="${Array.from({ length: 8 }, (_, i) => {
    const p = (a, r) => `${(Math.sin(a) * r).toFixed(1)},${(-Math.cos(a) * r).toFixed(1)}`,
      a = (i * Math.PI) / 4;
    return `${i ? 'L' : 'M'}${p(a - .2, 39)} L${p(a + .2, 39)} L${p(a + .27, 29)} L${p(a + .52, 29)}`;
  }).join(' ')}Z M12,0 A12,12 0 1 0 -12,0 A12,12 0 1 0 12,0Z"/>` + hole;
const helm = c => ring(0, 0, 25, c, 9) + [0, 45, 90, 135].map(a => at([0, 0, 1, a], line('M0,-41 V41', c, 8))).join('') + dot(0, 0, 10, c);
const battery = (c, part) =>
  box(-40, -22, 72, 44, 11, '#fff') + box(32, -9, 10, 18, 4, '#fff') + box(-33, -15, 58, 30, 6, NAVY) + box(-30, -12, 52 * part, 24, 4, c);
const trophy = () =>
  line('M-26,-26 C-48,-26 -42,4 -18,4 M26,-26 C48,-26 42,4 18,4', '#E8951E', 9) +
  soft('M-26,-36 H26 V-8 C26,10 12,16 0,16 C-12,16 -26,10 -26,-8Z', '#FFC93C', 6) +
  soft('M8,-36 H26 V-8 C26,8 14,14 4,15 C12,4 10,-16 8,-36Z', '#E8951E', 2) +
  soft('M-5,14 H5 L8,30 H-8Z', '#E8951E', 4) +
  box(-22, 28, 44, 13, 5, '#8A4B26') +
  box(-22, 28, 44, 8, 4, '#B9703A') +
  soft(starPath(5, 12, 5.4), '#FFF6CF', 4, 'transform="translate(-6 -12)"');
const map = () =>
  soft('M-42,-26 L-14,-36 L14,-26 L42,-36 V26 L14,36 L-14,26 L-42,36Z', '#D6B67B', 5, 'transform="translate(0 4)"') +
  soft('M-42,-26 L-14,-36 V26 L-42,36Z', '#FFF6DF', 5) +
  soft('M-14,-36 L14,-26 V36 L-14,26Z', '#EBD6A8', 5) +
  soft('M14,-26 L42,-36 V26 L14,36Z', '#FFF6DF', 5) +
  line('M-32,18 C-24,6 -12,20 -4,6 S12,4 16,-4', '#E8505B', 5, 'stroke-dasharray="1 10"') +
  line('M22,-18 L34,-6 M34,-18 L22,-6', '#E8505B', 7) +
  soft('M-34,-16 C-28,-22 -22,-18 -22,-12 C-26,-6 -34,-8 -34,-16Z', '#63C77F', 3);
const stall = () =>
  box(-34, -6, 68, 44, 6, '#A05A28') +
  box(-34, -6, 68, 40, 6, '#FFF6DF') +
  box(-24, 8, 20, 30, 4, '#C9803E') +
  box(4, 8, 22, 16, 4, '#5BB4E0') +
  box(-41, -38, 82, 14, 6, '#B8344A') +
  [0, 1, 2, 3, 4].map(i => soft(`M${-40 + i * 16},-32 h16 v24 c0,10 -16,10 -16,0Z`, i % 2 ? '#fff' : '#F2564B', 2)).join('');
const dice = () =>
  at(
    [-4, 2, 1, -10],
    box(-34, -30, 68, 68, 15, '#A92B30') +
      box(-34, -34, 68, 66, 15, '#F2564B') +
      [
        [-17, -17],
        [17, -17],
        [0, -1],
        [-17, 15],
        [17, 15],
      ]
        .map(([x, y]) => dot(x, y, 7.5, '#FFF9E9'))
        .join(''),
  );
const pencil = () =>
  at(
    [2, 0, 1, 40],
    soft('M-12,-30 H12 V18 L0,40 L-12,18Z', '#FFC93C', 5) +
      soft('M2,-30 H12 V18 L2,30Z', '#E8951E', 3) +
      soft('M-12,18 H12 L0,40Z', '#FFE7B8', 5) +
      soft('M-4,33 H4 L0,40Z', '#2A1836', 4) +
      box(-14.5, -44, 29, 16, 6, '#FF8A8A') +
      box(-14.5, -33, 29, 8, 0, '#C5D6E4'),
  );
const away = c =>
  line('M-4,-30 H-22 C-30,-30 -34,-26 -34,-18 V22 C-34,30 -30,34 -22,34 H18 C26,34 30,30 30,22 V6', c, 10) +
  line('M-6,8 L34,-32 M10,-34 H36 V-8', c, 10);
const pass = () =>
  line('M-16,-28 C-30,-50 30,-50 16,-28', '#E8505B', 7) +
  box(-33, -28, 66, 70, 11, '#5A34B8') +
  box(-33, -30, 66, 68, 11, '#8A5CF0') +
  soft('M-33,12 H33 V27 C33,34 29,38 22,38 H-22 C-29,38 -33,34 -33,27Z', '#FFF6DF') +
  dot(0, -22, 4, '#FFF6DF') +
  soft('M-17,4 L-20,-14 L-9,-6 L0,-19 L9,-6 L20,-14 L17,4Z', '#FFC93C', 5) +
  at([0, 25], line(VIP, '#8A5CF0', 5));
const VIP = 'M-20,-7 L-15,7 L-10,-7 M-3,-7 V7 M5,7 V-7 H10 C17,-7 17,2 10,2 H6';
// A message in a bottle
const bottle = () =>
  at(
    [3, -4, .82, 28],
    box(-9, -52, 18, 14, 5, '#B9763C') +
      box(-12, -42, 24, 9, 4, '#7FC7B8') +
      soft('M-10,-36 H10 V-22 C10,-14 22,-12 22,2 V40 C22,46 18,48 12,48 H-12 C-18,48 -22,46 -22,40 V2 C-22,-12 -10,-14 -10,-22Z', '#9BE0D0', 4) +
      box(-13, -10, 26, 50, 6, '#D9B97E') +
      box(-13, -10, 20, 50, 6, '#FFF6DF') +
      line('M-7,2 H2 M-7,12 H2 M-7,22 H2', '#C9A56B', 3.5) +
      dot(-2, 32, 5, '#F2564B') +
      line('M-17,2 V34', '#E9FFF8', 5, 'stroke-opacity=".8"'),
  ) +
  soft('M-46,30 q11,-12 23,0 t23,0 t23,0 t23,0 C44,42 24,46 0,46 C-24,46 -44,42 -46,30Z', '#3FC0EA', 2) +
  soft('M-40,38 q10,-7 20,0 t20,0 t20,0 t20,0 C34,45 18,46 0,46 C-18,46 -34,45 -40,38Z', '#1F94D0', 2);
const token = () => {
  const d = 'M-22,-38 H22 L42,0 L22,38 H-22 L-42,0Z';
  return (
    soft(d, '#1F7F74', 6, 'transform="translate(0 4)"') +
    soft(d, '#35C2B0', 6) +
    soft('M-17,-28 H17 L32,0 L17,28 H-17 L-32,0Z', '#8FF0DC', 4) +
    soft('M0,-20 L18,0 H8 V20 H-8 V0 H-18Z', '#15756A', 5)
  );
};
const hand = () =>
  soft('M-10,-38 C-10,-46 6,-46 6,-38 V-8 L26,-3 C34,0 38,6 36,14 L30,40 H-8 L-28,14 C-34,6 -24,-4 -16,2 L-10,8Z', '#3A1B10', 12) +
  soft('M-10,-38 C-10,-46 6,-46 6,-38 V-8 L26,-3 C34,0 38,6 36,14 L30,40 H-8 L-28,14 C-34,6 -24,-4 -16,2 L-10,8Z', '#FFE0BE', 3) +
  line('M14,-4 V10 M25,0 V12', '#E8B48A', 4) +
  soft('M-9,42 H32 V50 H-9Z', '#4AA3EC', 5);
const cast = () =>
  line('M-42,34 C-40,-20 -6,-42 18,-14', NAVY, 13) +
  line('M-42,34 C-40,-20 -6,-42 18,-14', '#fff', 6) +
  dot(20, 14, 25, NAVY) +
  dot(20, 14, 20, '#fff') +
  soft('M0,14 A20,20 0 0 1 40,14Z', '#F2455F') +
  box(16, -18, 8, 12, 4, NAVY);

const ICONS = {
  // The HUD over the sea
  iconFishBook: M.book,
  iconMenu: M.menu,
  iconFishingAttributes: M.kit,
  iconPowerUp: M.power,
  iconSupport: M.help,
  iconInbox: M.mail,
  iconMail: () => M.mail('#8FD3FA', '#3C8FD0'), // in colours that suit paper
  iconMission: M.mission,
  iconFriends: M.friends,
  iconPlayerLevel: M.xp,
  iconTime: M.clock,
  iconFishHP: M.heart,
  iconFishHPBroken: () =>
    [-1, 1]
      .map(side =>
        at(
          [side * 7, 0, 1, side * 11],
          clip(`<path d="M${side * 60},-60 H0 L9,-12 L-8,-2 L8,12 L0,60 H${side * 60}Z"/>`, M.heart()),
        ),
      )
      .join(''),
  iconFisherScore: M.medal,
  iconShare: M.share,
  iconBait: M.BaitWorld0,
  iconChatBubble: M.bubble,
  iconBadge: () => badge(40),
  trayIcon: () => soft('M-26,-14 H26 L0,20Z', '#fff', 12),
  iconTimeBadge: () => badge(40) + line('M0,-20 V2 L14,10', '#fff', 9),
  // Windows and widgets
  closeButton: M.close,
  closeButtonNoBorder: () => cross('#fff', '#9E2A2A'),
  redX: () => cross('#F2564B', '#A92B30'),
  whiteX: () => cross('#FFFFFF', LINE),
  iconMessage: bottle,
  iconFloat: () =>
    box(-5, -44, 10, 22, 5, '#6C4529') +
    dot(0, 3, 32, '#A92B30') +
    dot(0, 0, 32, '#F2564B') +
    soft('M-32,2 C-14,9 14,9 32,2 C32,20 18,32 0,32 C-18,32 -32,20 -32,2Z', '#FFF9E9') +
    soft('M-26,19 C-10,26 10,26 26,19 C20,27 12,32 0,32 C-12,32 -20,27 -26,19Z', '#E6D3AB') +
    line('M-20,-13 C-15,-20 -10,-23 -3,-24', '#FF9A8C', 6),
  iconCheckmark: () => tick('#63C43F', '#37822C'),
  iconCheckboxFalse: () => box(-36, -32, 72, 72, 18, '#A97F49') + box(-36, -36, 72, 72, 18, '#E9D3A4') + box(-26, -26, 52, 52, 10, '#FFF9E9'),
  iconCheckboxTrue: () =>
    box(-36, -32, 72, 72, 18, '#A97F49') +
    box(-36, -36, 72, 72, 18, '#E9D3A4') +
    box(-26, -26, 52, 52, 10, '#FFF9E9') +
    at([4, -6], tick('#63C43F', '#37822C')),
  iconLoadingWheel: () => helm('#fff'),
  rightArrow: () => line('M-12,-28 L16,0 L-12,28', '#fff', 17),
  iconLock: () => padlock('#FFC93C', '#C9781A'),
  iconGearLock: () => padlock('#F2564B', '#A92B30'),
  iconGearUnlock: () => padlock('#A2D66B', '#5C9E3A', true),
  iconHelp: () => dot(0, 4, 42, '#2C5FA8') + dot(0, 0, 42, '#4AA3EC') + label('?', 62, { ink: NAVY }),
  iconEdit: pencil,
  iconExternal: () => away('#fff'),
  iconShuffle: dice,
  iconMap: map,
  iconShop: stall,
  iconDiscord: () =>
    at([6, 6, .8], flip(soft(BUBBLE, '#FFC93C', 6))) +
    at([-8, -6, .86], soft(BUBBLE, '#fff', 6) + dot(-14, -12, 5.5, NAVY) + dot(14, -12, 5.5, NAVY) + line('M-14,2 C-8,10 8,10 14,2', NAVY, 6)),
  iconOptions: () => gear('#fff'),
  iconAccount: () =>
    at(
      [0, 12, 1.1],
      person('#3C9BE8', '#FFD2A6') + dot(-6, -13, 2.4, '#2A1836') + dot(7, -13, 2.4, '#2A1836') + line('M-5,-6 C-2,-3 4,-3 7,-6', '#2A1836', 2.4),
    ) + at([0, -27, .6], M.hat()),
  iconAddFriends: () => at([-6, 4, 1.12], person('#3C9BE8', '#FFD2A6')) + plus(26, 22, 17, GREEN, '+'),
  iconRemoveFriend: () => at([-6, 4, 1.12], person('#8FA8BC', '#FFD2A6')) + plus(26, 22, 17, SCARLET, '-'),
  iconInvite: () => at([-10, 6, 1.05], person('#63C43F', '#FFB37A')) + at([20, 18, .52], M.mail()),
  iconJoin: () =>
    line('M2,-38 V8', '#8A5A34', 6) +
    soft('M8,-36 C34,-26 36,-6 34,2 H8Z', '#fff', 4) +
    soft('M-4,-26 C-20,-14 -22,-4 -22,2 H-4Z', '#FFD65A', 4) +
    soft('M-42,10 H42 C38,28 28,36 20,36 H-20 C-30,36 -38,28 -42,10Z', '#F2564B', 5) +
    soft('M-37,22 C-10,28 12,28 37,21 C33,31 26,36 20,36 H-20 C-28,36 -34,31 -37,22Z', '#A92B30', 3),
  iconOnline: () =>
    dot(0, 3, 30, '#37822C') + dot(0, 0, 30, '#63C43F') + soft('M-18,-10 C-14,-20 -4,-24 6,-22 C-4,-18 -12,-16 -18,-10Z', '#C8F5A0', 3),
  iconOffline: () =>
    dot(0, 3, 30, '#7A8894') + dot(0, 0, 30, '#B4C2CC') + soft('M-18,-10 C-14,-20 -4,-24 6,-22 C-4,-18 -12,-16 -18,-10Z', '#E8EEF2', 3),
  iconMusicOn: () => note(BROWN),
  iconMusicOff: () => struck(note(BROWN)),
  iconSoundsOn: () => speaker(true),
  iconSoundsOff: () => struck(speaker(false)),
  iconVibrationOn: () => phone(true),
  iconVibrationOff: () => struck(phone(false)),
  iconLowPower: () => battery('#63C43F', .4),
  iconGooglePlayGames: () =>
    soft(
      'M-30,-18 C-20,-26 20,-26 30,-18 C42,-8 48,26 36,30 C26,32 20,16 12,14 H-12 C-20,16 -26,32 -36,30 C-48,26 -42,-8 -30,-18Z',
      '#37822C',
      6,
      'transform="translate(0 4)"',
    ) +
    soft('M-30,-18 C-20,-26 20,-26 30,-18 C42,-8 48,26 36,30 C26,32 20,16 12,14 H-12 C-20,16 -26,32 -36,30 C-48,26 -42,-8 -30,-18Z', '#63C43F', 6) +
    line('M-18,-10 V8 M-27,-1 H-9', '#fff', 8) +
    dot(14, 4, 5.5, '#FFE680') +
    dot(25, -6, 5.5, '#fff'),
  // Faces of the feedback page
  emoteHappy: () =>
    face(
      '#FFCB2E',
      '#E8951E',
      eyes() + soft('M-20,8 H20 C18,28 -18,28 -20,8Z', '#8A2F45', 4) + soft('M-9,22 C-4,17 4,17 9,22 C4,25 -4,25 -9,22Z', '#FF8D92', 2),
    ),
  emoteNeutral: () => face('#FFD97A', '#D9A23C', eyes() + line('M-15,17 H15', '#2A1836', 6)),
  emoteConfused: () =>
    face(
      '#FFB35E',
      '#D9782A',
      eyes(-6, 6) + line('M-24,-22 L-8,-19 M10,-26 L24,-20', '#2A1836', 5) + line('M-16,20 q8,-10 16,0 t16,0', '#2A1836', 6),
    ),
  emoteAngry: () =>
    face('#F2564B', '#A92B30', eyes(-3, 6) + line('M-27,-20 L-8,-12 M27,-20 L8,-12', '#2A1836', 6) + line('M-15,24 C-8,14 8,14 15,24', '#2A1836', 6)),
  // Money, chests, gifts
  lootCoin: M.coin,
  lootCash: M.cash,
  lootAdWatched: () => screen('#8A5CF0', '#5A34B8'),
  lootUpgradeToken: token,
  iconWatchVideo: () => screen('#8A5CF0', '#5A34B8'),
  iconProductCoin1: () =>
    coins([
      [-16, 12, .62],
      [18, 14, .62],
      [0, -14, .62],
    ]),
  iconProductCoin2: () =>
    coins([
      [-27, 22, .5],
      [27, 22, .5],
      [-14, -2, .5],
      [14, -2, .5],
      [0, 24, .52],
      [0, -26, .5],
    ]),
  iconProductCoin3: () =>
    soft('M-14,-24 C-44,-4 -46,40 -24,40 H24 C46,40 44,-4 14,-24Z', '#8A4B26', 5) +
    soft('M-14,-24 C-40,-4 -42,36 -24,36 H24 C42,36 40,-4 14,-24Z', '#C9803E', 4) +
    soft('M-20,-40 L20,-40 L12,-24 H-12Z', '#C9803E', 6) +
    line('M-15,-24 H15', '#FFC93C', 8) +
    at([0, 10, .5], M.coin()),
  iconProductCoin4: () =>
    at([0, 12, .78], chest(CHESTS.iconChestCommon, true)) +
    coins([
      [-34, 30, .26],
      [34, 32, .28],
    ]),
  iconLevelUpBox: () => gift(BLUE, ['#FFC93C', '#E8951E']),
  iconLevelUpBoxOpen: () => gift(BLUE, ['#FFC93C', '#E8951E'], true),
  iconLevelUpBoxVIP: () => gift(['#8A5CF0', '#5A34B8', '#B58CFF'], ['#FF86AD', '#D9527A']) + at([0, 11, .56], box(-39, -36, 78, 82, 16, '#FFF6DF') + pass()),
  iconLevelUpBoxVIPOpen: () => gift(['#8A5CF0', '#5A34B8', '#B58CFF'], ['#FF86AD', '#D9527A'], true),
  iconXP: () => M.xp() + label('XP', 36),
  iconPlayerLevelBig: M.xp,
  licenseAdventureVIP: () => pass(),
  iconShopTabGear: M.kit,
  iconShopTabBait: M.BaitWorld0,
  iconShopTabPowerUp: M.power,
  iconShopTabCoin: M.coin,
  iconShopTabCash: M.cash,
  iconShopTabOffer: () => tag(at([-6, 8, .5], M.star())),
  // Power-ups and activities
  iconPowerKillAllFishCommon: () => flask('#A9B8C4', '#7A8894', BOLT),
  iconPowerKillAllFishUncommon: () => flask('#3C9BE8', '#2678C4', BOLT),
  iconPowerKillAllFishRare: () => flask('#63C43F', '#37822C', BOLT),
  iconPowerKillAllFishEpic: () => flask('#C95FF0', '#8F35B8', BOLT),
  iconPowerSpawnShoal: () =>
    flask(
      '#35C2B0',
      '#1F8F84',
      at([-8, 8, .36], fishShape('#FFD65A')) + at([12, 20, .3], fishShape('#FF8A5E')) + at([10, -2, .24], fishShape('#FF8FAE')),
    ),
  iconActivityCoop: () =>
    at([-19, 6, .8], person('#3C9BE8', '#FFD2A6')) + at([19, 6, .8], person('#63C43F', '#C98A5E')) + at([0, -24, .36], M.star()),
  iconActivityPVP: trophy,
  iconCatchFish: () =>
    line('M0,-46 V-30', '#fff', 5) +
    at([0, 6, 1.02, -90], fishShape('#FF9B3A', '#F0486F', '#FFE3A8')) +
    line('M0,-34 C0,-20 -14,-22 -13,-32', '#8FA8BC', 6),
  iconSellFishAmount: () => at([-8, -8, .92], fishShape('#3C9BE8', '#2678C4', '#DFF3FF')) + at([20, 20, .48], M.coin()),
  iconDash: () => line('M-44,-24 H-14 M-44,26 H-14 M-46,1 H-34', '#fff', 8) + at([12, 0, .8, 66], M.lure()),
  iconFinger: () =>
    box(-15, -48, 28, 74, 14, LINE) +
    box(-27, -6, 60, 54, 20, LINE) +
    at([-24, 16, 1, -38], box(-10, -16, 20, 40, 10, LINE)) +
    at([-24, 16, 1, -38], box(-6, -12, 12, 32, 6, '#FFD9B8')) +
    box(-23, -2, 52, 46, 16, '#FFE3C8') +
    box(-11, -44, 20, 62, 10, '#FFE3C8') +
    line('M12,2 V14 M21,5 V15', '#E3B08C', 3),
  // Weather
  iconWeatherDay: () =>
    sunRays(10, 42, '#FFB92E') + dot(0, 0, 25, '#FFE27A') + soft('M-17,-8 C-14,-17 -4,-21 4,-20 C-6,-16 -12,-13 -17,-8Z', '#FFF8DC', 2),
  iconWeatherDawn: () =>
    clip(box(-50, -50, 100, 64, 0, '#000'), at([0, 14], sunRays(10, 40, '#FF9F6B') + dot(0, 0, 24, '#FFD98A'))) +
    line('M-40,18 H40 M-26,34 H26', '#fff', 8) +
    soft('M0,-44 L10,-32 H-10Z', '#fff', 5),
  iconWeatherDusk: () =>
    clip(box(-50, -50, 100, 64, 0, '#000'), at([0, 14], sunRays(10, 40, '#E8607A') + dot(0, 0, 24, '#FFB06A'))) +
    line('M-40,18 H40 M-26,34 H26', '#B9A2F0', 8) +
    soft('M0,-32 L10,-44 H-10Z', '#fff', 5),
  iconWeatherNight: () => at([-4, 2], moon) + at([26, -26, 1.1], spark) + at([34, 2, .7], spark),
  iconWeatherRain: () => at([0, -8], cloud('#FFFFFF', '#BFD2DE')) + drops('#4AA3EC'),
  iconWeatherStorm: () => at([0, -12], cloud('#B4C2CC', '#7A8894')) + at([2, 14, .9], BOLT),
  // Ratings, languages, kinds of fish
  ratingD: () => seal('#A9B8C4', '#6F7F8C', '#D5DFE6', 'D'),
  ratingC: () => seal('#63C43F', '#37822C', '#A2E86B', 'C'),
  ratingB: () => seal('#3C9BE8', '#2262A8', '#86C2F5', 'B'),
  ratingA: () => seal('#C95FF0', '#8F35B8', '#E6A6FF', 'A'),
  ratingS: () => seal('#F2A51E', '#B96A10', '#FFD65A', 'S'),
  iconLanguageEnglish: () =>
    flag(
      box(-44, -31, 88, 62, 0, '#2A4A9A') +
        line('M-44,-31 L44,31 M44,-31 L-44,31', '#fff', 15) +
        line('M-44,-31 L44,31 M44,-31 L-44,31', '#E8505B', 6) +
        line('M0,-40 V40 M-50,0 H50', '#fff', 22) +
        line('M0,-40 V40 M-50,0 H50', '#E8505B', 12),
    ),
  iconLanguageFrench: () => bands(['#2F5FC0', '#FFFFFF', '#E8505B'], true),
  iconLanguageItalian: () => bands(['#3DA85C', '#FFFFFF', '#E8505B'], true),
  iconLanguageGerman: () => bands(['#2B2A33', '#E8505B', '#FFC93C']),
  iconLanguageSpanish: () =>
    flag(
      box(-44, -31, 88, 62, 0, '#E8505B') +
        box(-44, -16, 88, 32, 0, '#FFC93C') +
        box(-26, -9, 16, 18, 4, '#B8344A') +
        box(-24, -13, 12, 5, 2, '#B8344A'),
    ),
  iconLanguagePortugueseBrazil: () =>
    flag(
      box(-44, -31, 88, 62, 0, '#2FA05A') +
        soft('M-34,0 L0,-23 L34,0 L0,23Z', '#FFD23F', 3) +
        dot(0, 0, 13, '#2F5FC0') +
        line('M-12,-2 C-4,-6 6,-3 12,4', '#fff', 3.4),
    ),
  iconFishRegular: () => fishShape('#FFFFFF', '#CFE4F2'),
  iconFishSpecial: () => fishShape('#FFC93C', '#F4781E', '#FFF3A0') + at([-30, -28, .9], spark) + at([28, 28, .8], spark),
};
const BUBBLE = 'M-40,-8 C-40,-48 40,-48 40,-8 C40,24 6,26 -4,24 C-10,34 -20,38 -28,38 C-24,32 -23,24 -24,20 C-34,14 -40,6 -40,-8Z';

const spool = () =>
  box(-30, -42, 60, 15, 7, '#E0A465') +
  box(-24, -28, 48, 56, 5, '#fff') +
  line('M-20,-14 L20,-6 M-20,2 L20,10 M-20,18 L20,26', '#A9C4DC', 6) +
  box(-30, 26, 60, 15, 7, '#B9703A');

// Pictures inside texts: the tag <sprite=N> shows the one with index N.
const TEXT = [
  M.cash,
  () =>
    soft('M0,-42 L34,-30 V0 C34,24 18,36 0,44 C-18,36 -34,24 -34,0 V-30Z', NAVY, 8) +
    soft('M0,-38 L30,-27 V0 C30,20 16,31 0,38 C-16,31 -30,20 -30,0 V-27Z', '#4AA3EC', 4) +
    soft('M0,-38 L30,-27 V0 C30,20 16,31 0,38Z', '#2C6FC0', 4),
  M.trident,
  M.coin,
  M.medal,
  M.star,
  () => M.xp() + soft(starPath(5, 18, 8), '#FFE680', 5),
  cast,
  spool,
  () => dot(0, 4, 38, '#3B6FA8') + dot(0, 0, 38, '#7FC4F2') + dot(0, 0, 20, '#fff') + line('M0,0 L18,26', NAVY, 10) + dot(20, 28, 10, '#FF5B6B'),
  () =>
    line('M0,0 C-14,-26 -40,-22 -40,0 C-40,22 -14,26 0,0 C14,-26 40,-22 40,0 C40,22 14,26 0,0Z', LINE, 20) +
    line('M0,0 C-14,-26 -40,-22 -40,0 C-40,22 -14,26 0,0 C14,-26 40,-22 40,0 C40,22 14,26 0,0Z', '#fff', 10),
  ...'DCBAS'.split('').map(letter => ICONS[`rating${letter}`]),
  () => at([0, 0, .94], soft(FISH, NAVY, 16) + ICONS.iconFishRegular()),
  token,
  ICONS.iconFishSpecial,
  ICONS.iconWatchVideo,
  M.kit,
  pass,
  M.heart,
  () => soft(starPath(8, 44, 22, 8), '#A92B30', 6) + soft(starPath(8, 40, 20, 8), '#FFCB2E', 4) + soft(starPath(8, 22, 11, 8), '#FFF6CF', 3),
  ICONS.iconLock,
  () =>
    line('M-42,34 C-36,-20 36,-20 42,34', NAVY, 13) +
    line('M-42,34 C-36,-20 36,-20 42,34', '#fff', 6) +
    soft('M0,-36 L26,-26 V-2 C26,16 14,26 0,32 C-14,26 -26,16 -26,-2 V-26Z', '#37822C', 8) +
    soft('M0,-32 L22,-24 V-2 C22,12 12,22 0,27 C-12,22 -22,12 -22,-2 V-24Z', '#63C43F', 4) +
    line('M-9,-2 L-2,6 L11,-10', '#fff', 7),
  () => line('M-32,0 H20 M2,-24 L28,0 L2,24', LINE, 24) + line('M-32,0 H20 M2,-24 L28,0 L2,24', '#fff', 13),
];

// --- Drawings of other sizes
const white = '#FFFFFF',
  cloudBubble = soft(
    'M-58,-6 C-74,-34 -40,-56 -22,-42 C-10,-62 30,-60 36,-40 C62,-48 76,-16 58,-2 C68,22 34,34 20,22 C6,36 -28,34 -34,20 C-56,26 -70,8 -58,-6Z',
    white,
    4,
  );
const burst = (r, inner, c) => soft(starPath(16, r, inner), c, 6);

function stars(add) {
  for (let n = 1; n <= 5; ++n)
    add(
      `starX${n}`,
      svg(
        // Their outline separates them from yellow and orange fish.
        shadowed(Array.from({ length: n }, (_, i) => at([i * 100, -1, .88], soft(starPath(5, 38, 20), '#6B3519', 30) + M.star())).join('')),
        { x0: -50, y0: -50, x1: n * 100 - 50, y1: 50 },
        { mode: 'whole', scale: .96 },
      ),
    );
}

export function icons(drawings) {
  const add = (name, drawing) => drawings.push([`Icons/${name}`, drawing]),
    round = (x0, y0, x1, y1) => ({ x0, y0, x1, y1 });
  // Chests are shown large in their popups and when they open.
  for (const [kinds, draw] of [
    [CHESTS, chest],
    [CRATES, crate],
  ])
    for (const [name, kind] of Object.entries(kinds)) {
      add(name, icon(draw(kind), { scale: 4, mode: 'even' }));
      add(`${name}Open`, icon(draw(kind, true), { size: 160, scale: 3, mode: 'even' }));
    }
  add('iconChestEmpty', icon(`<g opacity=".16">${chest(NO_CHEST)}</g>`, { shadow: false }));
  for (const [name, draw] of Object.entries(ICONS))
    add(
      name,
      icon(draw(), {
        scale: /^(iconLevelUp|loot|rating|license|iconConvert|iconPower|iconPlayerLevelBig)/.test(name) ? 2.1 : 1.44,
        // Goods, and the badge around the player's level, are trimmed, so that they fill their place.
        mode: /^(loot|iconPlayerLevel$)/.test(name) ? 'even' : 'whole',
      }),
    );
  TEXT.forEach((draw, i) => {
    const side = (draw == spool ? 72 : 100) / 2; // empty sides would make long texts touch the edge of their box
    drawings.push([`TextSprites/${i}`, svg(draw(), round(-side, -50, side, 50), { scale: .9, mode: 'whole' })]);
  });
  stars(add);
  add('iconPlayerFrame', svg(box(-58, -58, 116, 116, 28, white), round(-60, -60, 60, 60)));
  add('iconTextCursor', svg(box(-2, -20, 4, 40, 2, '#23427A'), round(-4, -22, 4, 22), { mode: 'whole' }));
  add(
    'iconSpeechBubbleCloud',
    svg(
      soft('M-22,20 L-30,48 L6,24Z', '#C9DDE8', 5) +
        at([0, 5], cloudBubble.replace(white, '#C9DDE8')) +
        soft('M-22,14 L-30,44 L6,18Z', white, 5) +
        cloudBubble,
      round(-80, -66, 80, 56),
      { scale: 1.2 },
    ),
  );
  // An arrow that points left. It is 60 long but 76 high, because pointers have little space along their direction.
  const arrow = 'M-30,0 L6,-38 V-17 H30 V17 H6 V38Z';
  add('warningArrow', svg(soft(arrow, LINE, 16) + soft(arrow, '#FFCB2E', 5) + soft('M-26,3 H30 V17 H6 V38Z', '#F4941E', 4), round(-39, -47, 39, 47), { scale: 1.44 }));
  const upwards = at([0, 0, 1, 90], soft(arrow, LINE, 16) + soft(arrow, '#7BE34A', 5) + soft('M-26,-3 H30 V-17 H6 V-38Z', '#4DB832', 4));
  add('upgradeArrow', svg(upwards, round(-47, -39, 47, 39), { scale: 1.44 }));
  add('speechBubbleNotch', svg(soft('M-16,-14 H16 L-6,16Z', '#C9DDE8', 4) + soft('M-16,-16 H16 L-6,12Z', white, 4), round(-24, -24, 24, 24)));
  add(
    'iconFishIndicator',
    svg(
      soft('M-22,-30 H22 V-6 H38 L0,34 L-38,-6 H-22Z', LINE, 16) +
        soft('M-22,-30 H22 V-6 H38 L0,34 L-38,-6 H-22Z', '#FFCB2E', 5) +
        soft('M2,-30 H22 V-6 H38 L2,32Z', '#F4941E', 4),
      round(-50, -42, 50, 48),
      { ppu: 290, scale: .8, hold: [0, 95], group: 'sea' }, // above the fish's face
    ),
  );
  add(
    'bannerBurst',
    svg(
      burst(98, 80, '#FFFFFF') +
        burst(88, 72, '#FFD65A') +
        dot(0, 0, 66, '#FFF3C0') +
        Array.from({ length: 8 }, (_, i) => at([0, 0, 1, i * 45], soft('M0,0 L-13,-64 H13Z', '#FFE48F', 0))).join(''),
      round(-106, -106, 106, 106),
      { scale: 1.2 },
    ),
  );
  add('crown', svg(soft('M-23,9 L-28,-16 L-12,-6 L0,-21 L12,-6 L28,-16 L23,9Z', LINE, 15) + crown, round(-38, -33, 38, 19), { scale: 2 }));
  // A slanted strip of light, which moves over a golden plate
  const strip = [0, .8, 0].map((light, i) => `<stop offset="${i / 2}" stop-color="#fff" stop-opacity="${light}"/>`).join('');
  add(
    'gleam',
    svg(`<defs><linearGradient id="gleam">${strip}</linearGradient></defs>` + soft('M-10,-50 H40 L10,50 H-40Z', 'url(#gleam)'), round(-42, -50, 42, 50)),
  );
  add('bannerNew', svg(shadowed(burst(46, 37, '#F2564B') + burst(36, 29, '#FF8E7E')), round(-52, -52, 52, 58), { scale: 1.2 }));
  add(
    'bannerInUse',
    svg(
      soft('M4,92 L92,4 H140 L4,140Z', '#37822C', 4, 'transform="translate(0 4)"') +
        soft('M4,92 L92,4 H140 L4,140Z', '#63C43F', 4) +
        line('M10,126 L126,10 M10,100 L100,10', '#A2E86B', 3),
      round(0, 0, 146, 146),
      { mode: 'trim' },
    ),
  );
  for (const [name, face, lip] of [
    ['gameModeButton', '#4AA3EC', '#2262A8'],
    ['gameModeButtonPressed', '#3C86C8', '#2262A8'],
  ])
    add(name, svg(box(4, 4, 232, 92, 24, lip) + box(4, name.endsWith('Pressed') ? 8 : 4, 232, 84, 24, face), round(0, 0, 240, 100)));
  drawings.push(['Animations/finger', svg(at([0, 0, 1.5], hand()), round(-70, -84, 74, 84), { hold: [-3, -62], scale: 1.2 })]);
  drawings.push(['Animations/ripple', svg(ring(0, 0, 40, '#fff', 8), round(-50, -50, 50, 50))]);
  drawings.push([
    'Animations/trail',
    svg(
      '<defs><linearGradient id="g"><stop offset="0" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-color="#fff" stop-opacity=".85"/></linearGradient></defs>' +
        soft('M0,12 L190,0 A12,12 0 0 1 190,24Z', 'url(#g)'),
      round(0, -2, 206, 26),
      { hold: [190, 12] },
    ),
  ]);
}
