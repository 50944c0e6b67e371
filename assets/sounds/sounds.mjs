// All sound effects, one recipe each. They sound like a wooden boat on warm water: wood stands for touches, water for
// fish, paper for panels, a string for gear, a soft bell for coins, and glass for experience and rarity.
// Mix few layers, and apply `room` last.
// The game changes the pitch of a sound at random, by up to a semitone. So play a single note or a complete figure,
// with only the notes G, A, B, D and E, which fit the music. Sounds that the game plays in quick series, each higher
// than the last, have no clear pitch: they glide or clink.
// Phones play almost nothing below 500 Hz, so a thud needs higher frequencies, too.
import {
  RATE,
  reseed,
  rnd,
  times,
  hz,
  sweep,
  wobble,
  decay,
  swell,
  shape,
  tone,
  filter,
  noise,
  hiss,
  mix,
  wood,
  block,
  bell,
  glass,
  pluck,
  drop,
  bubbles,
  room,
  fold,
  steady,
  loudness,
} from './synth.mjs';

// How loud a sound is for the player, in LUFS. The more often it is heard, the softer it is.
const NONSTOP = -37, // heard all the time, and often many at once, such as all players' splashes, or ten coins
  REELING = -34, // also heard all the time, but only from this player's own reel and fish
  OFTEN = -31,
  SOMETIMES = -28,
  RARE = -25;

// Building blocks that several recipes share.
const notes = (play, names, step = 0.08, ring = 0.15, hard = 1) => mix(...names.split(' ').map((n, i) => [i * step, 1, play(hz(n), ring, hard)]));
const strum = (names, step = 0.03, s = 1.2) => mix(...names.split(' ').map((n, i) => [i * step, 1, pluck(s, hz(n), 0.5, 0.992)]));
const paper = (s, from, to, q = 0.6) => shape(hiss(s, sweep(from, to, s), q, swell(s * 0.3, 0, s * 0.7)), wobble(0.75, 0.35, 23));
const splash = (size, s) =>
  mix(
    // size 0 is a pebble, 1 a whale
    [0, 0.9, hiss(s, sweep(1900 - 900 * size, 500, s * 0.6), 0.5, t => swell(0.004 + 0.02 * size, 0, s)(t) ** 2)],
    [0, 1.2, drop(420 - 240 * size, 0.03 + 0.05 * size, 1.9)],
    [0.03 + 0.05 * size, 0.7, bubbles((8 + 40 * size) | 0, s * 0.9, 500 - 200 * size, 2200, 0.016)],
  );
const thud = (f, ring = 0.05) => mix([0, 0.7, block(f, ring)], [0, 1, wood(f * 3, ring * 0.8, 0.5)]); // phones play only the upper part
const clicks = (n, step, f, ring = 0.012) =>
  // step: seconds between two clicks, or a function that turns progress (0 to 1) into the time of a click
  mix(...times(n, i => [step.call ? step(i / n) : i * step, rnd(0.75, 1), block(f * rnd(0.96, 1.04), ring, 0.5)]));
// Returns a `step` for clicks() that sounds like a crank turned by hand: a little uneven.
const cranked = (s, turns) => p => s * (p + (0.1 / (2 * Math.PI * turns)) * Math.sin(2 * Math.PI * turns * p));
const creak = (s, low, high, n = (75 * s) | 0) =>
  filter(
    mix(
      ...times(n, i => [
        s * (i / n) ** 0.85 + rnd(0, 0.004),
        Math.sin(((i + 0.5) / n) * Math.PI) * rnd(0.5, 1),
        wood(low + (high - low) * (i / n) + rnd(-9, 9), 0.006, 3),
      ]),
    ),
    'low',
    2600,
  );
const whoosh = high => t => 500 + high * Math.sin(Math.min(1, t / 0.3) * Math.PI);
const struggle = i =>
  mix(
    [0, 1.2, thud(150, 0.09)], // the fish tugs at the line
    [0, 0.9, splash(rnd(0.25, 0.6), 0.45)], // the fish strikes with its tail
    [0.1, 0.7, i % 2 ? creak(0.45, 300, 430) : creak(0.4, 430, 290)], // the rod bends or springs back
    ...times(2 + (i % 3), k => [rnd(0.3, 0.45) * (k + 1), rnd(0.4, 0.8), splash(rnd(0.05, 0.35), 0.35)]), // the fish thrashes about
  );
const sparkle = (n, s, ring = 0.12) =>
  mix(
    ...times(n, i => [
      (s * i) / n + rnd(0, 0.02),
      (0.4 + 0.6 * rnd()) * (1 - (0.6 * i) / n),
      glass(hz(['D6', 'G6', 'B5', 'E6', 'A6', 'D6', 'G5'][(i * 3) % 7]), ring),
    ]),
  );
const clink = (f, ring = 0.04) =>
  mix(
    ...[1, 1.34, 1.71, 2.27, 2.83].map((ratio, i) => [0, [0.7, 1, 0.8, 0.5, 0.3][i], tone(ring * 6, f * ratio, decay(ring * (1 - 0.12 * i), 0.002))]),
  );
const coins = n => mix(...times(n, i => [i * 0.045, 1 - 0.6 * (i / n), clink(rnd(1250, 1750))]), [0, 0.5, block(1300, 0.006)]);
const glitter = (n, s) => mix(...times(n, i => [(s * i) / n + rnd(0, 0.02), rnd(0.4, 1) * (1 - (0.6 * i) / n), clink(1200 + (900 * i) / n, 0.05)]));
const glide = (low, high, s) =>
  mix([0, 1, tone(s, sweep(low, high, s), decay(s / 4, 0.006))], [0, 0.25, tone(s, sweep(2 * low, 2 * high, s), decay(s / 7, 0.006))]);

// name: [loudness for the player, volume at which the game plays it, recipe, options]. Options are:
//   loop   length of a loop, in seconds
//   takes  number of variants, which the game plays in turn, so that frequent sounds don't become tiresome; the recipe
//          receives the number of the variant
//   wait   seconds of silence at the beginning
export const CLIPS = {
  // Fishing
  HookCastSFX: [
    OFTEN,
    1,
    () =>
      mix(
        [0, 1, hiss(0.34, whoosh(rnd(1200, 1700)), 1.4, swell(0.04, 0.04, 0.26))],
        [
          0.16,
          0.35,
          shape(
            clicks(rnd(17, 25) | 0, p => 0.75 * p ** 1.4, rnd(900, 1100), 0.008),
            t => 1 - t,
          ),
        ],
        [0.12, 0.12, tone(0.7, sweep(900, 520, 0.6), swell(0.1, 0.1, 0.45))],
      ),
    { takes: 4 },
  ],
  HookDashSFX: [
    OFTEN,
    1,
    () =>
      mix(
        [
          0,
          1,
          filter(
            hiss(0.4, t => 350 + 900 * Math.sin(Math.min(1, t / 0.36) * Math.PI), 1.6, swell(0.07, 0.05, 0.28)),
            'low',
            1500,
          ),
        ],
        [0.08, 0.5, bubbles(14, 0.35, 380, 1300)],
      ),
  ],
  WaterSplashSFX: [
    NONSTOP,
    1,
    () => {
      const size = rnd(0.8, 1.25); // size of the falling object
      return room(
        filter(
          mix(
            [0, 1, drop(540 / size, 0.035 * size, rnd(1.6, 2.1))],
            [0.075 * size, rnd(0.3, 0.7), drop(860 / size, 0.022, 1.5)],
            [0.01, 0.5, hiss(0.22 * size, sweep(1100, 500, 0.2), 0.7, swell(0.03, 0, 0.19 * size))],
            [0.06, 0.3, bubbles(5, 0.2 * size, 500, 1100, 0.012)],
          ),
          'low',
          2200,
        ),
        0.1,
      );
    },
    { takes: 5 },
  ],
  FishBiteSFX: [
    SOMETIMES,
    1,
    () =>
      room(
        mix(
          [0, 1.6, drop(rnd(300, 360), 0.05, 2.1)], // the bait is pulled down
          [0.02, 1.1, clicks(rnd(9, 14) | 0, p => 0.26 * p ** 1.3, rnd(1150, 1350), 0.011)], // line is pulled off the reel
          [0.07, 0.6, drop(480, 0.04, 1.8)],
          [0.05, 0.3, splash(0.25, 0.4)],
          [0, 0.5, pluck(0.5, hz('D5'), 0.6, 0.985)],
        ),
        0.1,
      ),
    { takes: 4 },
  ],
  FishBiteCriticalHitSFX: [
    RARE,
    1,
    () =>
      room(
        mix(
          [0, 1, thud(150, 0.07)],
          [0.03, 1, notes(wood, 'G4 D5 G5', 0.06, 0.14)],
          [0.15, 0.6, bell(hz('D6'), 0.28)],
          [0.02, 0.4, splash(0.5, 0.5)],
        ),
        0.2,
      ),
  ],
  // Plays for about a second at a time, a dozen times a minute
  FishFightSFX: [
    REELING,
    1,
    () =>
      filter(
        mix(
          [0, 0.4, steady(9.6, s => hiss(s, wobble(620, 0.35, 2.5), 0.8, wobble(0.7, 0.4, 5 / 1.2)))],
          ...times(6, i => [1.6 * i, 1, struggle(i)]),
        ),
        'low',
        2200,
      ),
    { loop: 9.6, takes: 6 },
  ],
  ReelUnhookedLoopSFX: [
    REELING,
    1,
    () => mix([0, 1, clicks(64, cranked(3.2, 4), 880, 0.009)], [0, 0.05, steady(3.2, s => hiss(s, 1200, 0.7), 0.2)]),
    { loop: 3.2, takes: 4 },
  ],
  ReelHookedLoopSFX: [
    REELING,
    1,
    () =>
      mix(
        [0, 1, clicks(64, cranked(4.8, 4), 520, 0.016)],
        ...times(8, i => [0.6 * i, 0.4, i % 2 ? creak(0.5, 300, 250) : creak(0.5, 240, 300)]),
        [0, 0.06, steady(4.8, s => hiss(s, 700, 0.9), 0.3)],
      ),
    { loop: 4.8, takes: 4 },
  ],
  LineBreakSFX: [
    RARE,
    1,
    () =>
      room(
        mix(
          [0, 1, filter(noise(0.05, decay(0.007, 0.001)), 'low', 3200)],
          [0, 0.9, tone(0.6, t => sweep(760, 240, 0.3)(t) * (1 + 0.05 * Math.sin(50 * t)), decay(0.1), 1.5)],
          [0.05, 0.5, hiss(0.3, sweep(1900, 500, 0.3), 1.2, swell(0.04, 0, 0.26))],
          [0.3, 0.5, drop(420, 0.03)],
        ),
        0.12,
      ),
  ],
  ElectrocutionSFX: [
    SOMETIMES,
    1,
    () => {
      let on = 1,
        next = 0;
      return mix(
        [
          0,
          0.8,
          filter(
            tone(
              0.65,
              wobble(196, 0.25, 13),
              t => {
                if (t > next) {
                  on = rnd(0.15, 1);
                  next = t + rnd(0.012, 0.05);
                }
                return on * swell(0.008, 0.4, 0.24)(t);
              },
              5,
              3,
            ),
            'low',
            2400,
          ),
        ],
        [0.5, 0.7, bubbles(10, 0.3, 500, 1500)],
      );
    },
  ],

  // Buttons and panels
  ButtonClickSFX: [OFTEN, 1, () => room(mix([0, 1, wood(hz('D5'), 0.028, 0.5)], [0, 0.45, block(294, 0.018, 0.4)]), 0.05, 0.6, 0.1)],
  ButtonDisableSFX: [OFTEN, 1, () => filter(mix([0, 1, block(hz('G5'), 0.012, 0.9)], [0.075, 0.8, block(hz('E5'), 0.014, 0.9)]), 'low', 1900)],
  ButtonDismissSFX: [OFTEN, 1, () => mix([0, 0.8, paper(0.2, 1700, 600)], [0.02, 0.6, wood(hz('A4'), 0.03, 0.4)])],
  GearFavoriteSFX: [SOMETIMES, 1, () => room(mix([0, 0.5, drop(500, 0.02)], [0.01, 1, notes(wood, 'E5 B5', 0.09, 0.09, 0.5)]), 0.12)],
  MissionRedeemedSFX: [
    SOMETIMES,
    1,
    () => room(mix([0, 0.8, thud(180)], [0.05, 1, notes(wood, 'D5 G5 B5', 0.07, 0.12)], [0.19, 0.3, bell(hz('B5'), 0.2)]), 0.15),
  ],
  ToastNotificationSFX: [SOMETIMES, 0.8, () => room(notes(wood, 'D5 G5', 0.13, 0.12, 0.6), 0.15)],
  StampSFX: [
    SOMETIMES,
    0.5,
    () =>
      room(
        mix([0, 0.6, thud(220, 0.05)], [0, 0.9, block(740, 0.025)], [0, 0.5, filter(noise(0.09, decay(0.016, 0.002)), 'low', 2600)]),
        0.12,
        0.8,
      ),
  ],

  // Rewards that fly to their counters
  ...Object.fromEntries(times(6, k => ['CoinCollectedSFX' + (k + 1), [NONSTOP, 0.5, () => coins(2 + (k % 2))]])),
  CashCollectedSFX: [
    OFTEN,
    1,
    () => mix([0, 0.6, paper(0.09, 1300, 1900)], [0.05, 0.6, paper(0.1, 1400, 2100)], [0.06, 1, notes(wood, 'B4 D5', 0.07, 0.06, 0.4)]),
  ],
  XPCollectedSFX: [NONSTOP, 1, () => mix([0, 1, glide(900, 2100, 0.28)], [0, 0.25, hiss(0.15, 2200, 1, swell(0.05, 0, 0.1))])],
  BaitCollectedSFX: [OFTEN, 1, () => mix([0, 1, drop(430, 0.035, 1.9)], [0.055, 0.6, drop(640, 0.025, 1.7)], [0.05, 0.5, block(520, 0.02, 0.5)])],
  FishCollectedSFX: [
    OFTEN,
    0.9,
    () =>
      room(
        mix(
          [0, 0.9, filter(noise(0.12, decay(0.02, 0.003)), 'low', 1600)],
          [0, 0.8, thud(rnd(205, 255), 0.04)],
          [rnd(0.08, 0.13), 0.5, thud(rnd(240, 300), 0.03)],
          [0.05, 0.5, bubbles(6, 0.2, 500, 1500)],
        ),
        0.12,
        0.7,
      ),
    { takes: 4 },
  ],
  UpgradeTokenCollectedSFX: [OFTEN, 1, () => mix([0, 0.6, block(500, 0.02)], [0.01, 1, notes(bell, 'E5 A5', 0.06, 0.08)])],

  // Trade and gear
  CashRegisterSFX: [
    SOMETIMES,
    1,
    take =>
      room(
        mix(
          [0, 0.9, thud(210, 0.04)], // no delay, because this is also the sound of a landed fish
          [0, 0.8, notes(bell, ['G5 B5 D6', 'D5 G5 B5', 'B5 D6 G6', 'A5 B5 D6'][take], 0.06, 0.2)],
          [0.03, 0.3, hiss(0.14, sweep(400, 900, 0.14), 1, swell(0.04, 0, 0.1))],
          [0.24, 0.3, coins(2)],
          [0.31, 0.25, coins(2)],
        ),
        0.12,
      ),
    { takes: 4 },
  ],
  GearSoldSFX: [SOMETIMES, 1, () => room(mix([0, 1, thud(240, 0.04)], [0.09, 0.6, coins(2)], [0.16, 0.5, coins(2)], [0.23, 0.5, coins(2)]), 0.1)],
  GearUpgradeSFX: [
    RARE,
    1,
    () =>
      room(
        mix(
          [0, 0.7, clicks(7, p => 0.32 * p ** 0.8, 640, 0.014)],
          [0.34, 1, notes(wood, 'G4 B4 D5 G5', 0.07, 0.18)],
          [0.55, 0.4, bell(hz('G5'), 0.35)],
          [0.34, 0.5, thud(170)],
        ),
        0.16,
      ),
  ],
  GearEffectRevealSFX: [
    SOMETIMES,
    0.5,
    () => room(mix([0, 1, tone(0.5, sweep(300, 640, 0.4), decay(0.11, 0.003), 1.2, 1)], [0, 0.4, clicks(4, 0.03, 900, 0.008)]), 0.15),
  ],

  // Rewards
  RewardRevealSFX: [
    OFTEN,
    0.5,
    () => room(mix([0, 1, glide(560, 1250, 0.38)], [0, 0.3, paper(0.2, 900, 1800)], [0.12, 0.2, glitter(3, 0.12)]), 0.12),
  ],
  StarPopSFX: [SOMETIMES, 1, () => room(mix([0, 1, glide(420, 1250, 0.26)], [0, 0.4, block(420, 0.012)], [0.07, 0.35, glitter(4, 0.16)]), 0.12)],
  LootBoxAppearedSFX: [
    RARE,
    0.5,
    () => room(mix([0, 1, thud(130, 0.08)], [0.13, 0.6, thud(190, 0.05)], [0.1, 0.4, creak(0.4, 240, 330)], [0.25, 0.4, sparkle(7, 0.5)]), 0.2),
  ],
  LootBoxOpenedSFX: [
    OFTEN,
    0.5,
    () =>
      room(
        mix([0, 0.8, clicks(2, 0.07, 700, 0.02)], [0.09, 0.7, creak(0.3, 250, 620)], [0.36, 1, strum('G3 D4 G4 B4 D5')], [0.36, 0.6, thud(170)]),
        0.2,
      ),
  ],
  // The game may open the box and play this sound in the same frame. This sound waits for a moment, so that the box is
  // heard first.
  LootBoxRewardRevealedSFX: [
    OFTEN,
    0.5,
    () => room(mix([0, 1, glide(300, 1200, 0.6)], [0.06, 0.8, glide(450, 1800, 0.6)], [0.15, 0.5, glitter(12, 0.6)]), 0.2),
    { wait: 0.2 },
  ],
  ChestInSlotSFX: [
    SOMETIMES,
    1,
    () => room(mix([0, 1, thud(190, 0.055)], [0.1, 0.5, clicks(2, 0.045, 950, 0.01)], [0.13, 0.4, thud(230, 0.03)]), 0.12),
  ],
  PictureFlashSFX: [
    SOMETIMES,
    0.8,
    () => mix([0, 0.7, block(950, 0.01)], [0.055, 1, block(620, 0.014)], [0.06, 0.35, hiss(0.3, sweep(2600, 900, 0.3), 0.6, swell(0.015, 0, 0.28))]),
  ],
  PhotoToFishbookSFX: [SOMETIMES, 1, () => mix([0, 1, paper(0.34, 600, 1800)], [0.33, 0.6, paper(0.12, 1500, 700)], [0.36, 1, thud(260, 0.03)])],
  PowerUpActivationSFX: [
    RARE,
    1,
    () =>
      room(
        mix(
          [0, 0.7, bubbles(26, 0.5, 350, 1400)],
          [0, 0.35, tone(0.55, t => sweep(196, 784, 0.5)(t) * (1 + 0.02 * Math.sin(40 * t)), swell(0.2, 0.2, 0.15), 1, 1)],
          [0.45, 1, notes(wood, 'D5 G5 D6', 0.06, 0.18)],
          [0.57, 0.5, bell(hz('D6'), 0.3)],
        ),
        0.2,
      ),
  ],
  FishSpawnSpecialSFX: [
    RARE,
    0.8,
    () =>
      room(
        mix(
          [0, 0.9, tone(1.5, t => sweep(294, 440, 0.8)(t) * (1 + 0.012 * Math.sin(33 * t)), swell(0.25, 0.5, 0.7), 0.8, 2)],
          [0, 0.4, bubbles(18, 1.1, 300, 1100)],
          [0.35, 0.8, notes(glass, 'E5 B5 D6 E6', 0.16, 0.28)],
        ),
        0.35,
        1.4,
        1,
      ),
  ],
  FireworkSFX: [
    RARE,
    1,
    () =>
      room(
        mix(
          [0, 0.6, thud(190, 0.08)],
          [0, 0.9, filter(noise(0.5, decay(0.08, 0.004)), 'low', sweep(3600, 600, 0.3))],
          [0.1, 2.2, mix(...times(60, () => [rnd() ** 0.7, rnd(0.2, 1), filter(noise(0.02, decay(0.004, 0.001)), 'band', rnd(1200, 3200), 2)]))],
          [0.1, 0.2, sparkle(9, 0.8)],
        ),
        0.25,
        1.5,
        0.8,
      ),
  ],
};

const thunder = () =>
  room(
    mix(
      [0, 0.7, filter(noise(0.5, decay(0.09, 0.02)), 'low', sweep(1500, 300, 0.4))],
      [
        0.05,
        1,
        filter(
          noise(4, t => swell(0.25, 0.3, 3.4)(t) ** 1.5 * (1 + 0.6 * Math.sin(11 * t + 3 * Math.sin(2.3 * t)))),
          'low',
          sweep(520, 130, 3),
        ),
      ],
    ),
    0.3,
    2,
    1,
  );

// Sounds of the weather, which are mixed into the music. Slow changes repeat a whole number of times, so that a loop of
// any length has no seam.
export const BEDS = {
  Water: s => {
    const n = Math.round(s / 4);
    return mix(
      [0, 0.5, steady(s, d => hiss(d, wobble(480, 0.3, n / s), 0.8, t => 0.35 + 0.65 * Math.sin((Math.PI * n * t) / s) ** 4))],
      ...times((s * 1.5) | 0, () => [rnd(0, s), rnd(0.02, 0.12), drop(rnd(450, 1100), 0.02)]),
    );
  },
  Rain: s =>
    mix(
      [0, 0.3, steady(s, d => hiss(d, 1150, 0.5, wobble(1, 0.15, Math.round(s / 5) / s)))],
      [0, 0.3, BEDS.Water(s)],
      ...times((s * 26) | 0, () => [rnd(0, s), rnd() ** 3 * 0.35, drop(rnd(700, 2300), 0.007, 1.3)]),
    ),
  Wind: s =>
    mix(
      [
        0,
        1,
        steady(s, d =>
          hiss(
            d,
            t => 430 + 140 * Math.sin((Math.PI * 2 * Math.round(s / 4) * t) / s) + 70 * Math.sin((Math.PI * 2 * Math.round(s / 1.7) * t) / s),
            3,
            wobble(0.6, 0.5, Math.round(s / 4) / s),
          ),
        ),
      ],
      [0, 0.5, BEDS.Water(s)],
    ),
  Storm: s => mix([0, 1, BEDS.Wind(s)], [0, 1, BEDS.Rain(s)], [s * 0.22, 0.5, thunder()], [s * 0.7, 0.35, thunder()]),
  Birds: s =>
    mix(
      [0, 1, BEDS.Water(s)],
      ...times((s / 5) | 0, i => [
        i * 5 + rnd(0, 2),
        0.05,
        mix(...times((2 + rnd(0, 3)) | 0, k => [k * 0.13, 1, tone(0.12, sweep(rnd(1700, 2000), rnd(2300, 2700), 0.08), swell(0.03, 0.01, 0.07))])),
      ]),
    ),
};

// Returns the takes of a sound: filtered, trimmed, and as loud as `heard` says when the game plays them at `volume`.
// The takes of a loop are its consecutive parts.
export function render(name) {
  const [heard, volume, recipe, { loop, takes = 1, wait = 0 } = {}] = CLIPS[name];
  reseed(name);
  const played = take => filter(filter(recipe(take), 'high', 90), 'low', 6000, 0.6);
  const levelled = x => mix([wait, 10 ** ((heard - 20 * Math.log10(volume) - loudness(x, !!loop)) / 20), x]);
  if (loop) {
    const x = levelled(fold(played(), loop)),
      part = x.length / takes;
    return times(takes, i => x.slice(i * part, (i + 1) * part));
  }
  return times(takes, take => {
    const x = played(take),
      top = x.reduce((m, v) => Math.max(m, Math.abs(v)), 0) / 90,
      cut = x.slice(
        x.findIndex(v => Math.abs(v) > top),
        x.findLastIndex(v => Math.abs(v) > top / 12) + 1,
      ),
      n = cut.length,
      end = Math.min(n / 4, 0.03 * RATE);
    return levelled(cut.map((v, i) => v * Math.min(1, i / 30, (n - 1 - i) / end)));
  });
}
