// The seas as the game loads them. Skies, clouds and lights are drawn for each weather. Everything else is drawn once,
// in daylight, and the game tints it.
import { mix, through } from './pen.mjs';
import { svg, at, box, dot, fade, line, soft, starPath } from './svg.mjs';
import { measured } from './measure.mjs';
import { BAY } from './land.mjs';
import { PLANTS } from './plants.mjs';
import { WORLDS } from './worlds.mjs';

// sky: its colours at the top, 55 % of the way down, and at the horizon.
// tint: colour of the light on everything else.
// land: tints for land and clouds, where one tint for everything would look dull. The first is for near land and
// green hills, the second for shaded clouds, and for mist and far blue hills, which would look grey in the first.
// cloud: size of the clouds.
// air: how much of a place's own air mixes with each colour of the sky. With all of it, warm skies would look grey.
export const WEATHER = {
  Dawn: { sky: ['#58A0F6', '#FFB0B0', '#FFE09C'], tint: '#F0DCF0', land: ['#FFF0D0', '#FFCAD6'], air: [.6, .3, .2] },
  Day: { sky: ['#39A9F0', '#8EDBFA', '#E4F9F4'], tint: '#FFFFFF' },
  Dusk: { sky: ['#4A48AC', '#F0709A', '#FFBE6A'], tint: '#DCB4E0', land: ['#FFD0B0', '#E8A4DC'], air: [.6, .3, .2] },
  Night: { sky: ['#101B4A', '#23408A', '#4B74B8'], tint: '#4D80BD', lamps: true },
  Rain: { sky: ['#4C6A88', '#7C9AB0', '#B4C8D0'], tint: '#A8B8C8', air: [.5, .5, .5], cloud: 1.5 },
  Storm: { sky: ['#26386E', '#43609A', '#7C9CC4'], tint: '#8694C2', lamps: true, cloud: 1.5 },
};
const TILE = 20; // width of a shore's tile in world units
const TIDE = 192; // period of the waves: 192 units of the drawing, or 3 world units
export const SHORE = 388; // width of a shore's tile in its drawing
const NATURAL = { shore: 2, plant: 2.25, unique: 1.375, cloud: 2 }; // factors by which the game enlarges these pictures
const BELOW = 10; // how far shores continue below the water line, so that waves don't uncover their lower edge
const SWAYING = ['kelp', 'tallKelp', 'grass', 'anemone', 'fan', 'bulbs'],
  GLOWING = ['bulbs', 'crystal', 'rune', 'branch', 'anemone', 'tubes', 'clam', 'seastar'];
const RARE = ['Common', 'Rare', 'VeryRare', 'Unique'];

export const gradient = stops =>
  `<defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1">${stops.map(([o, c]) => `<stop offset="${o}" stop-color="${c}"/>`).join('')}</linearGradient></defs>`;
const six = c => (c.length == 4 ? '#' + [...c.slice(1)].map(d => d + d).join('') : c);
export const recolour = (drawn, seen) => drawn.replace(/#(?:[0-9a-f]{6}|[0-9a-f]{3})\b(?!\))/gi, c => seen(six(c)));

// Returns the colour of the light in which `from` looks like `to`.
const glass = (from, to) =>
  '#' +
  [1, 3, 5]
    .map(i => Math.min(1, parseInt(to.slice(i, i + 2), 16) / parseInt(from.slice(i, i + 2), 16)))
    .map(part => Math.round(part * 255).toString(16).padStart(2, '0'))
    .join('');

export function skyOf(world, weather) {
  if (world.noon && weather == WEATHER.Day) return world.noon;
  const air = world.air ? (world.sky ?? .22) : 0;
  return weather.sky.map((c, i) => (air ? mix(c, through(world.air, weather.tint), air * (weather.air?.[i] ?? 1)) : c));
}

// The two layers of a shore, the near one first, and the landmarks on the near one, as functions that draw them with
// lamps on or off.
const inBay = draw => on => at([0, 0, SHORE / 1300], draw(on));
export const shoresOf = world => (world.bay ? [inBay(BAY.near), inBay(BAY.far)] : [() => world.near(SHORE, 0), () => world.far(SHORE, 0)]);
export const landmarksOf = world => (world.bay ? BAY.landmarks.map(inBay) : world.landmarks.map(draw => on => draw(SHORE, 0, on)));

const HAZE = .28; // makes landmarks paler than the shore, so that the people in front of them stand out

// Land is drawn once, in daylight, and tinted for each weather. Its lamps are a picture of their own in front of it,
// which isn't tinted.
function shores(world, add) {
  const day = skyOf(world, WEATHER.Day)[2],
    haze = world.bay ? [0, 0] : [.06, .42]; // share of the horizon's colour in near and in far land
  const tile = (inner, beyond, how) => // the pivot is on the water line
    svg(
      inner,
      { x0: -beyond, y0: -200, x1: SHORE + beyond, y1: BELOW },
      { ppu: (SHORE / TILE) * NATURAL.shore, scale: (64 * TILE) / SHORE, hold: [SHORE / 2, 0], ...how },
    );
  const addLand = (name, draw, far, beyond, mode) => {
    const [misty, mist] = world.mist ?? [],
      land = recolour(draw(false), c => mix(c, day, far)),
      lamps = recolour(draw(true), () => 'none');
    for (const [time, weather] of Object.entries(WEATHER)) {
      const hazy = mix(weather.tint, glass(day, skyOf(world, weather)[2]), far),
        tints = (time == 'Night' && world.moonlight) || weather.land,
        isMisty = name == misty && !weather.lamps,
        tint = tints?.[isMisty || (name == 'shore1' && !world.green) ? 1 : 0] ?? hazy;
      add(name + time, tile(isMisty ? recolour(land, c => mix(c, mist, .6)) : land, beyond, { mode, tint }));
      // Lamps shine beyond their tile. Their light is soft, so half the resolution is enough.
      if (weather.lamps && lamps.includes('rgb('))
        add(`${name}Lamps${time}`, tile(lamps, SHORE, { scale: (32 * TILE) / SHORE, group: `${world.skin}-Lamps` }));
    }
  };
  shoresOf(world).forEach((draw, i) => addLand(`shore${i}`, draw, haze[i], 0, 'land'));
  landmarksOf(world).forEach((draw, i) => addLand(`landmark${i}`, draw, haze[0] + HAZE, SHORE / 2, 'trim'));
}

function waters(world, add) {
  const stops = [0, .07, .3, .62, 1].map((at, i) => [at, world.depths[i]]);
  // "water" reaches from the surface to a depth of 1 unit, "depths" from there to 20 units. There are two waves: a pale
  // one at the back, and one with a bright line on top.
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
  // Drawn in front of the boats: the same bright line, with a hint of water over everything that is partly submerged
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

  // The floor repeats every 4 units. Its last row has the colour of everything below it. Its first rows are
  // transparent, so that its edge is soft. The waves above cast ripples of light on it.
  const [pale, sand, shade] = world.floor,
    FLOOR = 256,
    wave = (y, h) => `M0,${y} q16,${-h} 32,0 ${'t32,0 '.repeat(FLOOR / 32 - 1)} V128 H0Z`,
    ripple = ([x, y, long, thick, turn]) =>
      [x, x - FLOOR].map(left => at([left, y, 1, turn], soft(`M${-long},0 Q0,${-6 - thick} ${long},0 Q0,${thick - 6} ${-long},0Z`, pale, 1))).join('');
  add(
    'floor',
    svg(
      box(0, 2.5, FLOOR, 93.5, 0, pale) +
        soft(wave(16, 6), sand) +
        [[20, 44, 4], [98, 36, 5], [150, 60, 4], [214, 34, 5], [236, 62, 3]]
          .map(([x, y, r]) => `<ellipse cx="${x}" cy="${y}" rx="${r * 1.5}" ry="${r * .7}" fill="${shade}" opacity=".5"/>`)
          .join('') +
        fade(
          .8,
          [[58, 34, 30, 4, -5], [96, 50, 34, 5, 4], [44, 60, 24, 3, 3], [160, 38, 26, 4, 5], [190, 55, 36, 5, -4], [136, 70, 24, 3, 2], [250, 42, 34, 5, -3]]
            .map(ripple)
            .join(''),
        ) +
        soft(wave(80, 7), shade),
      { x0: 0, y0: 0, x1: FLOOR, y1: 96 },
      { ppu: 64, mode: 'edge' },
    ),
  );

  // In the distance: a shoal and an old shipwreck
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

  // Distant reefs behind the fish, in two layers. Like shores, their tiles can be mirrored.
  world.below.forEach(([d, more], i) =>
    add(
      `reef${i}`,
      svg(
        soft(d, i ? world.reef[1] : world.reef[0]) + (more ?? '').replace(/REEF/g, i ? world.reef[1] : world.reef[0]),
        { x0: 0, y0: 0, x1: 1300, y1: 640 },
        { ppu: 65, scale: .75, mode: 'land', hold: [650, 640] },
      ),
    ),
  );
}

function plants(world, add) {
  const found = [];
  for (const [name, [kind, colour, rare, glows]] of Object.entries(world.plants)) {
    const { inner, seen } = measured(() => PLANTS[kind](colour ?? undefined));
    const larger = rare == 3 ? NATURAL.unique : NATURAL.plant;
    add(name, svg(inner, seen, { ppu: (SHORE / TILE) * larger, scale: (64 * TILE) / SHORE, hold: [0, 0] }));
    const glow = glows || GLOWING.includes(kind) ? { glow: colour } : {};
    found.push({ name, frequency: RARE[rare], sways: SWAYING.includes(kind), ...glow });
  }
  return found;
}

// --- The sky, which all seas share
const CLOUDS = [
  // [left, width] of the flat base, then [x, y, radius] of each puff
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
    for (const [name, { sky, tint, land, cloud = 1 }] of Object.entries(WEATHER)) {
      const shade = land ? mix(land[1], sky[1], .4) : mix(through('#C4E9FA', tint), sky[1], .25),
        face = mix(land?.[0] ?? tint, sky[2], .12);
      drawings.push([
        `Environment/cloud${i}${name}`,
        svg(
          cloudShape(i, face, shade),
          { x0: -170, y0: -140, x1: 180, y1: 12 },
          { ppu: (62.5 * NATURAL.cloud) / cloud, hold: [0, -50], group: `weather-${name}` },
        ),
      ]);
    }
  });

function heavens(drawings) {
  const add = (name, inner, r, how) =>
    drawings.push([`Environment/${name}`, svg(inner, { x0: -r, y0: -r, x1: r, y1: r }, { ppu: 64, group: name.replace('disc', 'weather-'), ...how })]);
  const glow = (r, c, a) =>
    `<defs><radialGradient id="r"><stop offset="0" stop-color="${c}" stop-opacity="${a}"/><stop offset="1" stop-color="${c}" stop-opacity="0"/></radialGradient></defs>` +
    dot(0, 0, r, 'url(#r)');
  const sun = (rim, face, halo, r = 60) => glow(200, halo, .75) + dot(0, 0, r, rim) + dot(0, 0, r * .8, face),
    LOWER = { hold: [0, -112] }; // the sun is lower than the moon, so that the sign with the place's name doesn't cover it
  add('discDawn', sun('#FFD98A', '#FFF0C0', '#FFF3D0', 66), 200, LOWER);
  add('discDay', sun('#FFE88F', '#FFF6CC', '#FFFFFF'), 200, LOWER);
  add('discDusk', sun('#FF9A5E', '#FFC98A', '#FFD9A0', 72), 200, LOWER);
  const moon =
    dot(0, 0, 52, '#F3ECD2') +
    dot(4, 3, 47, '#FFF9E6') +
    [
      [-16, -12, 9],
      [14, 12, 12],
      [18, -20, 6],
      [-14, 22, 6],
    ]
      .map(q => dot(...q, '#EADFC0'))
      .join('');
  add('discNight', glow(200, '#A9C4FF', .5) + moon, 200);
  // The moon as it shines through clouds, drawn in front of them
  add('discShineNight', glow(120, '#EEF2FF', .5) + fade(.42, moon), 120, { group: 'weather-Night' });
  // Reflections of the sun and the moon on the water. Each picture is one stroke of the path of light.
  for (const [name, colour] of [['Dawn', '#FFF3D0'], ['Day', '#FFFFFF'], ['Dusk', '#FFD28A'], ['Night', '#DDE8FF']])
    drawings.push([
      `Environment/glint${name}`,
      svg(fade(.75, soft('M-100,0 Q0,-14 100,0 Q0,14 -100,0Z', colour)), { x0: -104, y0: -10, x1: 104, y1: 10 }, { ppu: 64, group: `weather-${name}` }),
    ]);
  // Light that falls into the water below the sun or the moon
  for (const [name, colour, bright] of [['Dawn', '#FFE9C4', .6], ['Day', '#F4FFFC', .6], ['Dusk', '#FFB98A', .8], ['Night', '#B4DEFF', .95]])
    drawings.push([
      `Environment/gleam${name}`,
      svg(
        `<defs><radialGradient id="g" cx=".5" cy="0" r="1" gradientTransform="translate(.5 0) scale(.5 1) translate(-.5 0)">${[[0, 1], [.3, .5], [1, 0]].map(([o, a]) => `<stop offset="${o}" stop-color="${colour}" stop-opacity="${a * bright}"/>`).join('')}</radialGradient></defs>` +
          box(-170, 0, 340, 400, 0, 'url(#g)'),
        { x0: -170, y0: 0, x1: 170, y1: 400 },
        { ppu: 64, scale: .25, mode: 'whole', hold: [0, 0], group: `weather-${name}` },
      ),
    ]);
  // A jellyfish in the distance, with the light that it gives off
  for (const [i, [bell, rim]] of [['#7DF3FF', '#E4FFFF'], ['#FF9BEA', '#FFE6FA']].entries())
    drawings.push([
      `Environment/jellyfish${i}`,
      svg(
        glow(100, bell, .42) +
          [-26, -13, 0, 13, 26]
            .map((x, k) => fade(.6, line(`M${x},0 q${k % 2 ? 9 : -9},18 0,34 t0,${k % 2 ? 30 : 20}`, bell, k % 2 ? 3.5 : 6)))
            .join('') +
          fade(.82, soft('M-36,2 C-40,-50 40,-50 36,2 Q27,10 18,2 Q9,10 0,2 Q-9,10 -18,2 Q-27,10 -36,2Z', bell, 3)) +
          fade(.75, soft('M-24,-12 C-22,-34 2,-38 10,-32 C-4,-30 -14,-24 -16,-11Z', rim, 3)) +
          [[16, -14, 4], [5, -8, 3], [24, -4, 3]].map(q => dot(...q, rim)).join(''),
        { x0: -100, y0: -100, x1: 100, y1: 100 },
        { ppu: 75, scale: .64, mode: 'whole', group: 'sea' },
      ),
    ]);
  const star = (x, y, r) => at([x, y], soft(starPath(4, r, r * .32), '#FFFFFF', 1));
  let seed = 7;
  const random = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
  const HALF = { x: 256, y: 170 };
  const place = rim => ['x', 'y'].map(side => (random() * 2 - 1) * (HALF[side] - rim));
  const field = Array.from({ length: 36 }, (_, i) =>
    i % 6
      ? dot(...place(6), 1.2 + random() * 1.6, '#FFFFFF', `opacity="${(.5 + random() * .5).toFixed(2)}"`)
      : star(...place(16), 7),
  ).join('');
  drawings.push([
    'Environment/starsNight',
    svg(field, { x0: -HALF.x, y0: -HALF.y, x1: HALF.x, y1: HALF.y }, { ppu: 64, mode: 'whole', group: 'weather-Night' }),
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
  const worlds = {};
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
    if (world.disc) // drawn instead of the sun and the moon
      for (const [name, weather] of Object.entries(WEATHER)) {
        // By day, it is hardly brighter than the sky, so that the boats in front of it stand out.
        const tint = weather.lamps ? mix('#FFFFFF', weather.tint, .25) : mix('#FFFFFF', skyOf(world, weather)[1], .6);
        add(`disc${name}`, svg(world.disc(), { x0: -246, y0: -246, x1: 246, y1: 246 }, { ppu: 75, hold: [0, -150], tint }));
      }
    waters(world, add);
    worlds[world.skin] = { water: world.depths[2], depths: world.depths, sand: world.floor[2], haze: world.haze, plants: plants(world, add) };
  }
  clouds(drawings);
  heavens(drawings);
  return { worlds, tints: Object.fromEntries(Object.entries(WEATHER).map(([name, { tint }]) => [name, tint])) };
}
