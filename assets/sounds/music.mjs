// The game's music: one tune in seven coats, and two jingles.
// SOUND_FONT names another sound font than Debian's.
import { execFileSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { midiFile, perform, seconds, shift } from './band.mjs';
import { RATE, filter, fold, loudness, programme, reseed } from './synth.mjs';
import { BEDS } from './sounds.mjs';

// THE TUNE. A: the line is cast up, sinks, and is cast again, one step higher. B: the open sea.
export const A = '|5, 1 3-- 2 1 2|3-- 1 6,---|6, 2 4-- 3 2 3|4-- 2 7,---|5, 1 3-- 5 6 5|6-- 4 1---|2 3 4- 3 2 7,-|1----- 0-|';
export const B = "|6--- 5 6 4-|3----- 1 3|4--- 3 4 2-|5----- 4 5|6--- 5 6 1'-|7--- 5- 3-|4--- 3- 2-|7,--- 2---|";
const A_CHORDS = '1 6 2 57 1/3 4 2,57 1',
  B_CHORDS = '4 1/3 2 57 4 3/5 2 57';
// Its companions: a tenor that moves when the tune rests.
const A_TENOR = '|3,-------|3,--- 3,- 5,-|4,-------|4,--- 2,---|1,--- 5,- 1,-|1,--- 4,---|4,-------|3,----- 0-|';
const B_TENOR = '|1-------|1--- 5,---|6,-------|7,-------|1--- 6,---|5,--- 7,---|6,-------|5,--- 4,---|';
// By day the long notes dance.
const A_DANCE = '|5, 1 3- 3 2 1 2|3- 3 1 6,- 1 6,|6, 2 4- 4 3 2 3|4- 4 2 7,- 2 7,|5, 1 3- 3 5 6 5|6- 6 4 1- 4 6|2 3 4- 3 2 7,-|1- 1 5, 1---|';
// At dusk it turns into a waltz, two bars for one.
const A_WALTZ =
  '|5, 1 3---|2- 1- 2-|3--- 1-|6,-----|6, 2 4---|3- 2- 3-|4--- 2-|7,-----|5, 1 3---|5- 6- 5-|6--- 4-|1-----|2- 3- 4-|3- 2- 7,-|1-----|1--- 0-|';
const B_WALTZ = "|6-----|5- 6- 4-|3-----|3--- 1-|4-----|3- 4- 2-|5-----|5--- 4-|6-----|5- 6- 1'-|7-----|5--- 3-|4--- 3-|2-----|7,-----|2-----|";
// In rain and storm it sinks two steps, into E minor.
const A_LOW = shift(A, -2),
  B_LOW = shift(B, -2),
  A_LOW_CHORDS = '6 4 57 37 6 2 5,37 6',
  B_LOW_CHORDS = '2 6 5 37 2 1/3 5 37';

// What returns in many bars; / goes to the next bar, and the fourth one breathes.
const shaker = 'hhhhhhhh',
  soft = 'h.h.h.h. / h.h.h.h. / h.h.h.h. / h.h.h.hh',
  round = (bar, fourth) => [bar, bar, bar, fourth].join(' / ');
const brush = round('k...s... ' + shaker, 'k..ks.ss ' + shaker),
  jump = round('k..ks.k. ' + shaker, 'k..ks.ss ' + shaker);
const strum = round('x.xu.uxu', 'x.xux-.u'),
  walk = round('r--f--a-', 'r-f-r-a-');

export const PIECES = {
  'Ambiant/Water': {
    bpm: 104,
    lilt: 0.12,
    bed: ['Water', -36],
    form: [
      { tune: A, chords: A_CHORDS, force: 0.66, marimba: 'tune+7', ukulele: strum, bass: walk, drums: soft },
      { tune: A, chords: A_CHORDS, force: 0.72, clarinet: 'tune', marimba: '1.2.3.2.', ukulele: strum, bass: walk, drums: brush },
      { tune: B, chords: B_CHORDS, force: 0.78, clarinet: 'tune', accordion: B_TENOR, marimba: '1.3.2.3.', ukulele: strum, bass: walk, drums: brush },
      { tune: A, chords: A_CHORDS, force: 0.74, marimba: 'tune+7', clarinet: A_TENOR, ukulele: strum, bass: walk, drums: brush },
      {
        chords: '4 1/3 2 57',
        force: 0.72,
        marimba: '|6 4 1- 0---|5 3 1- 0---|4 2 6,- 0---|0 0 7, 2 4- 2 7,|',
        ukulele: strum,
        bass: walk,
        drums: soft,
      },
    ],
  },

  'Ambiant/Dawn': {
    bpm: 80,
    bed: ['Birds', -37],
    form: [
      { tune: '|5,- 1- 3---|3--- 1---|6,- 2- 4---|4--- 2---|', chords: '1 6 2 57', force: 0.5, flute: 'tune', harp: '1.2.3.2.' },
      { tune: A, chords: A_CHORDS, force: 0.58, flute: 'tune', harp: '1.2.3.2.', strings: 'x-------', bass: 'r-------' },
      { tune: B, chords: B_CHORDS, force: 0.68, clarinet: 'tune', harp: '12313231', strings: B_TENOR, bass: 'r-----a-', drums: soft },
      {
        chords: '4 1/3 2 57',
        force: 0.62,
        flute: '|6--- 5---|3--- 1---|4--- 2---|7,------ 0|',
        harp: '1.2.3.2.',
        strings: 'x-------',
        bass: 'r-------',
      },
    ],
  },

  'Ambiant/Day': {
    bpm: 120,
    lilt: 0.1,
    bed: ['Birds', -37],
    form: [
      { chords: '1 4 1 57', force: 0.74, ukulele: strum, marimba: '1.23.13.', bass: walk, drums: soft },
      { tune: A, chords: A_CHORDS, force: 0.7, marimba: 'tune+7', ukulele: strum, accordion: '..x...x.', bass: walk, drums: brush },
      {
        tune: A_DANCE,
        chords: A_CHORDS,
        force: 0.76,
        marimba: 'tune+7',
        clarinet: A_TENOR,
        ukulele: strum,
        accordion: '..x...x.',
        bass: 'r-rf--a-',
        drums: jump,
      },
      { tune: B, chords: B_CHORDS, force: 0.8, ocarina: 'tune', clarinet: B_TENOR, marimba: '13231323', ukulele: strum, bass: walk, drums: brush },
      {
        tune: A_DANCE,
        chords: A_CHORDS,
        force: 0.8,
        marimba: 'tune+7',
        clarinet: 'under',
        ukulele: strum,
        accordion: '..x...x.',
        bass: 'r-rf--a-',
        drums: jump,
      },
      {
        chords: '4 1/3 2 57',
        force: 0.76,
        clarinet: '|0--- 6- 4-|3------ 0|0--- 4- 2-|7,------ 0|',
        marimba: '1.23.13.',
        ukulele: strum,
        bass: walk,
        drums: soft,
      },
    ],
  },

  'Ambiant/Dusk': {
    bpm: 112,
    bar: 6,
    bed: ['Water', -37],
    form: [
      { tune: A_WALTZ, chords: '1 57/7 6 6 2 3 57 57 1/3 1 4 6 2 57 1 1/3', force: 0.64, accordion: 'tune', ukulele: '..x.x.', bass: 'r-----' },
      {
        tune: B_WALTZ,
        chords: '4 4 1/3 1 2 2 5 57 4 4 3/5 3 2 2 57 57',
        force: 0.72,
        clarinet: 'tune',
        vibes: '1-2-3-',
        ukulele: '..x.x.',
        bass: 'r-----',
        drums: '..s.s.',
      },
      {
        tune: A_WALTZ,
        chords: '1 57/7 6 6 2 3 57 57 1/3 1 4 6 2 57 1 4',
        force: 0.7,
        accordion: 'tune',
        clarinet: 'under',
        vibes: '1-2-3-',
        ukulele: '..x.x.',
        bass: 'r-----',
        drums: '..s.s.',
      },
    ],
  },

  'Ambiant/Night': {
    bpm: 66,
    bed: ['Water', -37],
    form: [
      { tune: A, chords: '67 47 27 57 67 4 2,57 1', force: 0.56, musicbox: 'tune+7', kalimba: '1.2.3.2.', strings: 'x-------', bass: 'r-------' },
      { tune: B, chords: B_CHORDS, force: 0.62, vibes: 'tune', kalimba: '1.3.2.3.', strings: B_TENOR, bass: 'r-----f-' },
      {
        chords: '47 1/3 27 57',
        force: 0.62,
        musicbox: '|0--- 3- 1-|0--- 5- 3-|0--- 4- 2-|0--- 2- 7, 6,|',
        kalimba: '1.2.3.2.',
        strings: 'x-------',
        bass: 'r-------',
      },
    ],
  },

  'Ambiant/Rain': {
    bpm: 92,
    bed: ['Rain', -31],
    form: [
      { chords: '6 4 2 37', force: 0.66, pizzicato: '1.32.13.', kalimba: '..3...2.', vibes: 'x-------', bass: 'r-----a-' },
      { tune: A_LOW, chords: A_LOW_CHORDS, force: 0.64, clarinet: 'tune', pizzicato: '1.32.13.', kalimba: '..3...2.', bass: 'r-----a-' },
      { tune: B_LOW, chords: B_LOW_CHORDS, force: 0.7, flute: 'tune', vibes: 'x-------', pizzicato: '1.32.13.', bass: walk, drums: soft },
      {
        tune: A_LOW,
        chords: A_LOW_CHORDS,
        force: 0.68,
        clarinet: 'tune',
        marimba: 'tune+7',
        pizzicato: '1.32.13.',
        vibes: 'x-------',
        bass: walk,
        drums: soft,
      },
    ],
  },

  'Ambiant/Storm': {
    bpm: 138,
    bed: ['Storm', -31],
    form: [
      { chords: '6 4 2 37', force: 0.8, marimba: '13231323', bass: 'r.rr.ra.', drums: 't..t..T.' },
      { tune: A_LOW, chords: A_LOW_CHORDS, force: 0.76, accordion: 'tune', marimba: '13231323', bass: 'r.rr.ra.', drums: 't..t..T. ' + shaker },
      {
        tune: A_LOW,
        chords: A_LOW_CHORDS,
        force: 0.82,
        accordion: 'tune+7',
        clarinet: 'tune',
        marimba: '13231323',
        ukulele: strum,
        bass: 'r.rr.ra.',
        drums: 't..ts.T. ' + shaker,
      },
      {
        tune: B_LOW,
        chords: B_LOW_CHORDS,
        force: 0.84,
        clarinet: 'tune',
        strings: 'x-------',
        marimba: '13231323',
        ukulele: strum,
        bass: 'r--r--f-',
        drums: 'k...s... ' + shaker,
      },
      {
        tune: A_LOW,
        chords: A_LOW_CHORDS,
        force: 0.86,
        accordion: 'tune+7',
        bassoon: 'tune-7',
        marimba: '13231323',
        ukulele: strum,
        bass: 'r.rr.ra.',
        drums: 't..ts.T. ' + shaker,
      },
      {
        chords: '2 6 5 37',
        force: 0.82,
        marimba: '13231323',
        bassoon: '|2,--- 4,---|3,--- 1,---|2,--- 7,,---|5,,--- 0---|',
        bass: 'r.rr.ra.',
        drums: 't..t..T.',
      },
    ],
  },

  'Jingles/LevelUp': {
    bpm: 144,
    once: 1.6,
    form: [
      {
        tune: "|5, 1 3-- 2 1 2|3 5 1'-----|",
        chords: '1 1',
        force: 0.9,
        marimba: 'tune+7',
        clarinet: 'tune',
        ukulele: 'x.xux---',
        accordion: '....x---',
        bass: 'r--fr---',
        drums: 'k..ks... / s.k.....',
      },
    ],
  },
  'Jingles/ActivityCompleted': {
    bpm: 150,
    once: 1.6,
    form: [
      {
        tune: "|5, 1 3-- 5 6 5|6-- 4 1 4 6 4|2 3 4- 3 2 7,-|1 3 1'-----|",
        chords: '1/3 4 2,57 1',
        force: 0.9,
        marimba: 'tune+7',
        accordion: 'tune',
        clarinet: 'under',
        ukulele: 'x.xu.uxu / x.xu.uxu / x.xu.uxu / x.x-----',
        bass: 'r--f--a- / r--f--a- / r---r--- / r-r-----',
        drums: 'k...s... hhhhhhhh / k...s... hhhhhhhh / k...s.ss hhhhhhhh / k.k.....',
      },
    ],
  },
};

const font = () => process.env.SOUND_FONT ?? execFileSync('dpkg', ['-L', 'fluidr3mono-gm-soundfont'], { encoding: 'utf8' }).match(/\S+\.sf3/)[0];

// Lets the band play a score, as [left, right].
function played(midi, folder) {
  const score = join(folder, 'score.mid'),
    recording = join(folder, 'band.raw');
  writeFileSync(score, midi);
  execFileSync(
    'fluidsynth',
    [
      '-niq',
      '-r',
      RATE,
      '-g',
      '.5',
      '-o',
      'synth.chorus.active=0',
      '-o',
      'synth.reverb.room-size=.45',
      '-o',
      'synth.reverb.damp=.4',
      '-o',
      'synth.reverb.level=.6',
      '-T',
      'raw',
      '-O',
      's16',
      '-F',
      recording,
      font(),
      score,
    ],
    { stdio: 'ignore' },
  );
  const bytes = readFileSync(recording),
    frames = bytes.length >> 2;
  return [0, 2].map(side => Float32Array.from({ length: frames }, (_, i) => bytes.readInt16LE(4 * i + side) / 32768));
}

// Writes NAME.ogg; `folder` is for what lies on the way.
export function render(name, file, folder) {
  const piece = PIECES[name],
    score = perform(piece);
  const length = Math.round(seconds(piece, score) * RATE),
    blend = 0.04 * RATE;
  let sides = played(midiFile(piece, score, piece.once ? 1 : 2), folder).map(x => filter(x, 'high', 45));
  if (piece.once) {
    // let it ring, then fade
    const fade = (piece.once * RATE) | 0,
      n = length + fade;
    sides = sides.map(x => Float32Array.from({ length: n }, (_, i) => (x[i] ?? 0) * Math.min(1, (n - i) / fade) ** 2));
  } else {
    // the second pass, its end bent into what came before its start
    reseed(name);
    const [kind, level] = piece.bed,
      bed = fold(BEDS[kind](length / RATE), length / RATE);
    const tuneLevel = 10 * Math.log10((10 ** (loudness(sides[0], true) / 10) + 10 ** (loudness(sides[1], true) / 10)) / 2),
      gain = 10 ** ((level + 20 + tuneLevel - loudness(bed, true)) / 20);
    sides = sides.map((x, side) =>
      Float32Array.from({ length }, (_, i) => {
        const mix = Math.max(0, (i - length + blend) / blend);
        return (x[length + i] ?? 0) * (1 - mix) + mix * x[i] + gain * bed[(i + side * (length >> 1)) % length];
      }),
    );
  }
  const gain = 10 ** (((piece.once ? -16 : -20) - programme(sides)) / 20);
  const soft = v => (Math.abs(v) < 0.6 ? v : Math.sign(v) * (0.6 + 0.24 * Math.tanh((Math.abs(v) - 0.6) / 0.24)));
  const bytes = Buffer.alloc(sides[0].length * 4);
  sides.forEach((x, side) => x.forEach((v, i) => bytes.writeInt16LE(Math.round(soft(v * gain) * 32767), 4 * i + 2 * side)));
  execFileSync('oggenc', ['-Q', '-r', '-R', RATE, '-C', '2', '-B', '16', '-q', '3', '-s', '1', '-o', file, '-'], { input: bytes });
}
