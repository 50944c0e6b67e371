// What lies on the sea floor in the sections of the fish book. It depends on the rarity and the world of the fish or, for
// special fish, on their element, so that every section is a small world. Everything stands on 0,0 or a little below, in
// front of the plants of the place.
import { BOATS } from './boats.mjs';
import * as LANDMARKS from './landmarks.mjs';
import { dark, dot, glow, light, line, mix, oval, shape, solid } from './pen.mjs';
import { PLANTS } from './plants.mjs';
import { recolour } from './scenery.mjs';
import { at, fade, flip, soft, starPath, svg } from './svg.mjs';

const put = (x, y, size, turn, inner) => at([x, y, size, turn], inner);
const plant = (kind, colour, x, y, size = 1, turn = 0) => put(x, y, size, turn, PLANTS[kind](colour));
const shadow = (x, wide, high = 9) => oval(x, 4, wide, high, '#2b2a55', 0, 'opacity=".2"');
const spark = (x, y, r, colour = '#ffffff') => put(x, y, 1, 0, soft(starPath(4, r, r * .28), colour));
const coins = (...list) => list.map(([x, y, r = 6]) => oval(x, y, r, r * .72, '#e89a1c') + oval(x, y - 1.6, r, r * .72, '#ffd23f') + oval(x, y - 1.8, r * .55, r * .36, '#ffe98a')).join('');
const gem = (x, y, size, colour) =>
  put(x, y, size, 0, shape([[-7, -3, 1], [-4, -8, 1], [4, -8, 1], [7, -3, 1], [0, 7, 1]], colour) + shape([[-4, -8, 1], [4, -8, 1], [2, -3, 1], [-2, -3, 1]], light(colour, .6)) + shape([[2, -3, 1], [7, -3, 1], [0, 7, 1]], dark(colour, .2)));

// An ancient jar with a painted belly
const jar = (clay, paint) =>
  line([[-13, -84], [-34, -82], [-31, -56], [-24, -48]], dark(clay, .16), 7) +
  line([[13, -84], [34, -82], [31, -56], [24, -48]], dark(clay, .16), 7) +
  solid([[-12, -92, 1], [12, -92, 1], [10, -72], [31, -46], [24, -16], [10, 2], [-10, 2], [-24, -16], [-31, -46], [-10, -72]], clay, () =>
    line([[-40, -52], [40, -52]], paint, 5) +
    line([[-40, -24], [40, -24]], paint, 5) +
    line([[-36, -33], [-27, -43], [-18, -33], [-9, -43], [0, -33], [9, -43], [18, -33], [27, -43], [36, -33]].map(p => [...p, 1]), paint, 4)) +
  solid([[-17, -98, 1], [17, -98, 1], [16, -88, 1], [-16, -88, 1]], light(clay, .2), undefined, { shade: 2, round: 3 });

const amphoras = () =>
  shadow(0, 104) +
  put(26, -2, 1.28, 9, jar('#e28a56', '#fff0d0')) +
  put(-34, -16, .8, -78, jar('#d0744a', '#ffe2b0')) +
  plant('shell', '#ffd0dc', -82, 4, 1.7, -12) +
  plant('spiral', '#ffc9a8', 74, 6, 1.15) +
  plant('shell', '#fff0e0', 104, 6, 1.1, 14) +
  plant('seastar', '#ff8a5e', -10, 12, 1.25);

const anchor = () => {
  const iron = '#7488ac',
    lit = light(iron, .34),
    fluke = solid([[58, -46], [84, -64, 1], [88, -22, 1], [74, -30], [50, -8], [18, 6], [-4, 8], [-4, -10], [14, -12], [42, -26]], iron, undefined, { shade: 5, lit: 3 });
  const links = [[34, -128, 20], [50, -116, 60], [64, -98, 40], [80, -82, 70], [90, -62, 100], [96, -42, 80], [98, -22, 110], [110, -6, 20], [130, 0, 0]];
  return (
    shadow(0, 104) +
    put(-8, 4, 1, -10,
      put(0, 0, 1, 0, fluke + flip(fluke)) +
        solid([[-8, -130, 1], [8, -130, 1], [10, 4, 1], [-10, 4, 1]], iron, undefined, { shade: 0, lit: 4 }) +
        solid([[-46, -122], [46, -122], [46, -108], [-46, -108]], '#a8744a', undefined, { shade: 4, round: 4 }) +
        dot(-48, -115, 9, lit) + dot(48, -115, 9, lit) +
        `<circle cx="0" cy="-146" r="15" fill="none" stroke="${iron}" stroke-width="8"/>`) +
    links.map(([x, y, turn], i) => `<ellipse cx="${x - 30}" cy="${y - 16}" rx="10" ry="6" fill="none" stroke="${i % 2 ? iron : lit}" stroke-width="4.4" transform="rotate(${turn} ${x - 30} ${y - 16})"/>`).join('') +
    plant('seastar', '#ff8a5e', -14, -20, 1.1, -16) +
    plant('grass', '#5fb8a0', -88, 6, 1.1) +
    plant('shell', '#ffe0d0', 62, 10, 1.4, 10)
  );
};

const wreck = () => {
  const wood = '#9a6a50',
    deep = '#5c4048';
  return (
    shadow(0, 128, 11) +
    put(0, 0, 1, -7,
      line([[-10, -36], [-22, -176]], deep, 9) +
        line([[-62, -140], [24, -150]], deep, 6) +
        solid([[-56, -138, 1], [18, -147, 1], [22, -104], [4, -84, 1], [-8, -98], [-24, -78, 1], [-36, -94], [-54, -84, 1]], '#efe4c8', () => line([[-60, -116], [30, -124]], '#d6604e', 9), { shade: 5 }) +
        line([[60, -62], [64, -128]], deep, 7) +
        solid([[-124, -92, 1], [-100, -84], [-84, -58], [30, -54], [46, -80, 1], [112, -88, 1], [104, -36], [76, 8], [-70, 12], [-104, -30]], wood, () =>
          line([[-130, -72], [-84, -44], [40, -40], [112, -64]], light(wood, .3), 7) +
          [-22, -2].map(y => line([[-120, y - 18], [-40, y], [112, y - 10]], dark(wood, .28), 3)).join('') +
          shape([[-40, -34, 1], [-20, -30], [-2, -36, 1], [6, -10], [-6, 6], [-34, 2], [-46, -14]], deep), { shade: 7, lit: 3 }) +
        [62, 86].map(x => dot(x, -50, 9, deep) + dot(x, -50, 6, '#ffe58a')).join('') +
        [-30, -14].map(x => line([[x, -34], [x + 3, 4]], dark(wood, .1), 5)).join('')) +
    plant('branch', '#ff8a7a', -92, 8, 1.05) +
    plant('grass', '#4fae7c', 92, 10, 1.3) +
    plant('tubes', '#ffc24a', 26, 12, .7)
  );
};

const temple = () => {
  const stone = '#f2e6ff',
    column = (x, high) =>
      solid([[x - 10, 0, 1], [x - 8, -high, 1], [x + 8, -high, 1], [x + 10, 0, 1]], stone, () =>
        [-3, 4].map(dx => line([[x + dx, 4], [x + dx, -high]], dark(stone, .16), 2.6)).join('') + shape([[x + 4, 0, 1], [x + 4, -200, 1], [x + 14, -200, 1], [x + 14, 0, 1]], dark(stone, .12)), { shade: 0, lit: 0 }) +
      solid([[x - 14, -high - 9, 1], [x + 14, -high - 9, 1], [x + 11, -high + 2, 1], [x - 11, -high + 2, 1]], stone, undefined, { shade: 3 });
  return (
    shadow(0, 124, 11) +
    glow(4, -64, 84, '#ff9af6', .9) +
    put(0, -16, 1, 0, [-74, -30, 36].map(x => column(x, 92)).join('') + column(80, 54)) +
    solid([[-92, -118, 1], [54, -118, 1], [50, -134, 1], [-92, -134, 1]], stone, undefined, { shade: 5 }) +
    solid([[-96, -134, 1], [-18, -174, 1], [6, -162, 1], [16, -148, 1], [30, -150, 1], [40, -134, 1]], stone, () => shape([[-74, -138, 1], [-18, -166, 1], [20, -138, 1]], dark(stone, .14)) + dot(-20, -148, 7, '#ffd23f'), { shade: 4 }) +
    solid([[-100, -18, 1], [100, -18, 1], [104, -4, 1], [-104, -4, 1]], stone, undefined, { shade: 4 }) +
    solid([[-112, -6, 1], [112, -6, 1], [116, 10, 1], [-116, 10, 1]], dark(stone, .06), undefined, { shade: 5 }) +
    dot(4, -54, 15, '#ff7ae8') + dot(0, -59, 6, '#ffe0fb') +
    solid([[-13, -18, 1], [-9, -40, 1], [17, -40, 1], [21, -18, 1]], '#cdb8ec', undefined, { shade: 0 }) +
    plant('fan', '#ff8ad0', -102, 12, .8) +
    plant('grass', '#7fd0c0', 98, 14, 1.1)
  );
};

const treasure = () => {
  const wood = '#a85c34',
    gold = '#ffc93c';
  return (
    shadow(0, 124, 11) +
    glow(0, -72, 112, '#fff6b0', .95) +
    // the open lid
    solid([[-74, -72, 1], [-82, -112], [-62, -140], [60, -140], [82, -112], [74, -72, 1]], wood, () => [-112, -92].map(y => line([[-90, y], [90, y]], dark(wood, .2), 3)).join(''), { shade: 0, lit: 4 }) +
    solid([[-64, -72, 1], [-68, -104], [-52, -124], [50, -124], [68, -104], [64, -72, 1]], dark(wood, .5), undefined, { shade: 0, lit: 0 }) +
    [-52, 52].map(x => line([[x * 1.14, -74], [x * 1.2, -112], [x, -139]], gold, 9)).join('') +
    // gold
    solid([[-66, -56, 1], [-60, -76], [-34, -94], [0, -104], [34, -92], [62, -74], [66, -56, 1]], '#ffbe2e', undefined, { shade: 0 }) +
    coins([-46, -78, 9], [-24, -90, 9], [2, -98, 10], [28, -88, 9], [48, -76, 9], [-8, -80, 9], [16, -76, 9], [-32, -70, 9], [36, -68, 9]) +
    put(-26, -94, 1.2, -12, solid([[-20, 0, 1], [-24, -24, 1], [-11, -12, 1], [0, -30, 1], [11, -12, 1], [24, -24, 1], [20, 0, 1]], '#ffd84a', () => line([[-24, -4], [24, -4]], '#e89a1c', 4), { round: 2 }) + dot(0, -30, 4, '#ff5f86') + dot(-24, -24, 3.4, '#7fe8ff') + dot(24, -24, 3.4, '#7fe8ff')) +
    gem(34, -98, 1.5, '#ff4f7e') + gem(8, -112, 1.1, '#4fd0ff') +
    // the chest
    solid([[-74, -62, 1], [74, -62, 1], [68, 4, 1], [-68, 4, 1]], wood, () => [-40, -18].map(y => line([[-90, y], [90, y]], dark(wood, .26), 3)).join(''), { shade: 8, lit: 4, round: 4 }) +
    [-52, 52].map(x => line([[x, -60], [x * .94, 2]], gold, 11)).join('') + line([[-74, -60], [74, -60]], gold, 8) +
    solid([[-13, -62, 1], [13, -62, 1], [12, -40], [0, -32], [-12, -40]], '#ffe07a', undefined, { shade: 3 }) + dot(0, -50, 4.6, '#5b2c18') +
    coins([-96, 2, 9], [-82, 8, 9], [84, 6, 10], [102, 10, 8], [92, -4, 8], [-64, 12, 8]) +
    gem(-108, 8, 1.2, '#7f6bff') +
    [[-58, -150, 9], [70, -138, 12], [94, -84, 7], [-92, -92, 8]].map(q => spark(...q)).join('')
  );
};

const vent = () => {
  const rock = '#5a3048',
    lava = '#ff6a1a',
    chimney = (x, wide, high, lean) =>
      solid([[x - wide, 6, 1], [x - wide * .7 + lean * .4, -high * .4], [x - wide * .44 + lean, -high, 1], [x + wide * .44 + lean, -high, 1], [x + wide * .74 + lean * .4, -high * .36], [x + wide, 6, 1]], rock, () =>
        line([[x + lean, -high], [x + lean - 6, -high * .74], [x + lean + 5, -high * .52], [x - 4, -high * .28]], lava, 12) +
        line([[x + lean, -high], [x + lean - 6, -high * .74], [x + lean + 5, -high * .52], [x - 4, -high * .28]], '#ffd24a', 5), { shade: 6, lit: 3 }) +
      oval(x + lean, -high, wide * .46, 7, '#ffb43a') + oval(x + lean, -high + 1, wide * .3, 4, '#fff0a0'),
    puff = (x, y, r, a) => dot(x, y, r, '#7a4a62', `opacity="${a}"`);
  return (
    shadow(0, 122, 11) +
    [[12, -124, 17, .5], [28, -142, 21, .4], [8, -158, 22, .3], [34, -172, 20, .18]].map(q => puff(...q)).join('') +
    [[-72, -88, 12, .4], [-80, -106, 15, .3], [-68, -122, 15, .18]].map(q => puff(...q)).join('') +
    glow(10, -112, 104, '#ff6a1a', 1) + glow(-72, -74, 56, '#ff6a1a', .9) + glow(92, -56, 46, '#ff6a1a', .9) +
    chimney(-66, 46, 72, -6) + chimney(88, 40, 54, 4) + chimney(10, 62, 110, 0) +
    [[-22, -142, 5], [58, -132, 6], [70, -164, 4], [-10, -178, 4], [-100, -112, 4], [-42, -122, 4], [94, -84, 5], [112, -112, 4]].map(([x, y, r]) => dot(x, y, r * 1.6, lava, 'opacity=".3"') + dot(x, y, r * .7, '#ffe08a')).join('') +
    line([[-30, 2], [-8, -8], [12, 4], [40, 0]], lava, 7) +
    plant('tubes', '#ff6a5a', -116, 10, .8) + plant('tubes', '#ffc04a', 122, 10, .7)
  );
};

const ice = () => {
  const shard = (x, wide, high, lean, colour) =>
    solid([[x - wide, 6, 1], [x - wide * .8 + lean, -high * .74, 1], [x + lean, -high, 1], [x + wide * .8 + lean, -high * .66, 1], [x + wide, 6, 1]], colour, () =>
      shape([[x + lean, -high, 1], [x + wide * .16 + lean * .6, -high * .5, 1], [x + wide * .1, 10, 1], [x + wide * 2, 10, 1], [x + wide * 2 + lean, -high, 1]], mix(colour, '#3f86d8', .32)) +
      shape([[x + lean, -high, 1], [x + wide * .16 + lean * .6, -high * .5, 1], [x - wide * .8 + lean, -high * .74, 1]], '#ffffff'), { shade: 0, lit: 0 });
  return (
    shadow(0, 124, 11) +
    glow(0, -80, 118, '#dff6ff', .55) +
    shard(-58, 24, 128, -10, '#a8dcfa') + shard(44, 28, 164, 8, '#b8e6ff') + shard(-14, 26, 146, -4, '#8fccf4') + shard(88, 22, 88, 10, '#a0d8fa') +
    // a fish in a block of ice
    solid([[-66, 8, 1], [-70, -62, 1], [-56, -76, 1], [30, -78, 1], [42, -66, 1], [40, 8, 1]], '#c6ecff', () =>
      put(-14, -34, 1, 8,
        soft('M-34,0 C-22,-24 12,-24 24,-4 L42,-18 V18 L24,4 C12,22 -22,22 -34,0Z', '#f08a5a') + soft('M-34,0 C-24,14 12,18 24,4 C14,22 -22,22 -34,0Z', '#ffd0a0') +
        dot(-18, -5, 6.5, '#ffffff') + dot(-19, -4, 4, '#2b2a55')) +
      shape([[-80, -90, 1], [80, -90, 1], [80, 20, 1], [-80, 20, 1]], '#a8dcff', 'opacity=".42"') +
      shape([[-70, -50, 1], [-30, -80, 1], [-12, -80, 1], [-70, -32, 1]], '#ffffff', 'opacity=".7"') + line([[-4, -84], [-76, -24]], '#ffffff', 4, 'opacity=".6"'), { shade: 7, lit: 4 }) +
    shard(-100, 18, 56, -8, '#c0e8ff') + shard(64, 16, 52, 4, '#d0f0ff') +
    [[-84, 6, 15], [104, 6, 13], [20, 9, 12]].map(([x, y, r]) => oval(x, y, r * 1.7, r * .7, '#ffffff')).join('') +
    [[50, -176, 9], [-70, -142, 7], [108, -110, 8]].map(q => spark(...q)).join('')
  );
};

const lamp = () => {
  const brass = '#d89a3a',
    bolt = (x, y, size, turn) => put(x, y, size, turn, soft('M4,-26 L-12,2 H-2 L-8,24 L12,-6 H2Z', '#fff27a', 3));
  return (
    shadow(0, 112, 10) +
    glow(2, -92, 128, '#fff27a', .95) + glow(8, -78, 96, '#fffbb0', 1) +
    plant('bulbs', '#8fe8ff', -82, 4, 1.7) + plant('bulbs', '#ffe95a', 88, 6, 1.4) +
    put(0, 4, 1, 9,
      `<circle cx="0" cy="-170" r="13" fill="none" stroke="${dark(brass, .2)}" stroke-width="6"/>` +
        solid([[-44, -126, 1], [-18, -154], [18, -154], [44, -126, 1]], brass, undefined, { shade: 5, lit: 3, round: 4 }) +
        solid([[-36, -122, 1], [36, -122, 1], [42, -36, 1], [-42, -36, 1]], '#fff6a8', () => dot(0, -76, 30, '#fffde0') + bolt(0, -78, 1.25, 4), { shade: 0, lit: 0 }) +
        [-38, -14, 14, 38].map((x, i) => (i == 1 || i == 2 ? '' : line([[x, -124], [x * 1.1, -34]], dark(brass, .12), 7))).join('') +
        solid([[-50, -38, 1], [50, -38, 1], [54, -14, 1], [-54, -14, 1]], brass, undefined, { shade: 6, lit: 3, round: 4 }) +
        solid([[-40, -12, 1], [40, -12, 1], [48, 6, 1], [-48, 6, 1]], dark(brass, .22), undefined, { shade: 4, round: 4 })) +
    bolt(-72, -122, .85, -24) + bolt(92, -116, .95, 22) + bolt(-50, -172, .6, -8) +
    plant('rock', '#6a62c0', -52, 10, .9) + plant('rock', '#7a70d0', 66, 12, .7)
  );
};

const forest = () => {
  const [deep, mid, fresh] = ['#2f8a66', '#2a8a50', '#57b03c'];
  return (
    shadow(0, 126, 10) +
    fade(.55, plant('tallKelp', deep, -74, 4, 1.24, -4) + plant('tallKelp', deep, 4, 4, 1.34, 3) + plant('tallKelp', deep, 84, 4, 1.2, 4)) +
    plant('tallKelp', mid, -112, 6, 1, -7) + plant('tallKelp', fresh, -46, 6, 1.16, -2) + plant('tallKelp', mid, 44, 6, 1.24, 2) + plant('tallKelp', fresh, 114, 6, .96, 6) +
    plant('kelp', fresh, -72, 8, 1.1, -5) + plant('kelp', mid, 78, 8, 1.2, 5) + plant('kelp', '#8fd04a', 2, 8, 1.25) +
    plant('anemone', '#ff8fc0', -22, 8, 1.3) + plant('anemone', '#ffc04a', 60, 10, 1.1) +
    plant('grass', '#8fd85a', -96, 10, 1.3) + plant('grass', '#7acb52', 28, 10, 1.2) + plant('grass', '#8fd85a', 104, 12, 1.2) +
    plant('brain', '#ffb35c', -58, 12, .7)
  );
};

const pearl = () => {
  const shell = '#ffd6ea',
    rim = '#ff8fc4',
    rib = x => line([[x * .16, -22], [x * .8, -92], [x, -164]], mix(shell, '#c0508e', .34), 5);
  return (
    shadow(0, 110, 11) +
    glow(0, -74, 136, '#fff8d0', .95) +
    // the open half
    solid([[-26, -22], [-86, -62], [-100, -104], [-80, -126, 1], [-66, -146], [-42, -142, 1], [-24, -162], [0, -154, 1], [24, -162], [42, -142, 1], [66, -146], [80, -126, 1], [100, -104], [86, -62], [26, -22]], shell, () =>
      [-92, -56, -20, 20, 56, 92].map(rib).join('') + dot(0, -52, 60, '#fff4dc', 'opacity=".55"'), { shade: 0, lit: 6 }) +
    // the lower half
    solid([[-98, -32, 1], [-50, -40], [0, -42], [50, -40], [98, -32, 1], [82, -4], [40, 10], [-40, 10], [-82, -4]], '#ffb8dc', undefined, { shade: 0, lit: 0 }) +
    oval(0, -32, 82, 13, '#b8588e') + oval(0, -29, 70, 10, '#ff9ac8') +
    glow(0, -54, 56, '#ffffff', 1) + dot(0, -54, 29, '#fff6ea') + oval(5, -44, 20, 16, '#ffd9ea') + dot(-2, -56, 22, '#fffaf2') + oval(-10, -66, 8, 6, '#ffffff', -30) +
    solid([[-102, -32], [-72, -20], [-50, -24, 1], [-26, -12], [0, -20, 1], [26, -12], [50, -24, 1], [72, -20], [102, -32], [88, 0], [44, 14], [-44, 14], [-88, 0]], shell, () =>
      [-70, -36, 0, 36, 70].map(x => line([[x, -30], [x * .62, 16]], mix(shell, '#c0508e', .3), 4)).join(''), { shade: 6, lit: 4 }) +
    [[-62, -172, 11], [74, -164, 14], [112, -60, 9], [-112, -70, 10], [30, -88, 8]].map(q => spark(...q)).join('') +
    plant('shell', rim, -104, 12, 1.1, -14) + plant('seastar', '#ffc04a', 96, 16, 1.2)
  );
};

const cave = () => {
  const rock = '#5a4a94',
    eyes = (x, y, size, colour) =>
      put(x, y, size, 0, [-9, 9].map(dx => dot(dx, 0, 11, colour, 'opacity=".25"') + oval(dx, 0, 7, 8, colour) + oval(dx, 0, 2.4, 6.4, '#241a4a')).join(''));
  return (
    shadow(0, 128, 11) +
    solid([[-128, 8, 1], [-122, -40], [-96, -78], [-78, -128], [-34, -148], [6, -172], [48, -146], [86, -122], [104, -70], [126, -34], [128, 8, 1]], rock, () =>
      shape([[-70, -128], [-30, -150], [4, -172], [10, -140], [-30, -122], [-60, -96]], light(rock, .18)) + shape([[88, -112], [128, -40], [132, 10], [92, 10], [96, -50]], dark(rock, .2)), { shade: 8, lit: 4 }) +
    solid([[-76, 10, 1], [-76, -40], [-48, -92], [0, -116], [46, -94], [74, -42], [76, 10, 1]], '#1f1646', () => dot(0, 16, 74, '#5a2f9c', 'opacity=".45"'), { shade: 0, lit: 0 }) +
    eyes(-8, -64, 1.35, '#ffe85a') + eyes(-44, -26, .8, '#ff8af0') + eyes(36, -24, .95, '#7ff0ff') +
    plant('crystal', '#d08aff', -102, 8, 1.35, -8) + plant('crystal', '#ff8af0', 100, 8, 1.1, 8) +
    plant('rock', '#6a58a8', -62, 14, .8) + plant('rock', '#7a68b8', 70, 14, .7)
  );
};

// --- The finds of the other worlds. Many of them are landmarks from the shores, which have sunk.
const sunk = (name, x, y, size, turn) => put(x, y, size, turn, LANDMARKS[name]());
const crystal = (colour, x, y, size, turn) => put(x, y, size, turn, LANDMARKS.gem(false, colour));
const shard = (x, y, size, turn) => crystal('#c4ebff', x, y, size, turn);

const runes = () =>
  shadow(0, 112) +
  plant('rune', '#8fffe8', -54, 4, 1.7, -12) + plant('rune', '#8fffe8', 64, 6, 1.35, 14) + plant('rune', '#8fffe8', 4, 4, 2.5, 2) +
  plant('rock', '#8d9cb4', -98, 8, 1.1) + plant('rock', '#a3b0c4', 100, 10, .9) +
  plant('anemone', '#ff9a6a', -28, 14, 1.2) + plant('shell', '#fff0e0', 44, 14, 1.4, 10);

const helmet = () => {
  const steel = '#8fa3c0',
    gold = '#e8b04a',
    horn = solid([[56, -66], [86, -70], [108, -96], [112, -138, 1], [128, -92], [108, -46], [62, -36]], '#fff0d4', () => line([[84, -80], [96, -40]], '#d8b88c', 7), { shade: 5 });
  return (
    shadow(0, 118) +
    shard(-92, 6, 2.2, -10) + shard(102, 8, 2, 12) +
    put(0, 0, .92, -9,
      horn + flip(horn) +
        solid([[-70, -8, 1], [-72, -66], [-44, -112], [0, -126], [44, -112], [72, -66], [70, -8, 1]], steel, () => line([[0, -140], [0, 0]], gold, 18), { shade: 8, lit: 5 }) +
        solid([[-78, -34, 1], [78, -34, 1], [76, -8, 1], [-76, -8, 1]], gold, undefined, { shade: 5, round: 4 }) +
        [-52, -26, 26, 52].map(x => dot(x, -21, 6, '#fff0b0')).join('') +
        solid([[-11, -34, 1], [11, -34, 1], [8, 16], [-8, 16]], gold, undefined, { shade: 4 })) +
    plant('anemone', '#ff9a6a', -62, 12, 1.2) + plant('rock', '#a3b0c4', 62, 14, .8)
  );
};

const longship = () =>
  shadow(0, 126, 11) + sunk('longship', 0, -10, 2, -8) + shard(112, 10, 1.8, 10) + plant('rock', '#8d9cb4', -84, 12, 1.3) + plant('rock', '#a3b0c4', 70, 14, 1.1);

const church = () => shadow(0, 112, 11) + glow(0, -70, 120, '#ffd0f4') + sunk('stave', 0, 0, 1.9, 5) + shard(-88, 8, 2.5, -8) + shard(92, 8, 2, 10) + plant('rock', '#9a90b8', 54, 14, .9);

const garden = () =>
  shadow(0, 118) +
  plant('fan', '#ff7fb0', -62, 4, 2.2, -8) + plant('branch', '#ffa24a', 72, 4, 2.4, 6) + plant('tubes', '#b07bff', 8, 4, 2.9) +
  plant('brain', '#ffd05a', -88, 12, 1.5) + plant('clam', '#8f7bff', 40, 14, 1.6, -4) + plant('anemone', '#ff8fc0', -34, 14, 1.8) + plant('seastar', '#ff6f5e', 104, 16, 1.4);

const columns = () =>
  shadow(0, 122) +
  plant('column', '#ffffff', -56, 4, 2.3, -4) + plant('column', '#f2f6ff', 28, 4, 1.7, 7) + plant('drum', '#ffffff', 86, 8, 1.9, -6) +
  plant('anemone', '#ff8fc0', -22, 12, 1.8) + plant('branch', '#ffa24a', -104, 10, 1.4) + plant('spiral', '#ffd9a0', 42, 16, 1.3);

const duck = () => {
  const { back, front } = BOATS.BoatDuck();
  return shadow(0, 118, 11) + plant('fan', '#ff7fb0', 96, 4, 1.7, 8) + put(-8, -30, .95, -10, back + front) + plant('brain', '#ffb35c', -92, 12, 1.3) + plant('anemone', '#b49aff', 34, 16, 1.4) + plant('tubes', '#ffa24a', 112, 14, 1);
};

const village = () => shadow(0, 128, 11) + glow(0, -70, 130, '#ffe0fb') + sunk('village', 0, -8, 1.5, 0) + plant('branch', '#ff8fc8', -112, 10, 1.5) + plant('fan', '#ffb35c', 110, 10, 1.2);

const lanterns = () =>
  shadow(0, 124) + glow(0, -66, 120, '#ffd27a') + sunk('lanterns', 0, 2, 2.7, -3) + plant('bulbs', '#ff9fe0', -68, 12, 1.3) + plant('rock', '#7a78c0', 6, 14, 1.1) + plant('bulbs', '#8ff5e6', 66, 12, 1.1);

const crystals = () =>
  shadow(0, 118) + glow(0, -70, 126, '#d0faff') +
  crystal('#8ff5e6', -62, 4, 3, -12) + crystal('#8ff5e6', 8, 4, 4.6, 0) + crystal('#ff9fe0', 78, 4, 2.8, 12) +
  plant('spiral', '#e0c8ff', -100, 12, 1.4) + plant('clam', '#c8fff6', 38, 14, 1.2);

const ghostShip = () => shadow(0, 128, 11) + glow(0, -90, 130, '#b8fff0', .6) + sunk('ghostShip', -8, -8, 1.55, -6) + plant('ribs', undefined, 84, 12, 1) + plant('bulbs', '#ff9fe0', -112, 12, 1.1);

const moonGate = () => shadow(0, 112, 11) + glow(0, -92, 140, '#e8fbff') + sunk('moongate', 0, 2, 2.1, 0) + crystal('#ff9fe0', -94, 10, 2.3, -8) + crystal('#8ff5e6', 94, 10, 2, 8);

// Each world has finds of its own for the regular fish, except for legendary ones, and all worlds share the others.
const SHARED = { Legendary: treasure, Dark: cave, Electric: lamp, Fire: vent, Grass: forest, Ice: ice, Light: pearl };
const OF_WORLDS = {
  1: { Common: amphoras, Uncommon: anchor, Rare: wreck, Epic: temple },
  2: { Common: runes, Uncommon: helmet, Rare: longship, Epic: church },
  3: { Common: garden, Uncommon: columns, Rare: duck, Epic: village },
  4: { Common: lanterns, Uncommon: crystals, Rare: ghostShip, Epic: moonGate },
};

// Returns the finds in the water of a rarity or an element, as a list of [name, drawing].
export const findsIn = water => (SHARED[water] ? [[water, SHARED[water]]] : Object.entries(OF_WORLDS).map(([world, finds]) => [`${water}World${world}`, finds[water]]));

// Returns the picture of a find. The water in front of it makes it paler, so that fish stand out.
const HAZE = .16;
export const find = (draw, water) => svg(recolour(draw(), c => mix(c, mix(water, '#FFFFFF', .7), HAZE)), { x0: -150, y0: -236, x1: 150, y1: 24 }, { scale: .8 });
