// Turns compact scores into notes, and notes into a MIDI file.
//
// A tune is written in steps of the G major scale: "1" is G4, "1'" an octave higher, "1," an octave lower, "0" a rest.
// Each of them lasts an eighth, and each "-" after it adds another. "|" separates bars, whose length is checked.
// Chords: one for each bar, or two separated by a comma. 5 is the chord on step 5, 57 adds its seventh, and 1/3 puts
// step 3 in the bass.

// name: [General MIDI program, volume, pan (0 is left, 127 right), lowest note, highest note, middle of its chords, and
// 1 for instruments that can hold a note]
export const PLAYERS = {
  marimba: [12, 127, 52, 48, 93, 59],
  ukulele: [24, 84, 80, 55, 84, 62],
  bass: [32, 80, 64, 31, 57],
  clarinet: [71, 90, 44, 50, 86, 60, 1],
  accordion: [21, 112, 88, 53, 86, 62, 1],
  flute: [73, 106, 70, 60, 93, 72, 1],
  ocarina: [79, 88, 72, 60, 93, 72, 1],
  kalimba: [108, 127, 40, 55, 93, 64],
  musicbox: [10, 112, 74, 60, 98, 74],
  vibes: [11, 88, 46, 53, 89, 62],
  harp: [46, 92, 84, 43, 96, 60],
  pizzicato: [45, 127, 40, 48, 88, 64],
  strings: [49, 66, 64, 48, 84, 62, 1],
  bassoon: [70, 90, 54, 36, 70, 50, 1],
  drums: [40, 76, 64],
};
// General MIDI drums: kick, brush tap, brush swirl, shaker, maracas, side stick, high and low wood block, low tom, floor
// tom, and pedal hi-hat
const DRUMS = { k: 36, s: 38, w: 40, h: 82, m: 70, c: 37, b: 76, B: 77, t: 45, T: 41, p: 44 };

export const midi = step => 67 + 12 * Math.floor(step / 7) + [0, 2, 4, 5, 7, 9, 11][((step % 7) + 7) % 7];
export const mod = (a, n) => ((a % n) + n) % n;

export function tune(text, bar) {
  const notes = [];
  let t = 0;
  for (const [i, part] of text.replace(/^\|/, '').replace(/\|$/, '').split('|').entries()) {
    for (const [, digit, marks, hold] of part.replace(/\s/g, '').matchAll(/([0-7])([',]*)(-*)/g)) {
      const octave = [...marks].reduce((n, m) => n + (m === "'" ? 1 : -1), 0);
      if (+digit) notes.push({ t, d: 1 + hold.length, step: +digit - 1 + 7 * octave });
      t += 1 + hold.length;
    }
    if (t !== (i + 1) * bar) throw Error(`bar ${i + 1} is ${t - i * bar} eighths long, not ${bar}: ${part}`);
  }
  return notes;
}
// Moves a tune up or down by steps of the scale. Two steps down turn G major into E minor.
export const shift = (text, steps) =>
  text.replace(/([1-7])([',]*)/g, (_, digit, marks) => {
    const s = +digit - 1 + steps + 7 * [...marks].reduce((n, m) => n + (m === "'" ? 1 : -1), 0),
      o = Math.floor(s / 7);
    return mod(s, 7) + 1 + (o > 0 ? "'" : ',').repeat(Math.abs(o));
  });

export const chords = (text, bar) =>
  text
    .trim()
    .split(/\s+/)
    .flatMap((both, i) =>
      both.split(',').map((c, k, all) => {
        const [, root, seventh, , bass] = c.match(/^([1-7])(7?)(\/([1-7]))?$/);
        return {
          t: i * bar + (k * bar) / all.length,
          d: bar / all.length,
          steps: [0, 2, 4, ...(seventh ? [6] : [])].map(s => (+root - 1 + s) % 7),
          bass: +(bass ?? root) - 1,
        };
      }),
    );

// Chooses notes of the chord near `middle`, so that the voices move little and avoid parallel fifths and octaves with
// the bass.
function voicing(chord, last, lowest, middle, bass, lastBass) {
  const want = chord.steps.length > 3 ? chord.steps.slice(1) : chord.steps,
    options = [];
  for (let low = -14; low < 14; low++) {
    const v = [low];
    while (v.length < 3) {
      let s = v.at(-1) + 1;
      while (!want.includes(mod(s, 7))) s++;
      v.push(s);
    }
    if (want.includes(mod(low, 7)) && midi(low) >= lowest) options.push(v);
  }
  const cost = v =>
    Math.abs(midi(v[1]) - middle) * (last ? 0.8 : 1) +
    (last ? v.reduce((n, s, i) => n + Math.abs(s - last[i]) + 30 * parallel(midi(last[i]), midi(s), lastBass, bass), 0) : 0);
  return options.reduce((a, b) => (cost(b) < cost(a) ? b : a));
}
export const parallel = (a1, a2, b1, b2) =>
  a1 !== a2 && b1 !== b2 && a2 > a1 === b2 > b1 && mod(a1 - b1, 12) === mod(a2 - b2, 12) && [0, 7].includes(mod(a1 - b1, 12));

// Turns a piece into notes. In each part, an instrument plays the tune, a second voice below it ("under"), a tune of
// its own, or a pattern for each bar.
export function perform(piece) {
  const { bar = 8, form } = piece,
    notes = [],
    starts = []; // when the parts start, in eighths
  let t0 = 0,
    lastBass;
  const voices = {};
  for (const part of form) {
    starts.push(t0);
    const row = chords(part.chords, bar),
      length = row.at(-1).t + row.at(-1).d,
      song = part.tune ? tune(part.tune, bar) : [];
    if (part.tune && Math.max(...song.map(n => n.t + n.d)) > length) throw Error('tune longer than its chords');
    const chordAt = t => row.findLast(c => c.t <= t + 0.001);
    const bassLine = row.map(c => {
      const s = [-14, -21, -7].map(o => c.bass + o).filter(s => midi(s) >= 35 && midi(s) <= 52);
      const far = b => Math.abs(b - (lastBass ?? -14)) + 0.5 * Math.abs(b + 14);
      return (lastBass = s.reduce((a, b) => (far(b) < far(a) ? b : a)));
    });
    for (const [who, what] of Object.entries(part)) {
      const [, , , lowest, , middle, breath] = PLAYERS[who] ?? [];
      if (!PLAYERS[who]) continue;
      const add = (t, d, pitch, force, role) =>
        notes.push({ who, t: t0 + t, d, pitch, role, force: force * part.force * (1 + 0.12 * Math.sin((Math.PI * (t % (4 * bar))) / (4 * bar))) });
      const sing = (line, role, change = n => n.step) =>
        line.forEach(n =>
          add(
            n.t,
            n.d * (breath ? 0.96 : 1),
            midi(change(n)),
            (n.t % 2 ? 0.9 : n.t % bar ? 1 : 1.06) * { tune: 1, under: 0.82, counter: 0.74 }[role],
            role,
          ),
        );
      const [, word, steps] = what.match(/^(tune|under)([+-]\d+)?$/) ?? [];
      if (word === 'tune') sing(song, 'tune', n => n.step + +(steps ?? 0));
      else if (word)
        sing(song, 'under', n => {
          let s = n.step - 2;
          while (!chordAt(n.t).steps.includes(mod(s, 7))) s--;
          return s + +(steps ?? 0);
        });
      else if (what[0] === '|') sing(tune(what, bar), 'counter');
      else {
        const last = (voices[who] ??= {});
        row.forEach((c, i) => {
          if (who !== 'drums' && who !== 'bass') {
            last.v = voicing(c, last.v, lowest, middle, midi(bassLine[i]), last.bass);
            last.bass = midi(bassLine[i]);
            c.v = last.v;
          }
        });
        const rows = what.split(' / ');
        for (let b = 0; b < length / bar; b++)
          for (let line of rows[b % rows.length].split(' ')) {
            // If the chord changes in the middle of the bar, the new one is played as well.
            const half = line.length / 2;
            if (row.some(c => c.t === (b + 0.5) * bar) && (who === 'bass' || line[half] === '-'))
              line = line.slice(0, half) + line[0] + line.slice(half + 1);
            for (const [sign, hold] of [...line.matchAll(/([^-])(-*)/g)].map(m => [m, m[2].length])) {
              const unit = bar / line.length,
                t = b * bar + sign.index * unit,
                d = (1 + hold) * unit,
                c = chordAt(t),
                s = sign[1],
                accent = t % 2 ? 0.82 : t % bar ? 0.92 : 1;
              if (s === '.') continue;
              if (who === 'drums') add(t, 0.5, DRUMS[s], accent * (0.85 + 0.15 * Math.sin(t * 12.9)), 'drums');
              else if (who === 'bass') {
                const root = bassLine[row.indexOf(c)],
                  fifth = c.steps.includes(mod(root + 4, 7)) ? (midi(root + 4) > 53 ? root - 3 : root + 4) : root + 2;
                add(t, d * 0.92, midi({ r: root, o: root + 7, f: fifth, t: root + 2, a: root }[s]), accent, 'bass');
                Object.assign(notes.at(-1), { step: root, leads: s === 'a' });
              } else if ('xu'.includes(s))
                c.v.forEach((v, i) =>
                  add(t + (breath ? 0 : 0.09 * (s === 'x' ? i : 2 - i)), d * 0.9, midi(v), accent * (s === 'u' ? 0.62 : 0.72), 'chord'),
                );
              else add(t, d, midi(s > 3 ? c.v[s - 4] + 7 : c.v[s - 1]), accent * 0.72, 'chord');
            }
          }
      }
    }
    t0 += length;
  }
  notes.sort((a, b) => a.t - b.t);
  // For a bass note that leads to the next chord ("a" in a pattern), choose a pitch near its root that avoids parallels
  // with the other voices.
  const bass = notes.filter(n => n.role === 'bass'),
    voicesOf = ['tune', 'under', 'counter'].map(role => notes.filter(n => n.role === role).filter((n, i, all) => !i || all[i - 1].t < n.t));
  bass.forEach((n, i) => {
    if (!n.leads) return;
    const next = bass[(i + 1) % bass.length],
      from = bass[i - 1]?.pitch ?? n.pitch,
      sides = [next.step + 1, next.step - 1, next.step - 3, next.step + 2].map(midi).filter(p => p >= 31 && p <= 55);
    const bad = p =>
      voicesOf.reduce((sum, v) => {
        const k = v.findIndex(m => Math.abs(m.t - (next.t % t0)) < 0.01),
          j = v.findIndex(m => Math.abs(m.t - n.t) < 0.01);
        return (
          sum +
          (k > 0 && parallel(v[k - 1].pitch, v[k].pitch, p, next.pitch) ? 9 : 0) +
          (j > 0 && parallel(v[j - 1].pitch, v[j].pitch, from, p) ? 9 : 0)
        );
      }, 0) +
      Math.abs(p - from) / 12;
    n.pitch = sides.reduce((a, b) => (bad(b) < bad(a) ? b : a));
  });
  return { notes, length: t0, starts };
}

// Returns a MIDI file. The last notes of a jingle ring on for `once` seconds.
export function midiFile({ bpm, lilt = 0, once = 0 }, { notes, length }) {
  const TICK = 240,
    ring = (once * bpm) / 30,
    events = [],
    who = [...new Set(notes.map(n => n.who))],
    channel = {};
  let free = 0;
  const put = (t, order, ...bytes) => events.push([Math.round(t * TICK), order, bytes]);
  for (const name of who) {
    const c = (channel[name] = name === 'drums' ? 9 : free++ + (free > 9)),
      [program, volume, pan] = PLAYERS[name];
    put(0, 0, 0xc0 | c, program);
    put(0, 1, 0xb0 | c, 7, volume);
    put(0, 1, 0xb0 | c, 10, pan);
    put(0, 1, 0xb0 | c, 91, name === 'bass' ? 15 : 45);
  }
  for (const n of notes) {
    const c = channel[n.who],
      late = (Math.floor(n.t) % 2 ? lilt : 0) + 0.01 * (1 + Math.sin(7.3 * n.t + n.pitch)),
      t = n.t + late,
      force = Math.max(1, Math.min(127, Math.round(n.force * 100)));
    put(t, 3, 0x90 | c, n.pitch, force);
    put(t + n.d - late - 0.02 + (n.t + n.d > length - 0.5 ? ring : 0), 2, 0x80 | c, n.pitch, 0);
    if (PLAYERS[n.who][6] && n.role !== 'chord')
      for (let k = 0; k <= n.d; k++) put(t + k * 0.95, 2, 0xb0 | c, 11, Math.round(92 + 30 * Math.sin((Math.PI * (k + 0.6)) / (n.d + 1.2))));
  }
  const word = (n, size) => Array.from({ length: size }, (_, i) => (n >> (8 * (size - 1 - i))) & 255);
  const time = n => {
    const out = [n & 127];
    while ((n >>= 7)) out.unshift((n & 127) | 128);
    return out;
  };
  let last = 0;
  const track = [0, 0xff, 0x51, 3, ...word(Math.round(6e7 / bpm), 3)];
  for (const [t, , bytes] of events.sort((a, b) => a[0] - b[0] || a[1] - b[1])) {
    track.push(...time(t - last), ...bytes);
    last = t;
  }
  track.push(...time(Math.max(0, Math.round((length + ring) * TICK) - last)), 0xff, 0x2f, 0);
  return Buffer.from([
    ...Buffer.from('MThd'),
    ...word(6, 4),
    ...word(0, 2),
    ...word(1, 2),
    ...word(2 * TICK, 2),
    ...Buffer.from('MTrk'),
    ...word(track.length, 4),
    ...track,
  ]);
}
export const seconds = ({ bpm }, eighths) => ((eighths / 2) * Math.round(6e7 / bpm)) / 1e6;
