// The game's music: six pieces for times of day and weather, based on three tunes and a lullaby, and two jingles.
// Set SOUND_FONT to the path of a sound font to use it instead of Debian's.
import { execFileSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { midiFile, perform, seconds, shift } from './band.mjs';
import { RATE, filter, fold, loudness, mix, programme, reseed, shape, swell, wave } from './synth.mjs';
import { BEDS } from './sounds.mjs';

// First tune. Part A rises and falls like a cast line, then repeats a step higher. Part B is broad, like the open sea.
const A = '|5, 1 3-- 2 1 2|3-- 1 6,---|6, 2 4-- 3 2 3|4-- 2 7,---|5, 1 3-- 5 6 5|6-- 4 1---|2 3 4- 3 2 7,-|1----- 0-|';
const B = "|6--- 5 6 4-|3----- 1 3|4--- 3 4 2-|5----- 4 5|6--- 5 6 1'-|7--- 5- 3-|4--- 3- 2-|7,--- 2---|";
const A_CHORDS = '1 6 2 57 1/3 4 2,57 1',
  B_CHORDS = '4 1/3 2 57 4 3/5 2 57';
// Second voices for A and B: a tenor that moves while the tune rests
const A_TENOR = '|3,-------|3,--- 3,- 5,-|4,-------|4,--- 2,---|1,--- 5,- 1,-|1,--- 4,---|4,-------|3,----- 0-|';
const B_TENOR = '|1-------|1--- 5,---|6,-------|7,-------|1--- 6,---|5,--- 7,---|6,-------|5,--- 2,---|';
// A livelier version of A for the day, with the long notes broken up
const A_DANCE = '|5, 1 3- 3 2 1 2|3- 3 1 6,- 1 6,|6, 2 4- 4 3 2 3|4- 4 2 7,- 2 7,|5, 1 3- 3 5 6 5|6- 6 4 1- 4 6|2 3 4- 3 2 7,-|1- 1 5, 1---|';
// Second tune, for dawn and dusk. Part C falls to the tonic over a falling bass. Part D rises again.
const C = '|5--- 3- 1-|2--- 5,- 7,-|1--- 3- 6-|5----- 3-|6--- 5- 4-|5--- 3---|4- 3- 2- 7,-|1----- 0-|';
const D = "|6,- 1- 3---|2- 3- 5---|4- 6--- 4-|5----- 3-|2- 4- 6---|1'--- 6- 3-|4- 6- 5- 4-|2--- 7,---|";
const C_CHORDS = '1 5/7 6 3 4 1/3 2,57 1',
  D_CHORDS = '6 3 4 1/3 2 6 4 57';
const C_DANCE = '|5-- 6 5 3 1-|2-- 3 2 5, 7,-|1-- 2 3- 6-|5--- 6 5 3-|6-- 5 6 5 4-|5-- 4 3---|4 5 4 3 2- 7,-|1----- 0-|';
// Waltzes for dusk: two bars replace each bar of the original.
const C_WALTZ = '|5--- 3-|1--- 3-|2--- 5,-|7,-----|1--- 3-|6-----|5--- 3-|5-----|6--- 5-|4--- 6-|5--- 4-|3-----|4--- 3-|2--- 7,-|1-----|1--- 0-|';
const D_WALTZ = "|6,- 1- 3-|3-----|2- 3- 5-|5-----|4- 6- 4-|6-----|5--- 3-|1-----|2- 4- 6-|6-----|1'--- 6-|3-----|4- 6- 5-|4-----|2--- 7,-|2-----|";
const B_WALTZ = "|6--- 5-|6--- 4-|3-----|3- 1- 3-|4--- 3-|4--- 2-|5-----|5- 4- 5-|6--- 5-|6--- 1'-|7-----|5--- 3-|4--- 3-|4--- 2-|7,-----|2-----|";
// Third tune. It begins with a minor chord, and a clarinet answers in the gaps (E_ANSWER).
const E = "|6-- 7 1'- 7 6|6-- 4-- 0-|5-- 6 5- 3 1|2-- 7,-- 0-|6-- 7 1'- 7 6|6-- 1'-- 6-|6 5 4- 5 4 2-|1-- 1-- 0-|";
const E_CHORDS = '6 4 1 5 6 4 2,57 1',
  E_ANSWER = '|1-------|1--- 0- 1 2|3--- 1---|7,--- 0- 2 7,|1-------|1--- 4-- 3|4--- 2---|3----- 0-|';
// Lullaby for the night. Its bass stays on one note for four bars, and it reaches the tonic only at the end.
const N = "|3--- 1- 6-|5----- 2-|3--- 6- 1'-|7----- 5-|1'--- 5- 3-|2--- 3- 5-|6--- 5- 2-|3----- 0-|";
const N_CHORDS = '47 5/4 47 5/4 67 37 2,57 1';
// For rain and storm: all tunes except the second, two steps lower, in E minor
const A_LOW = shift(A, -2),
  B_LOW = shift(B, -2),
  A_LOW_CHORDS = '6 4 57 37 6 2 5,37 6',
  B_LOW_CHORDS = '2 6 5 37 2 1/3 5 37',
  E_LOW = shift(E, -2),
  E_LOW_CHORDS = '4 2 6 37 4 2 57,37 6',
  N_LOW = shift(N, -2),
  N_LOW_CHORDS = '27 3/2 27 3/2 47 17 2,37 6';

// Patterns for the accompaniment. A slash separates bars, and a space separates lines that sound together. All signs of
// a line last equally long: "." is a rest, and "-" holds the note before it. The others depend on the instrument:
//   bass    r, t, f and o are the root, third, fifth and octave; a leads to the next chord
//   drums   see DRUMS in band.mjs
//   others  x is the whole chord, and u the same, softer and strummed the other way; 1 to 3 are single notes of the
//           chord, from low to high, and 4 to 6 the same notes an octave higher
// round() plays one bar three times, and then another.
const shaker = 'hhhhhhhh',
  soft = 'h.h.h.h. / h.h.h.h. / h.h.h.h. / h.h.h.hh',
  round = (bar, fourth) => [bar, bar, bar, fourth].join(' / ');
const brush = round('k...s... ' + shaker, 'k..ks.ss ' + shaker),
  jump = round('k..ks.k. ' + shaker, 'k..ks.ss ' + shaker);
const strum = round('x.xu.uxu', 'x.xux-.u'),
  walk = round('r--f--a-', 'r-f-r-a-'),
  calypso = round('x--x--x-', 'x--x--xu'),
  calypsoDrums = round('k..s..k. ' + shaker, 'k..s..ss ' + shaker);

// A piece plays its parts in a loop. The last part has no tune, so that the water is heard for about half a minute. The
// game can start with any of the other parts.
export const PIECES = {
  // For the day, and for any weather without a piece of its own
  'Ambiant/Water': {
    bpm: 120,
    lilt: 0.1,
    bed: ['Birds', -17],
    form: [
      { chords: '1 4 1 57', force: 0.74, ukulele: strum, marimba: '1.23.13.', bass: walk, drums: soft },
      { tune: A, chords: A_CHORDS, force: 0.7, marimba: 'tune+7', ukulele: strum, accordion: '..x...x.', bass: walk, drums: brush },
      { tune: B, chords: B_CHORDS, force: 0.76, ocarina: 'tune', clarinet: B_TENOR, marimba: '13231323', ukulele: strum, bass: walk, drums: brush },
      {
        tune: A_DANCE,
        chords: A_CHORDS,
        force: 0.78,
        marimba: 'tune+7',
        clarinet: A_TENOR,
        ukulele: strum,
        accordion: '..x...x.',
        bass: 'r-rf--a-',
        drums: jump,
      },
      { tune: E, chords: E_CHORDS, force: 0.82, marimba: 'tune+7', clarinet: E_ANSWER, ukulele: calypso, bass: 'r--f--a-', drums: calypsoDrums },
      {
        chords: '4 1/3 2 57 1 4 1 4 6 4 2 57 1 4 57',
        force: 0.74,
        clarinet: '|0--- 6- 4-|3------ 0|0--- 4- 2-|7,------ 0|',
        ukulele: 'x---x-.u / x-------',
        marimba: '........ / 1.2.3...',
        bass: 'r-------',
      },
    ],
  },

  'Ambiant/Dawn': {
    bpm: 80,
    bed: ['Birds', -17],
    form: [
      { tune: C, chords: C_CHORDS, force: 0.54, flute: 'tune', harp: '1.2.3.2.', strings: 'x-------', bass: 'r-------' },
      { tune: D, chords: D_CHORDS, force: 0.64, clarinet: 'tune', harp: '12313231', strings: 'x-------', bass: 'r-----a-', drums: soft },
      { tune: C_DANCE, chords: C_CHORDS, force: 0.62, flute: 'tune', vibes: 'tune+7', clarinet: 'under', harp: '1.2.3.2.', bass: 'r-------', drums: soft },
      {
        chords: '4 1/3 2 57 1 4 1 4 2 57',
        force: 0.54,
        flute: '|6--- 5---|3--- 1---|4--- 2---|7,------ 0|',
        harp: '1.2.3... / 1.......',
        strings: 'x-------',
        bass: 'r-------',
      },
    ],
  },

  'Ambiant/Dusk': {
    bpm: 112,
    bar: 6,
    bed: ['Water', -17],
    form: [
      {
        tune: B_WALTZ,
        chords: '4 4 1/3 1/3 2 2 57 57 4 4 5 5 2 2 57 57',
        force: 0.64,
        accordion: 'tune',
        vibes: '..x.x.',
        bass: 'r-----',
      },
      {
        tune: D_WALTZ,
        chords: '6 6 3 3 4 4 1/3 1 2 2 6 6 4 4 57 57',
        force: 0.72,
        clarinet: 'tune',
        vibes: '1-2-3-',
        ukulele: '..x.x.',
        bass: 'r-----',
        drums: '..s.s.',
      },
      {
        tune: C_WALTZ,
        chords: '1 1 5/7 5/7 6 6 3 3 4 4 1/3 1/3 2 57 1 1',
        force: 0.7,
        accordion: 'tune',
        vibes: 'tune+7',
        ukulele: '..x.x.',
        bass: 'r-----',
        drums: '..s.s.',
      },
      {
        chords: '4 4 1/3 1/3 2 2 57 57 1 1 4 4 57 57 1 1',
        force: 0.7,
        vibes: '1-2-3- / ......',
        ukulele: '...... / ..x.x.',
        clarinet: '|6-----|5- 4-0-|3-----|1- 0---|4-----|3- 2-0-|2-----|0-----|3-----|5- 0---|6-----|4- 0---|2-----|7,- 0---|1-----|0-----|',
        bass: 'r-----',
      },
    ],
  },

  'Ambiant/Night': {
    bpm: 66,
    bed: ['Water', -17],
    form: [
      { tune: N, chords: N_CHORDS, force: 0.56, musicbox: 'tune+7', kalimba: '1.2.3.2.', strings: 'x-------', bass: 'r-------' },
      { tune: A, chords: '67 47 27 57 67 4 2,57 1', force: 0.6, ocarina: 'tune', kalimba: '1.3.2.3.', strings: 'x-------', bass: 'r-------' },
      {
        chords: '47 1/3 27 57 67 47 27 57',
        force: 0.56,
        musicbox: '|0--- 3- 1-|0--- 5- 3-|0--- 4- 2-|0--- 2- 7, 6,|',
        kalimba: '1.2.3... / 1.......',
        strings: 'x-------',
        bass: 'r-------',
      },
    ],
  },

  'Ambiant/Rain': {
    bpm: 92,
    bed: ['Rain', -11],
    form: [
      { chords: '6 4 2 37', force: 0.66, pizzicato: '1.32.13.', kalimba: '..3...2.', vibes: 'x-------', bass: 'r-----a-' },
      { tune: A_LOW, chords: A_LOW_CHORDS, force: 0.64, clarinet: 'tune', pizzicato: '1.32.13.', kalimba: '..3...2.', bass: 'r-----a-' },
      { tune: B_LOW, chords: B_LOW_CHORDS, force: 0.7, flute: 'tune', vibes: 'x---....', pizzicato: '1.32.13.', bass: walk, drums: soft },
      {
        tune: N_LOW,
        chords: N_LOW_CHORDS,
        force: 0.68,
        clarinet: 'tune',
        marimba: 'tune+7',
        pizzicato: '1.32.13.',
        vibes: 'x---....',
        bass: walk,
        drums: soft,
      },
      {
        chords: '6 4 6 4 2 5 1 4 2 37',
        force: 0.56,
        pizzicato: '1..3..2. / ........',
        kalimba: '........ / ..3...2.',
        vibes: 'x-------',
        bass: 'r-------',
      },
    ],
  },

  'Ambiant/Storm': {
    bpm: 138,
    bed: ['Storm', -11],
    form: [
      { chords: '6 4 2 37', force: 0.8, marimba: '13231323', bass: 'r.rr.ra.', drums: 't..t..T.' },
      {
        tune: A_LOW,
        chords: A_LOW_CHORDS,
        force: 0.76,
        clarinet: 'tune',
        accordion: 'tune+7',
        marimba: '13231323',
        bass: 'r.rr.ra.',
        drums: 't..t..T. ' + shaker,
      },
      {
        tune: E_LOW,
        chords: E_LOW_CHORDS,
        force: 0.82,
        flute: 'tune+7',
        accordion: 'tune',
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
        flute: 'tune+7',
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
        chords: '2 6 5 37 6 4 6 4 2 6 4 2 6 4 37 37',
        force: 0.62,
        bassoon: '|2,--- 4,---|3,--- 1,---|2,--- 7,,---|5,,--- 0---|',
        marimba: '1..3..2. / ........',
        bass: 'r-------',
        drums: 't......T / ........',
      },
    ],
  },

  'Jingles/LevelUp': {
    bpm: 144,
    once: 1.6,
    form: [
      {
        tune: "|5, 1 3- 4 6 1'-|7 5 7 2' 1'---|",
        chords: '1,4 57,1',
        force: 0.9,
        marimba: 'tune+7',
        clarinet: 'tune',
        ukulele: 'x.xux---',
        accordion: '....x---',
        bass: 'r-r-r---',
        drums: 'k..ks... / s.k.....',
      },
    ],
    // Other tunes over the same chords, for variety: new players level up often.
    takes: ["|3 5 1'- 6 1' 6-|5 7 2' 7 1'---|", "|1 3 5- 4 6 1'-|2' 7 5 4 3---|"],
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

// Renders a MIDI file with FluidSynth. Returns [left, right].
function played(midi, folder) {
  const score = join(folder, 'score.mid'),
    recording = join(folder, 'band.raw'),
    options = {
      'synth.chorus.active': 0,
      'synth.reverb.room-size': 0.45,
      'synth.reverb.damp': 0.4,
      'synth.reverb.level': 0.6,
      'synth.dynamic-sample-loading': 1, // loads only the instruments of this piece
    };
  writeFileSync(score, midi);
  execFileSync(
    'fluidsynth',
    [
      ...['-niq', '-r', RATE, '-g', 0.5, '-T', 'raw', '-O', 's16', '-F', recording],
      ...Object.entries(options).flatMap(([name, value]) => ['-o', `${name}=${value}`]),
      ...[font(), score],
    ],
    { stdio: 'ignore' },
  );
  const samples = new Int16Array(readFileSync(recording).buffer);
  return [0, 1].map(side => Float32Array.from({ length: samples.length >> 1 }, (_, i) => samples[2 * i + side] / 32768));
}

// Returns where the game can start a piece, in eighths. The game fades music in for two seconds, so it starts some bars
// before a tune. Otherwise the first notes would be lost.
function entries(piece, { starts, length }) {
  const { bar = 8, form } = piece,
    lead = bar * Math.ceil(2 / seconds(piece, bar));
  return starts.slice(0, -1).map((t, i) => (form[i].tune ? (t - lead + length) % length : t));
}

// Returns an Ogg file with all takes of a piece. Its START comments tell the game where it can begin. Samples may
// exceed full scale, because the game plays music at a low volume.
export function render(name, folder) {
  const { takes: tunes = [], ...piece } = PIECES[name],
    score = perform(piece),
    takes = [piece, ...tunes.map(tune => ({ ...piece, form: [{ ...piece.form[0], tune }] }))].map(take => record(name, take, folder)),
    length = takes[0][0].length / RATE,
    starts = piece.once ? takes.map((_, i) => i * length) : entries(piece, score).map(t => seconds(piece, t));
  return execFileSync('oggenc', ['-Q', '-q', 3, '-s', 1, ...starts.flatMap(t => ['-c', `START=${Math.round(t * RATE)}`]), '-o', '-', '-'], {
    input: wave(
      [0, 1].map(side => mix(...takes.map((take, i) => [i * length, 1, take[side]]))),
      true,
    ),
    maxBuffer: 1e8,
  });
}

// Renders one take of a piece, with the sounds of its weather. Returns [left, right].
function record(name, piece, folder) {
  const score = perform(piece),
    length = seconds(piece, score.length);
  let sides = played(midiFile(piece, score), folder).map(x => filter(x, 'high', 45));
  const level = programme(sides);
  if (piece.once)
    sides = sides.map(x => shape(x.slice(0, (length + piece.once) * RATE), t => Math.min(1, (length + piece.once - t) / piece.once) ** 2));
  else {
    reseed(name);
    const [kind, below] = piece.bed,
      half = length / 2,
      bed = fold(BEDS[kind](half), half),
      under = 10 ** ((level + below - loudness(bed, true)) / 20),
      calm = seconds(piece, score.starts.at(-1)),
      tide = swell(5, length - calm - 8, 3); // the weather gets louder while there is no tune
    sides = sides.map((x, side) =>
      fold(x, length).map((v, i) => v + under * (1 + tide(Math.max(0, i / RATE - calm))) * bed[(i + side * RATE) % bed.length]),
    );
  }
  const gain = 10 ** (((piece.once ? -21 : -14) - level) / 20);
  return sides.map(x => x.map(v => v * gain));
}
