// Large pictures for menus: the logo, the background of the first screens, the loading picture, and the seas.
import { at, box, clip, dot, flip, line, ring, soft, svg } from './svg.mjs';
import { boat, swimmer } from './afloat.mjs';
import { words } from './lettering.mjs';
import { fishShape } from './marks.mjs';
import { SHEETS } from './sheets.mjs';
import { SHORE, WEATHER, cloudShape, gradient, landmarksOf, shoresOf } from './scenery.mjs';
import { PLANTS } from './plants.mjs';
import { WORLDS } from './worlds.mjs';
import { portrait, postcard, skyline, waterBelow } from './postcards.mjs';
import { mix } from './pen.mjs';
import { reef, waters } from './waters.mjs';

const shade = (id, stops) => gradient(stops).replace('id="g"', `id="${id}"`);
const wave = (y, high, wide, count, bottom) => `M${-wide},${y} ${`q${wide / 2},${-high} ${wide},0 t${wide},0 `.repeat(count)}V${bottom} H${-wide}Z`;
const bay = () => [...shoresOf(WORLDS[0]).reverse(), ...landmarksOf(WORLDS[0])].map(draw => draw(false)).join('');
function logo() {
  const d = words('Tidewake', 226),
    ink = soft(d, '#3A1B10', 46, 'transform="translate(0 14)"') + soft(d, '#3A1B10', 46),
    face = soft(d, 'url(#face)');
  const sea = (y, h, c) => soft(wave(y, h, 90, 7, 190), c);
  return (
    '<defs><linearGradient id="face" gradientUnits="userSpaceOnUse" x1="0" y1="-85" x2="0" y2="85"><stop offset="0" stop-color="#FFF6CF"/><stop offset=".45" stop-color="#FFDE4A"/><stop offset="1" stop-color="#FF8A1E"/></linearGradient></defs>' +
    at(
      [338, -150, 1.5, -28],
      soft('M40,0 C26,-26 -6,-28 -20,-8 L-40,-24 C-44,-8 -44,8 -40,24 L-20,8 C-6,28 26,26 40,0Z', '#3A1B10', 22) +
        fishShape('#FF9B3A', '#F0486F', '#FFE3A8'),
    ) +
    [
      [262, -120, 9],
      [240, -98, 6],
      [398, -92, 8],
      [420, -116, 5],
    ]
      .map(q => dot(...q, '#F1FEFF'))
      .join('') +
    ink +
    face +
    clip(
      soft(d, '#000'),
      at([-450, 0], sea(38, 26, '#3FC8F0') + sea(62, 24, '#1A9BE0')) + at([-450, 0], line(wave(38, 26, 90, 7, 190).split('V')[0], '#F4FFFC', 9)),
    )
  );
}

function firstPage() {
  const day = WEATHER.Day,
    sky = day.sky.map((c, i) => [[0, .55, 1][i], c]);
  const ray = (x, w, lean) => soft(`M${x},900 h${w} l${-lean},760 h${-w * 2}Z`, 'url(#ray)');
  const faint =
    '<linearGradient id="ray" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#fff" stop-opacity=".26"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient><radialGradient id="sun"><stop stop-color="#fff" stop-opacity=".85"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>';
  const plant = (kind, x, y, size, colour) => at([x, y, size], PLANTS[kind](colour));
  return (
    faint +
    shade('sky', sky) +
    shade(
      'sea',
      [0, .07, .3, .62, 1].map((o, i) => [o, WORLDS[0].depths[i]]),
    ) +
    box(0, 0, 1080, 920, 0, 'url(#sky)') +
    dot(760, 250, 300, 'url(#sun)') +
    dot(760, 250, 84, '#FFE88F') +
    dot(760, 250, 68, '#FFF6CC') +
    [
      [190, 330, 0, 1.2],
      [910, 470, 1, 1],
      [470, 560, 2, .7],
    ]
      .map(([x, y, kind, k]) => at([x, y, k], cloudShape(kind, '#FFFFFF', '#C4E9FA')))
      .join('') +
    at([-110, 890, 1300 / SHORE], bay()) +
    soft(wave(884, 16, 75, 9, 1920), '#7FEDE4') +
    // The boat is beside the logo on a wide screen, and below it on a tall one.
    at([885, 876, 1.7], flip(boat('BoatRowboat', 'FisherPenny', 'HatRain', 'Rod2'))) +
    soft(wave(902, 14, 90, 8, 1920), 'url(#sea)') +
    line(wave(902, 14, 90, 8, 1920).split('V')[0], '#F4FFFC', 8) +
    ray(240, 90, 170) +
    ray(540, 150, 210) +
    ray(880, 70, 150) +
    soft('M0,1920 V1500 C160,1440 260,1560 420,1600 C640,1650 760,1520 900,1500 C980,1490 1040,1500 1080,1520 V1920Z', '#1C74BC', 0, 'opacity=".8"') +
    soft('M0,1920 V1660 C200,1600 340,1700 560,1720 C760,1730 900,1640 1080,1670 V1920Z', '#1A66AB') +
    swimmer('fishGoldfish', 820, 1080, 190) +
    swimmer('fishDorado', 250, 1230, 250, true) +
    swimmer('fishSeaTurtle', 780, 1400, 300) +
    swimmer('fishSardine', 420, 1060, 110) +
    swimmer('fishSardine', 300, 1100, 90) +
    swimmer('fishClownfish', 230, 1560, 150, true) +
    plant('kelp', 70, 1830, 4.4, '#2f9c8a') +
    plant('kelp', 1000, 1820, 5, '#2f9c8a') +
    plant('branch', 250, 1830, 3.2, '#ff7d96') +
    plant('grass', 150, 1830, 3, '#4fb86a') +
    plant('branch', 790, 1830, 2.8, '#c98bff') +
    plant('tubes', 900, 1830, 2.6, '#ff9a4a') +
    plant('kelp', 420, 1830, 2.4, '#3fa56b') +
    plant('rock', 620, 1830, 2.6, '#7fa6cc') +
    plant('seastar', 540, 1830, 2.6) +
    soft('M0,1920 V1800 C240,1760 460,1830 700,1800 C860,1780 980,1790 1080,1810 V1920Z', '#F2D79C') +
    soft('M0,1920 V1860 C260,1830 520,1880 1080,1850 V1920Z', '#DDBB80')
  );
}

// The loading picture: a friend in a rowing boat, seen through a ship's wheel that turns.
const VIEW = 200; // radius
function waitView() {
  const sea = 36,
    front = wave(sea + 4, 9, 50, 9, VIEW),
    day = WEATHER.Day;
  return clip(
    dot(0, 0, VIEW, '#000'),
    shade(
      'sky',
      day.sky.map((c, i) => [[0, .55, 1][i], c]),
    ) +
      shade(
        'sea',
        [0, .12, .45, .8, 1].map((o, i) => [o, WORLDS[0].depths[i]]),
      ) +
      box(-VIEW, -VIEW, 2 * VIEW, 2 * VIEW, 0, 'url(#sky)') +
      dot(86, -118, 36, '#FFE88F') +
      dot(86, -118, 28, '#FFF6CC') +
      at([-104, -108, .5], cloudShape(0, '#FFFFFF', '#C4E9FA')) +
      at([150, -50, .34], cloudShape(2, '#FFFFFF', '#C4E9FA')) +
      at([-260, sea, 520 / SHORE], bay()) +
      at([-VIEW, 0], soft(wave(sea - 8, 8, 40, 11, VIEW), '#7FEDE4')) +
      at([-6, sea - 10, .98, -3], boat('BoatRowboat', 'FisherPenny', 'HatRain', 'Rod2')) +
      at([-VIEW, 0], soft(front, 'url(#sea)') + line(front.split('V')[0], '#F4FFFC', 5)) +
      swimmer('fishGoldfish', 70, 104, 84) +
      swimmer('fishClownfish', -74, 128, 66, true),
  );
}
// The wheel looks the same after each eighth of a turn, so the game can restart its rotation there unnoticed.
function waitWheel() {
  const spokes = [0, 45, 90, 135, 180, 225, 270, 315];
  const grip = (c, w) => spokes.map(a => at([0, 0, 1, a], line('M0,-228 V-250', c, w) + line('M0,-262 V-284', c, w + 10))).join('');
  return (
    grip('#7A3F1E', 26) +
    ring(0, 0, VIEW + 16, '#7A3F1E', 48) +
    grip('#B9703A', 14) +
    ring(0, 0, VIEW + 16, '#B9703A', 36) +
    ring(0, 0, VIEW + 26, '#E0A465', 6) +
    ring(0, 0, VIEW + 1, '#FFC93C', 8) +
    spokes.map(a => at([0, 0, 1, a], dot(0, -VIEW - 14, 8, '#7A3F1E') + dot(0, -VIEW - 16, 7, '#FFD166'))).join('')
  );
}

// Shown when a new stage is announced, below the strip of the map: deep water, and the sea floor between tall plants.
// It is as wide as the announcement, 24 layout units, and high enough for phones almost three times as high as wide.
const BED = { x0: 0, y0: 0, x1: 24 * 33.75, y1: 28 * 33.75 };
function seabed(world) {
  const { x1: W, y1: H } = BED,
    [pale, sand, low] = world.floor,
    top = `M0,${H - 74} C160,${H - 112} 260,${H - 60} 405,${H - 66} S660,${H - 116} ${W},${H - 82}`,
    isTall = ([kind]) => /kelp/i.test(kind),
    grown = Object.values(world.plants),
    plant = ([kind, colour], x, size, turn) => at([x, H - 74, size, turn], PLANTS[kind](colour ?? undefined));
  return (
    shade('deep', [[.75, waterBelow(world)], [1, mix(waterBelow(world), '#101B4A', .35)]]) +
    box(0, 0, W, H, 0, 'url(#deep)') +
    soft(`M0,${H} V${H - 170} C90,${H - 216} 170,${H - 120} 270,${H - 104} S560,${H - 90} 640,${H - 150} S760,${H - 210} ${W},${H - 190} V${H}Z`, world.reef[1]) +
    [[34, 1.5, -4], [W - 40, 1.4, 4]].map(place => plant(grown.find(isTall), ...place)).join('') +
    grown.filter(one => !isTall(one)).slice(0, 6).map((one, i) => plant(one, [84, W - 96, 146, W - 158, 24, W - 18][i], 2.1 - .12 * i, 0)).join('') +
    soft(`${top} V${H} H0Z`, sand) +
    soft(`M0,${H - 34} C200,${H - 58} 420,${H - 16} ${W},${H - 42} V${H} H0Z`, low) +
    line(top, pale, 6)
  );
}

export function menus(drawings) {
  waters(drawings);
  drawings.push(['Menu/menuLogo', svg(logo(), { x0: -530, y0: -230, x1: 530, y1: 150 })]);
  drawings.push(['Menu/menuBackground', svg(firstPage(), { x0: 0, y0: 0, x1: 1080, y1: 1920 }, { scale: .75, mode: 'edge' })]);
  const around = r => ({ x0: -r, y0: -r, x1: r, y1: r });
  drawings.push(['Menu/waitView', svg(waitView(), around(VIEW), { mode: 'whole' })]);
  drawings.push(['Menu/waitWheel', svg(waitWheel(), around(300), { mode: 'whole' })]);
  for (const { Id, SkinId } of SHEETS.World) {
    const world = WORLDS.find(({ skin }) => skin == SkinId);
    if (!world) continue;
    const name = Id[0].toUpperCase() + Id.slice(1);
    drawings.push([`Icons/menuBackground${name}`, postcard(world)]);
    drawings.push([`Icons/menuPortrait${name}`, portrait(world)]);
    drawings.push([`Icons/skyline${name}`, skyline(world)]);
    drawings.push([`Icons/reef${name}`, reef(world)]);
    drawings.push([`Icons/seabed${name}`, svg(seabed(world), BED, { mode: 'edge' })]);
  }
}
