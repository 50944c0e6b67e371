// Makes contact sheets, to check how drawings look:
//   node assets/drawing/sheet.mjs Icons/icon  all drawings whose path starts with this, each also 40 pixels small
//   node assets/drawing/sheet.mjs popup       a popup with goods
//   node assets/drawing/sheet.mjs world [WEATHER [SKIN]]  all seas, or one, with the same layers as in the game
// The pictures are saved in build/sheets. This needs Debian's package librsvg2-bin.
import { execFileSync } from 'node:child_process';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { authored } from '../pictures/make.mjs';
import { everything } from './drawings.mjs';
import { label } from './lettering.mjs';
import { through } from './pen.mjs';
import { recolour } from './scenery.mjs';
import { WORLDS } from './worlds.mjs';

const OUT = fileURLToPath(new URL('../../build/sheets/', import.meta.url));
const { drawings, facts } = everything();
const found = new Map([...drawings, ...authored()]);

let copies = 0;
const root = drawing => drawing.match(/<svg\b[^>]*>/)[0];
const size = drawing => ['width', 'height'].map(name => +root(drawing).match(new RegExp(`\\b${name}="([\\d.]+)`))[1]);
const data = (drawing, name) => root(drawing).match(new RegExp(`data-${name}="([^"]*)"`))?.[1];

// Places a drawing at x, y with the given size. Ids inside it are made unique, because several drawings share a file.
function put(path, x, y, w, h, more = '') {
  const drawing = found.get(path),
    id = `d${++copies}_`,
    [wide, high] = size(drawing);
  const inner = drawing
    .slice(drawing.indexOf(root(drawing)) + root(drawing).length, drawing.lastIndexOf('</svg>'))
    .replace(/\bid="/g, `id="${id}`)
    .replace(/url\(#/g, `url(#${id}`)
    .replace(/href="#/g, `href="#${id}`);
  const view = root(drawing).match(/viewBox="([^"]*)"/)?.[1] ?? `0 0 ${wide} ${high}`;
  return `<svg x="${x}" y="${y}" width="${w}" height="${h}" viewBox="${view}" preserveAspectRatio="${more || 'xMidYMid'}">${inner}</svg>`;
}

// Places a drawing by its pivot, in world units: y points up, and a unit has 64 pixels.
function placed(path, x, y, { scale = 1, flip = 1 } = {}) {
  const drawing = found.get(path),
    [w, h] = size(drawing),
    ppu = +(data(drawing, 'ppu') ?? 100),
    [px, py] = (data(drawing, 'pivot') ?? '.5 .5').split(' ').map(Number);
  const k = (64 * scale) / ppu,
    tint = data(drawing, 'tint'),
    seen = put(path, -px * w * k, -(1 - py) * h * k, w * k, h * k, 'none');
  return `<g transform="translate(${x * 64} ${-y * 64}) scale(${flip} 1)">${tint ? recolour(seen, c => through(c, tint)) : seen}</g>`;
}

// Draws a nine-slice, stretched as in the game.
function stretched(path, x, y, w, h) {
  const drawing = found.get(path),
    [wide, high] = size(drawing),
    [l, b, r, t] = data(drawing, 'borders').split(' ').map(Number);
  const columns = [
      [0, l, 0, l],
      [l, wide - l - r, l, w - l - r],
      [wide - r, r, w - r, r],
    ],
    rows = [
      [0, t, 0, t],
      [t, high - t - b, t, h - t - b],
      [high - b, b, h - b, b],
    ];
  return columns
    .flatMap(([fromX, fromW, toX, toW]) =>
      rows.map(([fromY, fromH, toY, toH]) =>
        fromW && fromH && toW > 0 && toH > 0
          ? `<svg x="${x + toX}" y="${y + toY}" width="${toW + .3}" height="${toH + .3}" viewBox="${fromX} ${fromY} ${fromW} ${fromH}" preserveAspectRatio="none">${put(path, 0, 0, wide, high)}</svg>`
          : '',
      ),
    )
    .join('');
}

function save(name, w, h, inner) {
  mkdirSync(OUT, { recursive: true });
  writeFileSync(`${OUT}${name}.svg`, `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}">${inner}</svg>`);
  execFileSync('rsvg-convert', ['--unlimited', `${OUT}${name}.svg`, '-o', `${OUT}${name}.png`]);
  rmSync(`${OUT}${name}.svg`);
  console.log(`${OUT}${name}.png`);
}

const text = (x, y, words) => `<text x="${x}" y="${y}" font-family="DejaVu Sans" font-size="11" fill="#234" text-anchor="middle">${words}</text>`;

function catalogue(prefix) {
  const paths = [...found.keys()].filter(path => path.startsWith(prefix)),
    CELL = 156,
    PER_SHEET = 80;
  const sliced = paths.some(path => data(found.get(path), 'borders')),
    WIDE = sliced ? 2 * CELL : CELL,
    COLUMNS = sliced ? 5 : 10;
  if (!paths.length) return console.log(`No drawing begins with ${prefix}`);
  for (let sheet = 0; sheet * PER_SHEET < paths.length; ++sheet) {
    const here = paths.slice(sheet * PER_SHEET, (sheet + 1) * PER_SHEET),
      high = Math.ceil(here.length / COLUMNS) * CELL;
    const cells = here.map((path, i) => {
      const x = (i % COLUMNS) * WIDE,
        y = Math.floor(i / COLUMNS) * CELL,
        [w, h] = size(found.get(path));
      const fit = Math.min(1, 104 / w, 120 / h),
        long = path.slice(prefix.lastIndexOf('/') + 1);
      return (
        `<rect x="${x + 2}" y="${y + 2}" width="${WIDE - 4}" height="${CELL - 4}" rx="8" fill="${(i + Math.floor(i / COLUMNS)) % 2 ? '#BFE3EE' : '#F0DFB8'}"/>` +
        (data(found.get(path), 'borders')
          ? stretched(path, x + 12, y + 8, 288, /Separator/.test(path) ? 10 : 124)
          : put(path, x + 6 + (104 - w * fit) / 2, y + 8 + (120 - h * fit) / 2, w * fit, h * fit) + put(path, x + 112, y + 88, 40, 40)) +
        text(x + WIDE / 2, y + 146, long.length > 24 ? '…' + long.slice(-23) : long)
      );
    });
    save(`${prefix.replace(/\W+/g, '-')}${sheet || ''}`, COLUMNS * WIDE, high, cells.join(''));
  }
}

const turn = (a, inner) => `<g transform="rotate(${-a})">${inner}</g>`;

// Assembles a fisher from the parts that the game uses. The feet stand on 0,0.
function fisher(skin, hat, rod, reel, pose) {
  const { face, turns } = facts.fisher.poses[pose],
    Face = face[0].toUpperCase() + face.slice(1),
    body = `Fishers/Game/${skin}/`;
  const art = {
    eyes: `${body}eyes${Face}`,
    mouth: `${body}mouth${Face}`,
    hat: `Hats/Game/${hat}`,
    rod: `Rods/Game/${rod}`,
    bootLeft: `${body}boot`,
    bootRight: `${body}boot`,
    gloveLeft: `${body}glove`,
    gloveRight: `${body}glove`,
  };
  const put = parent =>
    facts.fisher.joints
      .filter(joint => joint.parent == parent)
      .map(({ name, at: [x, y] }) => {
        const path = art[name] ?? body + name;
        return `<g transform="translate(${x * 64} ${-y * 64})">${turn(turns[name] ?? 0, (found.has(path) ? placed(path, 0, 0) : '') + (name == 'rod' ? placed(`Reels/Game/${reel}`, ...facts.rods.reel) : '') + put(name))}</g>`;
      })
      .join('');
  return put('feet');
}

function boat(name, ...dress) {
  const { seat, back } = facts.boats[name];
  return (
    (back ? placed(`Boats/Game/${name}/back`, 0, 0) : '') +
    `<g transform="translate(${seat[0] * 64} ${-seat[1] * 64})">${fisher(...dress)}</g>` +
    placed(`Boats/Game/${name}/front`, 0, 0)
  );
}

function fish(id, x, y, scale = 1, flip = 1, mouth = 'mouth') {
  const { world, parts } = facts.fish[id];
  const inner = ['finBack', 'body', mouth, 'finFront']
    .filter(name => parts[name])
    .map(name => placed(`Fish/Game/${world}/${id}/${name}`, ...parts[name]))
    .join('');
  return `<g transform="translate(${x * 64} ${-y * 64}) scale(${flip * .75 * scale} ${.75 * scale})">${inner}</g>`;
}

// Draws a screen of a sea, 1080 wide, with the same layers as in the game.
function view(skin, weather, high = 1920) {
  const world = `World/${skin}/`,
    { card } = WORLDS.find(sea => sea.skin == skin),
    tint = facts.tints[weather],
    half = high / 2,
    seen = (inner, amount = 1) => `<g filter="url(#t${amount == 1 ? '' : 'h'})">${inner}</g>`;
  const channel = (i, amount) => {
    const v = parseInt(tint.slice(1 + i * 2, 3 + i * 2), 16) / 255;
    return 1 - (1 - v) * amount;
  };
  const filter = (id, amount) =>
    `<filter id="${id}" color-interpolation-filters="sRGB" x="0" y="0" width="100%" height="100%"><feColorMatrix values="${channel(0, amount)} 0 0 0 0 0 ${channel(1, amount)} 0 0 0 0 0 ${channel(2, amount)} 0 0 0 0 0 1 0"/></filter>`;
  const species = Object.keys(facts.fish).filter(id => facts.fish[id].world == facts.fish[card[4]].world);
  const plants = facts.worlds[skin].plants
    .map(({ name, frequency }, i, all) =>
      placed(world + name, -8 + (16.4 * i) / (all.length - 1), -10.1 + Math.sin(i) * .2, { scale: frequency == 'Unique' ? 1.4 : 2.2 }),
    )
    .join('');
  const shore = i =>
    [-1, 0, 1]
      .map(k => {
        const lands = [`shore${i}`, ...(i ? [] : [`landmark${k + 1}`])].flatMap(land => [land, `${land}Lamps`]);
        return `<g transform="translate(${k * 20 * 64} 0)">${lands
          .map(land => world + land + weather)
          .filter(path => found.has(path))
          .map(path => placed(path, 0, 0, { scale: 2, flip: k ? -1 : 1 }))
          .join('')}</g>`;
      })
      .join('');
  const line = (x0, y0, x1, y1) =>
    `<path d="M${x0 * 64},${-y0 * 64} C${x0 * 64},${-(y0 + y1) * 32} ${x1 * 64},${-(y0 + y1) * 32} ${x1 * 64},${-y1 * 64}" fill="none" stroke="#fff" stroke-width="4"/>`;
  const floor =
    Array.from({ length: 10 }, (_, i) => `<g transform="translate(${(i - 5) * 128} 640)">${put(`${world}floor`, 0, 0, 128.5, 64, 'none')}</g>`).join(
      '',
    ) + `<rect x="-560" y="703" width="1120" height="400" fill="${facts.worlds[skin].sand}"/>`;
  const disc = [world, 'Environment/'].map(folder => `${folder}disc${weather}`).find(path => found.has(path));
  return (
    `<defs>${filter('t', 1)}${filter('th', .5)}<clipPath id="v"><rect x="-540" y="${-half}" width="1080" height="${high}"/></clipPath></defs><g clip-path="url(#v)">` +
    put(`${world}sky${weather}`, -540, -960, 1080, 960, 'none') +
    (weather == 'Night' ? placed('Environment/starsNight', -4.4, 6.3, { flip: -1 }) + placed('Environment/starsNight', 4.4, 6.6) : '') +
    (disc ? placed(disc, 3.2, 5.4) : '') +
    [
      [-5, 9, 0],
      [3, 12, 1],
      [6, 7, 2],
      [-2, 5.4, 1],
    ]
      .map(([x, y, k]) => placed(`Environment/cloud${k}${weather}`, x, y, { scale: 2 }))
      .join('') +
    (disc == 'Environment/discNight' ? placed('Environment/discShineNight', 3.2, 5.4) : '') +
    shore(1) +
    shore(0) +
    `<g transform="translate(-160 10)">${seen(boat(...card.slice(0, 4), 'Reel2', 'normal'), .5)}</g>` +
    seen(
      put(`${world}water`, -540, 0, 1080, 64, 'none') +
        put(`${world}depths`, -540, 63.5, 1080, 19 * 64, 'none') +
        `<g transform="translate(0 640)">${placed(`${world}reef0`, 0, 0)}</g><g transform="translate(0 660)">${placed(`${world}reef1`, 0, 0)}</g>`,
    ) +
    seen(
      species
        .filter(id => !/(Fire|Ice|Electric|Grass|Dark|Light)$/.test(id))
        .map((id, i) => fish(id, [-6, -2, 2.4, 6][i % 4] + (i % 3) * .4, -2 - Math.floor(i / 4) * 2.3 - (i % 2) * .6, 1, i % 3 == 1 ? -1 : 1))
        .join(''),
      .5,
    ) +
    seen(plants + floor) +
    line(0, 0, 0, 0) +
    '</g>'
  );
}

// Draws a popup over the sea, assembled from panels and icons.
function popup() {
  const say = (x, y, words, high, how) => `<g transform="translate(${x} ${y})">${label(words, high, how)}</g>`,
    fit = (path, x, y, side) => put(path, x - side / 2, y - side / 2, side, side);
  const goods = [
    ['Baits/Menu/BaitWorld0Icon', 'Common', '#DDDDDD', 24],
    ['Baits/Menu/BaitShrimpIcon', 'Uncommon', '#0F97FF', 10],
    ['Baits/Menu/BaitGlowIcon', 'Rare', '#00FF00', 3],
    ['Icons/iconPowerKillAllFishRare', 'Epic', '#ED47FF', 2],
    ['Hats/Menu/HatCaptainIcon', 'Legendary', '#FFD000', ''],
    ['Rods/Menu/Rod5Icon', 'Rare', '#00FF00', 1],
  ];
  const tiles = goods
    .map(([path, rarity, colour, amount], i) => {
      const x = 98 + (i % 3) * 300.4,
        y = 656 + Math.floor(i / 3) * 300.4;
      return (
        stretched('Slice9/Slice9ItemDetails', x, y, 283.5, 283.5) +
        fit(path, x + 142, y + 146, 190) +
        say(x + 66, y + 32, rarity, 27, { face: colour, weight: 600 }) +
        say(x + 238, y + 248, `${amount}`, 44, { weight: 600 })
      );
    })
    .join('');
  return (
    `<g transform="translate(540 960)">${view('WorldTropical', 'Day')}</g><rect width="1080" height="1920" opacity=".62"/>` +
    stretched('Slice9/Slice9Toast', 0, -17, 1080, 203) +
    fit('Icons/iconMission', 92, 85, 150) +
    say(420, 60, 'Mission complete!', 57, { weight: 600 }) +
    stretched('Slice9/Slice9WindowFrame', 33.75, 453.75, 1012.5, 1020) +
    stretched('Slice9/Slice9WindowContentHole', 67.5, 487.5, 945, 945) +
    tiles +
    stretched('Background/Slice9Button1', 88, 1284, 452, 135) +
    say(314, 1342, 'Later', 49, { weight: 600 }) +
    stretched('Background/Slice9Button3', 540, 1284, 452, 135) +
    say(766, 1342, 'Collect all', 49, { weight: 600 }) +
    stretched('Slice9/Slice9WindowFrameTitle', 157, 393, 675, 152) +
    say(495, 466, "A friend's gift", 71, { face: '#F9B040' }) +
    fit('Icons/closeButton', 1040, 461, 76) +
    stretched('Background/Slice9MeterBase', 120, 600, 300, 37) +
    stretched('Background/Slice9MeterFill', 124, 602.5, 150, 32) +
    stretched('Background/Slice9PanelInsert', 480, 590, 460, 60) +
    stretched('Slice9/Slice9Selector', 71, 629, 337, 337)
  );
}

const [what = 'Icons/', weather = 'Day', only] = process.argv.slice(2);
if (what == 'popup') save('popup', 1080, 1920, popup());
else if (what == 'world')
  for (const skin of only ? [only] : Object.keys(facts.worlds))
    save(`${skin}-${weather}`, 1080, 1920, `<g transform="translate(540 960)">${view(skin, weather)}</g>`);
else catalogue(what);
