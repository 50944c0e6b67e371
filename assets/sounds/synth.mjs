// A small synthesizer. A sound is a Float32Array at 44.1 kHz. Pitches and corner frequencies are in Hz: a number, or a
// function of the time in seconds.

export const RATE = 44100;
const TAU = 2 * Math.PI,
  at = (v, t) => (typeof v === 'function' ? v(t) : v);

let seed = 1;
export const reseed = text => {
  seed = [...text].reduce((n, c) => (n * 31 + c.charCodeAt(0)) % 2147483647, 7);
};
export const rnd = (a = 0, b = 1) => a + ((b - a) * (seed = (seed * 48271) % 2147483647)) / 2147483647;
export const times = (n, f) => Array.from({ length: n }, (_, i) => f(i));

const STEP = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };
export const hz = name => 440 * 2 ** ((STEP[name[0]] + (name[1] === '#') + 12 * name.at(-1) - 57) / 12);
export const sweep = (a, b, s) => t => a * (b / a) ** Math.min(1, t / s);
export const wobble =
  (mid, depth, rate, phase = 0) =>
  t =>
    mid * (1 + depth * Math.sin(TAU * (rate * t + phase)));

export function make(s, f) {
  const x = new Float32Array(Math.round(s * RATE));
  for (let i = 0; i < x.length; i++) x[i] = f(i / RATE);
  return x;
}

// An envelope that rises for `attack` seconds, then falls to about a third every `fall` seconds.
export const decay =
  (fall, attack = 0.002) =>
  t =>
    Math.min(1, t / attack) * Math.exp(-Math.max(0, t - attack) / fall);
// An envelope that rises softly, stays, and falls softly, each for the given number of seconds.
export const swell = (up, stay, down) => t =>
  t < up ? Math.sin(((t / up) * TAU) / 4) ** 2 : t < up + stay ? 1 : t < up + stay + down ? Math.cos((((t - up - stay) / down) * TAU) / 4) ** 2 : 0;
export const shape = (x, env) => x.map((v, i) => v * env(i / RATE));

export function tone(s, pitch, env = decay(s / 5), fm = 0, ratio = 2) {
  let p = 0;
  return make(s, t => {
    p += (TAU * at(pitch, t)) / RATE;
    return env(t) * Math.sin(p + fm * env(t) * Math.sin(p * ratio));
  });
}

// State-variable filter: kind is low, band or high; q from .5 (soft) to 20 (whistles).
export function filter(x, kind, corner, q = 0.7) {
  const k = 1 / q;
  let a = 0,
    b = 0,
    g;
  return x.map((v, i) => {
    // Updating g every 16 samples is enough, because the corner frequency changes slowly.
    if (i % 16 === 0) g = Math.tan(Math.PI * Math.min(0.45, at(corner, i / RATE) / RATE));
    const high = (v - (k + g) * a - b) / (1 + g * (g + k)),
      band = g * high + a,
      low = g * band + b;
    a = g * high + band;
    b = g * band + low;
    return kind === 'low' ? low : kind === 'high' ? high : band * k;
  });
}
export const noise = (s, env = () => 1) => make(s, t => rnd(-1, 1) * env(t));
export const hiss = (s, corner, q, env = () => 1) => shape(filter(noise(s), 'band', corner, q), env);

// Mixes sounds, each given as [start in seconds, gain, sound].
export function mix(...parts) {
  const x = new Float32Array(Math.max(...parts.map(([s, , y]) => Math.round(s * RATE) + y.length)));
  for (const [s, gain, y] of parts) {
    const o = Math.round(s * RATE);
    for (let i = 0; i < y.length; i++) x[o + i] += gain * y[i];
  }
  return x;
}

// Sounds of struck objects. partials: [frequency ratio, gain, share of the ring time] of each tone.
const struck =
  (partials, knock, corner) =>
  (f, ring = 0.15, hard = 1) =>
    mix(
      ...partials.filter(([r]) => f * r < 9000).map(([r, g, d]) => [0, r === 1 ? 1 : g * hard, tone(ring * d * 7, f * r, decay(ring * d, 0.0025))]),
      [0, knock * hard, filter(noise(0.03, decay(0.005, 0.001)), 'low', corner)],
    );
// Like a marimba bar
export const wood = struck(
  [
    [1, 1, 1],
    [3.93, 0.22, 0.35],
    [9.4, 0.05, 0.15],
  ],
  0.5,
  1800,
);
// Like a wooden box, hull or drawer
export const block = struck(
  [
    [1, 1, 1],
    [1.47, 0.5, 0.7],
    [2.09, 0.35, 0.5],
    [2.9, 0.15, 0.4],
  ],
  0.9,
  2500,
);
// Like a soft bell of brass
export const bell = struck(
  [
    [1, 1, 1],
    [1.004, 0.5, 1.1],
    [2.76, 0.2, 0.45],
    [5.4, 0.05, 0.2],
  ],
  0.1,
  3000,
);
// Like glass, for sparkles
export const glass = struck(
  [
    [1, 1, 1],
    [2, 0.3, 0.7],
    [3.01, 0.12, 0.5],
  ],
  0.05,
  3000,
);

// A plucked string: noise in a feedback loop that damps high frequencies.
export function pluck(s, f, bright = 0.5, hold = 0.995) {
  const d = RATE / f - (1 - bright) / bright,
    n = Math.floor(d),
    part = d - n,
    y = new Float32Array(Math.round(s * RATE));
  const start = filter(noise(n / RATE + 0.001), 'low', 3500);
  let low = 0;
  for (let i = 0; i < y.length; i++) {
    const back = (y[i - n] || 0) * (1 - part) + (y[i - n - 1] || 0) * part;
    low += bright * (back - low);
    y[i] = (i < n ? start[i] : 0) + hold * low;
  }
  return shape(y, t => Math.min(1, ((s - t) / s) * 3));
}

// A bubble: a short tone that rises.
export const drop = (f, ring = 0.03, rise = 1.6) => tone(ring * 7, sweep(f, f * rise, ring * 4), decay(ring, 0.003));
export const bubbles = (n, s, low, high, ring = 0.02) =>
  mix(
    ...times(n, () => {
      const f = low * (high / low) ** rnd(),
        late = rnd() ** 1.5;
      return [s * late, rnd(0.3, 1) * (1 - 0.85 * late) * (low / f) ** 0.4, drop(f, ring * rnd(0.6, 1.6), rnd(1.2, 1.9))];
    }),
  );

// Reverb of a small wooden room: four comb filters that damp high frequencies, then two all-pass filters.
export function room(x, wet = 0.2, size = 1, tail = 0.5) {
  const dry = mix([0, 1, x], [x.length / RATE, 0, new Float32Array((tail * RATE) | 0)]);
  let y = new Float32Array(dry.length);
  for (const ms of [29.7, 37.1, 41.1, 43.7]) {
    const n = Math.round((ms * size * RATE) / 1000),
      ring = new Float32Array(n);
    let low = 0;
    for (let i = 0; i < y.length; i++) {
      const v = ring[i % n];
      low += 0.35 * (v - low);
      ring[i % n] = dry[i] + 0.74 * low;
      y[i] += v / 4;
    }
  }
  for (const ms of [5, 1.7]) {
    const n = Math.round((ms * size * RATE) / 1000),
      ring = new Float32Array(n);
    y = y.map((v, i) => {
      const back = ring[i % n],
        into = v + 0.6 * back;
      ring[i % n] = into;
      return back - 0.6 * into;
    });
  }
  return mix([0, 1, dry], [0, wet * 2, y]);
}

// Makes a loop of `s` seconds. The rest of the sound is mixed into the start, so that the loop has no seam.
export function fold(x, s) {
  const y = new Float32Array(Math.round(s * RATE));
  x.forEach((v, i) => {
    y[i % y.length] += v;
  });
  return y;
}
// Steady noise for a loop. Its end fades out while its start fades in; fold() lays one over the other.
export const steady = (s, f, over = 0.5) => shape(f(s + over), t => Math.sin((Math.min(1, t / over, (s + over - t) / over) * TAU) / 4));

// Loudness in LUFS, as defined by ITU-R BS.1770.
const biquad = (x, b0, b1, b2, a1, a2) => {
  let p = 0,
    q = 0;
  return x.map(v => {
    const y = b0 * v + p;
    p = b1 * v - a1 * y + q;
    q = b2 * v - a2 * y;
    return y;
  });
};
function asHeard(x) {
  let k = Math.tan((Math.PI * 1681.9745) / RATE),
    d = 1 + k / 0.70717524 + k * k;
  const h = 10 ** (3.99984385 / 20),
    m = h ** 0.49966677;
  const y = biquad(
    x,
    (h + (m * k) / 0.70717524 + k * k) / d,
    (2 * (k * k - h)) / d,
    (h - (m * k) / 0.70717524 + k * k) / d,
    (2 * (k * k - 1)) / d,
    (1 - k / 0.70717524 + k * k) / d,
  );
  k = Math.tan((Math.PI * 38.13547) / RATE);
  d = 1 + k / 0.50032704 + k * k;
  return biquad(y, 1, -2, 1, (2 * (k * k - 1)) / d, (1 - k / 0.50032704 + k * k) / d);
}
const lufs = power => -0.691 + 10 * Math.log10(Math.max(power, 1e-12));
const mean = list => list.reduce((sum, v) => sum + v, 0) / (list.length || 1);

// The power of each window of 0.4 s, one every 0.1 s. Windows at the ends are padded with silence.
function stretches(x) {
  const y = asHeard(x),
    hop = 0.1 * RATE,
    tenths = times(Math.ceil(y.length / hop), i => y.subarray(i * hop, (i + 1) * hop).reduce((sum, v) => sum + v * v, 0));
  return times(tenths.length + 3, i => mean([0, 1, 2, 3].map(k => tenths[i - k] ?? 0)) / hop);
}
// Loudness of a sound that plays on both channels: its loudest 0.4 s, or the mean of the whole.
export const loudness = (x, whole = false) =>
  lufs(2 * (whole ? asHeard(x).reduce((sum, v) => sum + v * v, 0) / x.length : Math.max(...stretches(x))));
// Loudness of a piece of music, given as [left, right]. Passages that are much softer than the rest don't count.
export function programme(sides) {
  const [left, right] = sides.map(stretches),
    all = left
      .map((v, i) => v + right[i])
      .slice(3, -3)
      .filter(v => lufs(v) > -70);
  return lufs(mean(all.filter(v => lufs(v) > lufs(mean(all)) - 10)));
}

// Returns a WAV file with 16-bit samples, or with floating-point samples, which may exceed full scale.
export function wave(sides, floating = false) {
  const bytes = floating ? 4 : 2,
    frame = bytes * sides.length,
    size = frame * sides[0].length,
    b = Buffer.alloc(44 + size);
  b.write('RIFF');
  b.writeUInt32LE(36 + size, 4);
  b.write('WAVEfmt ', 8);
  b.writeUInt32LE(16, 16);
  b.writeUInt16LE(floating ? 3 : 1, 20);
  b.writeUInt16LE(sides.length, 22);
  b.writeUInt32LE(RATE, 24);
  b.writeUInt32LE(RATE * frame, 28);
  b.writeUInt16LE(frame, 32);
  b.writeUInt16LE(8 * bytes, 34);
  b.write('data', 36);
  b.writeUInt32LE(size, 40);
  sides.forEach((x, side) =>
    x.forEach((v, i) => {
      const place = 44 + i * frame + side * bytes;
      if (floating) b.writeFloatLE(v, place);
      else b.writeInt16LE(Math.round(32767 * Math.max(-1, Math.min(1, v))), place);
    }),
  );
  return b;
}
