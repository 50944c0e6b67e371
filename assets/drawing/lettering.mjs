// Outlines of letters in the game's font, so that the logo, ratings and signs don't depend on installed fonts.
import { readFileSync } from 'node:fs';
import { inflateSync } from 'node:zlib';
import { soft } from './svg.mjs';

const FILE = weight => new URL(`../../node_modules/@fontsource/fredoka/files/fredoka-latin-${weight}-normal.woff`, import.meta.url);

function read(weight) {
  const file = readFileSync(FILE(weight)),
    tables = {};
  for (let i = 0; i < file.readUInt16BE(12); ++i) {
    const at = 44 + i * 20,
      [offset, packed, size] = [4, 8, 12].map(field => file.readUInt32BE(at + field)),
      bytes = file.subarray(offset, offset + packed);
    tables[file.toString('latin1', at, at + 4)] = packed < size ? inflateSync(bytes) : bytes;
  }
  const { head, loca, glyf, hhea, hmtx, cmap } = tables,
    em = head.readUInt16BE(18),
    long = head.readUInt16BE(50);
  const place = i => (long ? loca.readUInt32BE(i * 4) : loca.readUInt16BE(i * 2) * 2),
    widths = hhea.readUInt16BE(34);

  const glyphs = new Map(); // glyph numbers by character code, from the font's table "cmap"
  for (let i = 0; i < cmap.readUInt16BE(2); ++i) {
    const t = cmap.readUInt32BE(8 + i * 8),
      n = cmap.readUInt16BE(t + 6) / 2;
    if (cmap.readUInt16BE(t) != 4) continue;
    for (let k = 0; k < n; ++k) {
      const end = cmap.readUInt16BE(t + 14 + k * 2),
        start = cmap.readUInt16BE(t + 16 + (n + k) * 2),
        delta = cmap.readUInt16BE(t + 16 + (2 * n + k) * 2),
        at = t + 16 + (3 * n + k) * 2,
        range = cmap.readUInt16BE(at);
      for (let code = start; code <= end && code != 0xffff; ++code) {
        const found = range ? cmap.readUInt16BE(at + range + (code - start) * 2) : code;
        glyphs.set(code, found ? (found + delta) & 0xffff : 0);
      }
    }
  }
  return { em, glyf, place, glyphs, advance: i => hmtx.readUInt16BE(Math.min(i, widths - 1) * 4) };
}

// Returns the contours of a glyph. Each is a list of [x, y, whether the point is on the curve].
function contours(font, index, dx = 0, dy = 0) {
  const { glyf } = font;
  let at = font.place(index);
  if (at == font.place(index + 1)) return [];
  const count = glyf.readInt16BE(at);
  at += 10;
  if (count < 0) {
    const parts = [];
    for (let flags = 32; flags & 32;) {
      flags = glyf.readUInt16BE(at);
      const part = glyf.readUInt16BE(at + 2),
        words = flags & 1,
        x = words ? glyf.readInt16BE(at + 4) : glyf.readInt8(at + 4),
        y = words ? glyf.readInt16BE(at + 6) : glyf.readInt8(at + 5);
      parts.push(...contours(font, part, dx + x, dy + y));
      at += (words ? 8 : 6) + (flags & 8 ? 2 : flags & 64 ? 4 : flags & 128 ? 8 : 0);
    }
    return parts;
  }
  const ends = Array.from({ length: count }, (_, i) => glyf.readUInt16BE(at + i * 2)),
    n = ends[count - 1] + 1;
  at += count * 2;
  at += 2 + glyf.readUInt16BE(at);
  const flags = [];
  while (flags.length < n) {
    const flag = glyf[at++];
    for (let repeat = flag & 8 ? glyf[at++] + 1 : 1; repeat--;) flags.push(flag);
  }
  const axis = (short, same) => {
    let value = 0;
    return flags.map(flag => {
      if (flag & short) value += flag & same ? glyf[at++] : -glyf[at++];
      else if (!(flag & same)) ((value += glyf.readInt16BE(at)), (at += 2));
      return value;
    });
  };
  const xs = axis(2, 16),
    ys = axis(4, 32),
    points = flags.map((flag, i) => [xs[i] + dx, ys[i] + dy, flag & 1]);
  return ends.map((end, i) => points.slice(i ? ends[i - 1] + 1 : 0, end + 1));
}

function outline(contour, put) {
  const half = (a, b) => [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2, 1],
    n = contour.length;
  const full = contour.flatMap((p, i) => (p[2] || contour[(i + 1) % n][2] ? [p] : [p, half(p, contour[(i + 1) % n])]));
  const first = full.findIndex(p => p[2]),
    order = [...full.slice(first), ...full.slice(0, first + 1)];
  let d = `M${put(order[0])}`;
  for (let i = 1; i < order.length; ++i) d += order[i][2] ? `L${put(order[i])}` : `Q${put(order[i])} ${put(order[++i])}`;
  return d + 'Z';
}

const fonts = {};
// Returns the outline of a text as an SVG path. 0,0 is its centre, halfway between the baseline and the capitals' top.
export function words(text, size, weight = 700) {
  const font = (fonts[weight] ??= read(weight)),
    k = size / font.em,
    rise = size * .35;
  const letters = [...text].map(letter => font.glyphs.get(letter.codePointAt(0)) ?? 0),
    wide = letters.reduce((sum, i) => sum + font.advance(i), 0) * k;
  let x = -wide / 2;
  return letters
    .map(index => {
      const put = ([a, b]) => `${(x + a * k).toFixed(2)},${(rise - b * k).toFixed(2)}`,
        d = contours(font, index)
          .map(contour => outline(contour, put))
          .join('');
      x += font.advance(index) * k;
      return d;
    })
    .join('');
}

// Draws a text as on the game's screens: its outline, the same outline a little lower as a shadow, and the letters.
export function label(text, size, { face = '#FFFFFF', ink = '#3A1B10', outline: wide = .09, weight = 700 } = {}) {
  const d = words(text, size, weight),
    rim = size * wide * 2;
  return soft(d, ink, rim, `transform="translate(0 ${size * .05})"`) + soft(d, ink, rim) + soft(d, face);
}
