// The worlds as the game loads them: the sky once a weather, all else once in daylight, for the game tints it.
import { mix, through } from './pen.mjs';
import { svg, at, box, dot, fade, line, soft, starPath } from './svg.mjs';
import { measured } from './measure.mjs';
import { BAY } from './land.mjs';
import { PLANTS } from './plants.mjs';
import { SHEETS } from './sheets.mjs';
import { WORLDS } from './worlds.mjs';

// sky: top, 55 % down, horizon. tint: the light everything else is seen through.
export const WEATHER = {
  Dawn: { sky: ['#6FA8E8', '#FFC7B0', '#FFE9C4'], tint: '#FFE0D2' },
  Day: { sky: ['#39A9F0', '#8EDBFA', '#E4F9F4'], tint: '#FFFFFF' },
  Dusk: { sky: ['#4B4FA6', '#E8799A', '#FFC27A'], tint: '#D8B4DC' },
  Night: { sky: ['#101B4A', '#23408A', '#4B74B8'], tint: '#5C74BC', lamps: true },
  Rain: { sky: ['#5F86A6', '#93B4C6', '#C9DADF'], tint: '#B4C6D2' },
  Storm: { sky: ['#2E3B5C', '#4F6180', '#8496A8'], tint: '#8494B0', lamps: true },
};
const TILE = 20;
const TIDE = 192; // the surface repeats after three units
export const SHORE = 388; // a tile of a shore in world units, and in its drawing's
const NATURAL = { shore: 2, plant: 2.25, unique: 1.375, cloud: 2 }; // the game shows them this much larger
const BELOW = 10; // a shore goes on below the water line, for waves have troughs
const SWAYING = ['kelp', 'tallKelp', 'grass', 'anemone', 'fan', 'bulbs'],
  GLOWING = ['bulbs', 'crystal', 'rune'];
const RARE = ['Common', 'Rare', 'VeryRare', 'Unique'];

export const gradient = stops =>
  `<defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1">${stops.map(([o, c]) => `<stop offset="${o}" stop-color="${c}"/>`).join('')}</linearGradient></defs>`;
const six = c => (c.length == 4 ? '#' + [...c.slice(1)].map(d => d + d).join('') : c);
export const recolour = (drawn, seen) => drawn.replace(/#(?:[0-9a-f]{6}|[0-9a-f]{3})\b(?!\))/gi, c => seen(six(c)));

// How much of a colour another one is
const share = (c, whole) => '#' + [1, 3, 5].map(i => Math.min(255,
  Math.round((255 * parseInt(c.slice(i, i + 2), 16)) / parseInt(whole.slice(i, i + 2), 16))).toString(16).padStart(2, '0')).join('');

export function skyOf(world, weather) {
  const air = world.air ? (world.sky ?? .22) : 0,
    tinted = c => (air ? mix(c, through(world.air, weather.tint), air) : c);
  return weather.sky.map(tinted);
}

// The two layers of a shore, the near one first, and what stands alone on that one. Each is a function of whether the
// lamps burn.
const inBay = draw => on => at([0, 0, SHORE / 1300], draw(on));
export const shoresOf = world => (world.bay ? [inBay(BAY.near), inBay(BAY.far)] : [() => world.near(SHORE, 0), () => world.far(SHORE, 0)]);
export const landmarksOf = world => (world.bay ? BAY.landmarks.map(inBay) : world.landmarks.map(draw => on => draw(SHORE, 0, on)));

// What burns, alone
const lampsOf = drawn => recolour(drawn, () => 'none');

// Land is drawn once, in daylight: the game shows it in the light of the hour, and lets its lamps burn before it.
function shores(world, add) {
  const day = skyOf(world, WEATHER.Day)[2];
  shoresOf(world).forEach((shore, i) => {
    const far = world.bay ? 0 : [.06, .42][i]; // how much of the horizon's colour lies over it
    const drawings = [[`shore${i}`, shore], ...(i ? [] : landmarksOf(world).map((draw, k) => [`landmark${k}`, draw]))];
    const hill = [28, 0][i]; // under the trees, which are measured as if they stood at the water
    const high = world.bay ? [100, 60][i] : hill + Math.ceil(-measured(() => drawings.map(([, draw]) => draw(true))).seen.y0 / 4) * 4;
    for (const [drawing, draw] of drawings) {
      const land = recolour(draw(false), c => mix(c, day, far)),
        lamps = lampsOf(draw(true));
      for (const [name, weather] of Object.entries(WEATHER)) {
        const put = (what, inner, beyond, how) =>
          add(
            what + name,
            svg(
              inner,
              { x0: -beyond, y0: -high, x1: SHORE + beyond, y1: BELOW },
              { ppu: (SHORE / TILE) * NATURAL.shore, scale: (64 * TILE) / SHORE, hold: [SHORE / 2, -(high + BELOW) / 2], ...how },
            ),
          );
        put(drawing, land, draw == shore ? 0 : SHORE / 2, { mode: draw == shore ? 'edge' : 'trim',
          tint: mix(weather.tint, share(skyOf(world, weather)[2], day), far) });
        if (weather.lamps && lamps.includes('rgb(')) put(`${drawing}Lamps`, lamps, SHORE, { group: `${world.skin}-Lamps` }); // light falls far
      }
    }
  });
}

function waters(world, add) {
  const stops = [0, .07, .3, .62, 1].map((at, i) => [at, world.depths[i]]);
  // From the surface one unit down; the rest to 20 units. Two waves: a pale one behind, and a bright line on the water.
  const near = mix(world.depths[0], world.depths[1], .05 / .07),
    waves = (y, h, long) => `M0,${y} ` + `q${long / 4},${h} ${long / 2},0 q${long / 4},${-h} ${long / 2},0 `.repeat(TIDE / long),
    crest = line(waves(12, 8, TIDE), '#F4FFFC', 5.5),
    surface = { x0: 0, y0: 0, x1: TIDE, y1: 64 };
  add(
    'water',
    svg(
      gradient([[0, world.depths[0]], [1, near]]) +
        soft(`${waves(6, 7, TIDE / 2)} V30 H0Z`, mix(world.depths[0], '#FFFFFF', .4)) +
        soft(`${waves(12, 8, TIDE)} V64 H0Z`, 'url(#g)') +
        crest +
        fade(.5, line('M22,36 q9,-6 18,0 t18,0 M118,46 q8,-5 16,0 t16,0', '#F4FFFC', 3.5)),
      surface,
      { ppu: 64, mode: 'edge' },
    ),
  );
  // The same line before the boats, with a breath of water on what dips in
  add(
    'veil',
    svg(
      `<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${near}" stop-opacity=".34"/><stop offset="1" stop-color="${near}" stop-opacity="0"/></linearGradient></defs>` +
        soft(`${waves(12, 8, TIDE)} V64 H0Z`, 'url(#g)') +
        crest,
      surface,
      { ppu: 64, mode: 'edge' },
    ),
  );
  add(
    'depths',
    svg(
      gradient(stops.map(([at, c], i) => [i ? (at * 20 - 1) / 19 : 0, i ? c : near])) + box(0, 0, 8, 380, 0, 'url(#g)'),
      { x0: 0, y0: 0, x1: 8, y1: 380 },
      { ppu: 20, mode: 'edge', hold: [4, 0] },
    ),
  );

  // The floor repeats every 2 units; its last row is the colour of all that lies deeper, its first ones are clear, so that
  // its edge is soft.
  const [pale, sand, shade] = world.floor,
    wave = (y, h) => `M0,${y} q16,${-h} 32,0 t32,0 t32,0 t32,0 V128 H0Z`;
  add(
    'floor',
    svg(
      box(0, 2.5, 128, 93.5, 0, pale) +
        soft(wave(16, 6), sand) +
        [
          [20, 36, 5],
          [62, 50, 4],
          [98, 32, 6],
          [112, 56, 3],
          [38, 62, 3],
        ]
          .map(([x, y, r]) => `<ellipse cx="${x}" cy="${y}" rx="${r * 1.5}" ry="${r * .7}" fill="${shade}" opacity=".55"/>`)
          .join('') +
        line('M26,26 q10,5 20,0 M74,62 q12,5 24,0', pale, 3.5) +
        soft(wave(80, 7), shade),
      { x0: 0, y0: 0, x1: 128, y1: 96 },
      { ppu: 64, mode: 'edge' },
    ),
  );

  // Far life: a shoal, and a ship that sank long ago
  const shoal = [[60, 30], [120, 10], [112, 52], [180, 34], [30, 66], [172, 76], [236, 56], [92, 90], [230, 14]];
  add(
    'shoal',
    svg(
      fade(.45, shoal.map(([x, y], i) => at([x, y, 1 + .12 * (i % 3)], soft('M0,0 c-8,-9 -24,-9 -34,-1 l-10,-7 v16 l10,-7 c10,8 26,8 34,-1Z', mix(world.depths[1], '#FFFFFF', .4)))).join('')),
      { x0: -20, y0: -5, x1: 250, y1: 110 },
      { ppu: 64, hold: [115, 50] },
    ),
  );
  const hull = mix(world.reef[0], world.depths[4], .35);
  add(
    'hulk',
    svg(
      fade(
        .7,
        at(
          [0, 0, 1, -9],
          soft('M-190,-34 L-168,-78 L-104,-70 L-96,-46 H120 L150,-74 L206,-78 C200,-10 168,52 120,70 H-120 C-160,60 -186,10 -190,-34Z', hull, 6) +
            line('M-40,-46 V-220 M70,-46 V-168 M-92,-176 H14 M30,-128 H112', hull, 11) +
            line('M-40,-218 L-150,-74 M70,-166 L160,-74', hull, 5) +
            soft('M-40,-206 C-4,-196 4,-170 -2,-140 C-14,-120 -30,-118 -40,-122Z', hull) +
            [-110, -60, -10, 40, 90].map(x => dot(x, -4, 12, mix(world.reef[0], world.depths[1], .45))).join(''),
        ),
      ),
      { x0: -230, y0: -250, x1: 230, y1: 110 },
      { ppu: 52, hold: [0, 70] },
    ),
  );

  // Far reefs behind the fish, two layers that may be mirrored like the shores.
  REEFS[world.skin].forEach(([d, more], i) =>
    add(
      `reef${i}`,
      svg(
        soft(d, i ? world.reef[1] : world.reef[0]) + (more ?? '').replace(/REEF/g, i ? world.reef[1] : world.reef[0]),
        { x0: 0, y0: 0, x1: 1300, y1: 640 },
        { ppu: 65, scale: .75, mode: 'edge', hold: [650, 640] },
      ),
    ),
  );
}

const weeds = (...list) => list.map(([x, y, n, w = 12]) => line(`M${x},${y} ${'q-12,-30 0,-60 t0,-60 '.repeat(n)}`, 'REEF', w)).join('');
const REEFS = {
  WorldTropical: [
    [
      'M0,640 V290 C60,240 100,300 130,390 C170,450 240,430 300,480 C410,550 620,530 740,490 C830,450 900,440 960,380 C1010,290 1090,220 1160,240 C1220,250 1260,270 1300,290 V640Z',
      weeds([268, 480, 1], [306, 490, 1, 10], [1046, 330, 1], [890, 440, 1, 10]),
    ],
    [
      'M0,640 V430 C60,400 110,450 160,510 C260,570 400,560 500,590 C660,620 800,600 900,560 C1000,500 1060,430 1130,440 C1210,450 1260,440 1300,430 V640Z',
      weeds([120, 480, 1, 14], [1180, 440, 1, 14]),
    ],
  ],
  WorldFjord: [
    [
      'M0,640 V300 L70,210 L120,330 L200,420 L250,380 L330,500 C460,560 700,560 820,520 L900,430 L960,460 L1040,280 L1090,350 L1180,220 L1300,300 V640Z',
    ],
    [
      'M0,640 V460 L60,420 L130,520 L210,500 L300,590 C460,620 760,620 900,590 L980,520 L1060,560 L1160,440 L1230,470 L1300,460 V640Z',
      weeds([240, 550, 2, 14], [286, 580, 1, 12], [1010, 540, 2, 14]),
    ],
  ],
  WorldLagoon: [
    [
      'M0,640 V330 C40,250 130,250 160,330 C180,420 190,440 250,440 C280,360 360,350 390,430 C420,520 560,540 660,540 C800,540 860,500 880,420 C910,340 1000,350 1020,430 C1060,430 1080,320 1130,270 C1200,230 1280,260 1300,330 V640Z',
    ],
    [
      'M0,640 V470 C60,400 140,430 170,500 C230,470 290,500 310,560 C440,610 760,620 900,580 C930,500 1030,480 1070,550 C1110,440 1220,420 1300,470 V640Z',
      weeds([210, 500, 1, 16], [960, 540, 1, 16]),
    ],
  ],
  WorldDeep: [
    [
      'M0,640 V260 C30,200 80,190 100,250 L130,420 C200,470 230,460 250,400 L270,300 C280,270 320,270 330,300 L350,480 C500,560 760,560 880,500 L900,330 C910,290 960,290 970,330 L990,450 C1050,440 1080,420 1100,340 L1140,200 C1170,160 1230,170 1250,220 L1300,260 V640Z',
    ],
    [
      'M0,640 V450 C60,420 130,440 170,510 C300,590 420,600 560,610 C760,620 860,600 960,560 C1040,500 1100,450 1180,440 C1240,430 1280,440 1300,450 V640Z',
      '<g fill="none" stroke="REEF" stroke-width="16" stroke-linecap="round">' +
        [0, 1, 2, 3, 4]
          .map(i => `<path d="M${880 + i * 44},600 q-34,-${90 + (2 - Math.abs(i - 2)) * 26} 16,-${130 + (2 - Math.abs(i - 2)) * 40}"/>`)
          .join('') +
        '</g>',
    ],
  ],
  WorldReef: [
    [
      'M0,640 V330 C60,322 120,326 150,340 C170,352 150,372 110,378 C70,386 52,430 60,520 C160,560 240,500 250,450 C256,420 230,408 200,404 C184,400 190,384 210,382 C280,374 350,376 400,386 C420,394 410,408 380,412 C330,420 320,470 340,560 C500,600 800,600 900,560 C940,520 930,420 900,390 C870,376 840,372 836,356 C840,340 960,330 1060,344 C1080,352 1070,368 1040,374 C1000,384 990,440 1010,500 C1080,520 1140,440 1130,330 C1124,290 1080,280 1070,262 C1080,244 1200,240 1300,246 V640Z',
    ],
    [
      'M0,640 V470 C60,462 110,468 130,480 C140,494 110,500 90,506 C70,520 80,560 110,580 C420,620 860,620 1050,590 C1080,560 1070,530 1040,520 C1020,510 1030,496 1060,490 C1140,480 1220,482 1300,486 V640Z',
      weeds([230, 600, 1, 16], [280, 610, 1, 12], [930, 600, 1, 14]),
    ],
  ],
  WorldMist: [
    [
      'M0,640 V230 C50,200 110,230 130,300 C150,350 200,340 230,390 C260,440 250,480 330,510 C520,580 760,580 880,530 C930,500 930,440 980,420 C1040,400 1060,350 1080,280 C1110,190 1220,180 1300,230 V640Z',
      [[300, 130, -6], [372, 180, 4], [900, 150, 7]].map(([x, h, a]) => at([x, 570, 1, a], soft(`M-26,0 L-20,${-h} Q0,${-h - 34} 20,${-h + 8} L26,0Z`, 'REEF'))).join(''),
    ],
    [
      'M0,640 V440 C50,410 120,430 150,500 C190,530 240,520 280,570 C500,620 800,620 960,590 C1000,540 1050,540 1090,500 C1130,430 1220,410 1300,440 V640Z',
      weeds([300, 580, 2, 14], [350, 600, 1, 12], [900, 590, 2, 14]),
    ],
  ],
  WorldAzure: [
    ['M0,640 V420 H60 V250 H40 V222 H150 V250 H130 V420 H180 V250 H160 V222 H270 V250 H250 V440 H330 V520 C560,580 760,580 960,520 V460 H1030 V300 L1060,280 L1090,310 V460 H1160 V250 H1140 V222 H1250 V250 H1230 V420 H1300 V640Z'],
    ['M0,640 V520 H170 V560 H300 C560,620 800,620 980,580 V540 H1120 V500 H1300 V640Z', weeds([360, 590, 1, 14], [900, 600, 1, 14])],
  ],
  WorldMoon: [
    ['M0,640 V240 L50,120 L90,300 L130,220 L180,440 L260,380 L330,520 C560,590 760,590 880,530 L930,400 L980,470 L1040,210 L1080,330 L1150,90 L1220,330 L1300,240 V640Z'],
    ['M0,640 V470 L70,400 L130,520 L190,480 L260,580 C500,620 800,620 980,590 L1040,470 L1090,540 L1170,390 L1230,500 L1300,470 V640Z'],
  ],
};

function plants(world, add) {
  const found = [];
  for (const [name, [kind, colour, rare]] of Object.entries(world.plants)) {
    const { inner, seen } = measured(() => PLANTS[kind](colour ?? undefined));
    const larger = rare == 3 ? NATURAL.unique : NATURAL.plant;
    add(name, svg(inner, seen, { ppu: (SHORE / TILE) * larger, scale: (64 * TILE) / SHORE, hold: [0, 0] }));
    found.push({ name, frequency: RARE[rare], sways: SWAYING.includes(kind), glows: GLOWING.includes(kind) });
  }
  return found;
}

// --- Above every world.
const CLOUDS = [
  // the flat foot, then the puffs on it
  [
    [-122, 252],
    [-96, -20, 28],
    [-54, -46, 42],
    [6, -66, 56],
    [64, -42, 40],
    [104, -18, 26],
  ],
  [
    [-104, 204],
    [-78, -20, 26],
    [-26, -44, 38],
    [28, -36, 34],
    [74, -18, 26],
  ],
  [
    [-150, 308],
    [-124, -20, 26],
    [-74, -34, 34],
    [-14, -52, 42],
    [46, -38, 34],
    [94, -36, 30],
    [132, -18, 24],
  ],
];
export function cloudShape(kind, face, shade) {
  const [[left, wide], ...puffs] = CLOUDS[kind];
  return (
    box(left, -44, wide, 48, 24, shade) +
    puffs.map(([x, y, r]) => dot(x, y, r, shade)).join('') +
    box(left + 10, -50, wide - 26, 36, 18, face) +
    puffs.map(([x, y, r]) => dot(x - 5, y - 9, r - 3, face)).join('')
  );
}
const clouds = drawings =>
  CLOUDS.forEach((_, i) => {
    for (const [name, { sky, tint }] of Object.entries(WEATHER)) {
      const shade = mix(through('#C4E9FA', tint), sky[1], .25),
        face = mix(through('#FFFFFF', tint), sky[2], .12);
      drawings.push([
        `Environment/cloud${i}${name}`,
        svg(
          cloudShape(i, face, shade),
          { x0: -170, y0: -140, x1: 180, y1: 12 },
          { ppu: 62.5 * NATURAL.cloud, hold: [0, -50], group: `weather-${name}` },
        ),
      ]);
    }
  });

function heavens(drawings) {
  const add = (name, inner, r, how = {}) =>
    drawings.push([
      `Environment/${name}`,
      svg(inner, { x0: -r, y0: -r, x1: r, y1: r }, { ppu: 64, ...(name.startsWith('disc') && { group: name.replace('disc', 'weather-') }), ...how }),
    ]);
  const glow = (r, c, a) =>
    `<defs><radialGradient id="r"><stop offset="0" stop-color="${c}" stop-opacity="${a}"/><stop offset="1" stop-color="${c}" stop-opacity="0"/></radialGradient></defs>` +
    dot(0, 0, r, 'url(#r)');
  const sun = (rim, face, halo, r = 60) => glow(240, halo, .75) + dot(0, 0, r, rim) + dot(0, 0, r * .8, face);
  add('discDawn', sun('#FFD98A', '#FFF0C0', '#FFF3D0', 66), 240);
  add('discDay', sun('#FFE88F', '#FFF6CC', '#FFFFFF'), 240);
  add('discDusk', sun('#FF9A5E', '#FFC98A', '#FFD9A0', 72), 240);
  add(
    'discNight',
    glow(200, '#A9C4FF', .5) +
      dot(0, 0, 52, '#F3ECD2') +
      dot(4, 3, 47, '#FFF9E6') +
      [
        [-16, -12, 9],
        [14, 12, 12],
        [18, -20, 6],
        [-14, 22, 6],
      ]
        .map(q => dot(...q, '#EADFC0'))
        .join(''),
    200,
  );
  // What they lay on the water, a stroke of a path of light
  for (const [name, colour] of [['Dawn', '#FFF3D0'], ['Day', '#FFFFFF'], ['Dusk', '#FFD28A'], ['Night', '#DDE8FF']])
    drawings.push([
      `Environment/glint${name}`,
      svg(fade(.75, soft('M-100,0 Q0,-14 100,0 Q0,14 -100,0Z', colour)), { x0: -104, y0: -10, x1: 104, y1: 10 }, { ppu: 64, group: `weather-${name}` }),
    ]);
  const star = (x, y, r) => at([x, y], soft(starPath(4, r, r * .32), '#FFFFFF', 1));
  let seed = 7;
  const random = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
  const field = Array.from({ length: 46 }, (_, i) =>
    i % 6
      ? dot(random() * 500 - 250, random() * 500 - 250, 1.2 + random() * 1.6, '#FFFFFF', `opacity="${(.5 + random() * .5).toFixed(2)}"`)
      : star(random() * 480 - 240, random() * 480 - 240, 7),
  ).join('');
  add('stars', field, 256, { mode: 'whole', group: 'weather-Night' });
  const ribbon = (y, h, c, id) =>
    `<defs><linearGradient id="${id}" x2="0" y2="1"><stop stop-color="${c}" stop-opacity="0"/><stop offset=".35" stop-color="${c}" stop-opacity=".7"/><stop offset="1" stop-color="${c}" stop-opacity="0"/></linearGradient></defs>` +
    soft(
      `M-500,${y} C-380,${y - 60} -260,${y + 50} -120,${y} S120,${y - 50} 250,${y + 10} S420,${y + 30} 500,${y} V${y + h} C400,${y + h + 40} 300,${y + h - 30} 160,${y + h} S-200,${y + h + 30} -500,${y + h}Z`,
      `url(#${id})`,
    );
  drawings.push([
    'Environment/aurora',
    svg(
      ribbon(-120, 190, '#5FF0B8', 'a') + ribbon(-20, 170, '#A58FFF', 'b'),
      { x0: -500, y0: -200, x1: 500, y1: 200 },
      { ppu: 32, scale: .5, mode: 'edge', group: 'weather-Night' },
    ),
  ]);
  drawings.push([
    'Environment/Skybox',
    svg(
      gradient(WEATHER.Day.sky.map((c, i) => [[0, .55, 1][i], c])) + box(0, 0, 8, 480, 0, 'url(#g)'),
      { x0: 0, y0: 0, x1: 8, y1: 480 },
      { ppu: 32, mode: 'edge' },
    ),
  ]);
}

export function scenery(drawings) {
  const worlds = {},
    worldOfSkin = {};
  for (const world of WORLDS) {
    const add = (name, drawing) => drawings.push([`World/${world.skin}/${name}`, drawing]);
    for (const [name, weather] of Object.entries(WEATHER))
      add(
        `sky${name}`,
        svg(
          gradient(skyOf(world, weather).map((c, k) => [[0, .55, 1][k], c])) + box(0, 0, 8, 480, 0, 'url(#g)'),
          { x0: 0, y0: 0, x1: 8, y1: 480 },
          { ppu: 32, mode: 'edge' },
        ),
      );
    shores(world, add);
    if (world.disc) // instead of sun and moon
      for (const [name, { tint }] of Object.entries(WEATHER))
        add(`disc${name}`, svg(world.disc(), { x0: -300, y0: -300, x1: 300, y1: 300 }, { ppu: 64, hold: [110, -120], tint: mix('#FFFFFF', tint, .25) }));
    waters(world, add);
    worldOfSkin[world.skin] = SHEETS.World.find(({ SkinId }) => SkinId == world.skin)?.Id;
    worlds[world.skin] = { water: world.depths[2], depths: world.depths, sand: world.floor[2], plants: plants(world, add) };
  }
  clouds(drawings);
  heavens(drawings);
  return { worlds, worldOfSkin, tints: Object.fromEntries(Object.entries(WEATHER).map(([name, { tint }]) => [name, tint])) };
}
