// Turns all drawings into pages of pictures. An SVG in a folder here (assets/Icons/iconShop.svg) replaces the drawing of
// the same path that assets/drawing makes.
import { execFileSync } from 'node:child_process';
import { readdirSync, readFileSync, writeFileSync, rmSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { everything } from '../drawing/drawings.mjs';
import { needed } from './needed.mjs';

const ASSETS = fileURLToPath(new URL('..', import.meta.url));

// The authored drawings: folders of assets that begin with a capital, as resource paths do.
export function authored() {
  const found = [];
  const walk = folder => {
    for (const entry of readdirSync(join(ASSETS, folder), { withFileTypes: true })) {
      const path = folder ? `${folder}/${entry.name}` : entry.name;
      if (entry.isDirectory() && (folder || /^[A-Z]/.test(entry.name))) walk(path);
      else if (folder && path.endsWith('.svg')) found.push([path.slice(0, -4), readFileSync(join(ASSETS, path), 'utf8')]);
    }
  };
  walk('');
  return found;
}

const SCREEN_PPU = 33.75,
  SEA_PPU = 100;
const ALONE = 160 * 160; // pixels: a larger picture of a screen has a page of its own

const isAtSea = path => /^(World|Particles|Environment|\w+\/Game)\//.test(path);

// What is seen together shares a page, so that no more is in memory than is seen: the parts of a creature or a boat, the
// scenery of a world, what floats in every world, and the small things that screens are made of.
function pageOf(path, pixels) {
  const [folder, , , part] = path.split('/');
  if (folder == 'World') return dirname(path);
  if (isAtSea(path)) return part && folder != 'Fishers' ? dirname(path) : 'sea';
  return pixels > ALONE ? path : 'screen';
}

function entry([path, svg]) {
  const root = svg.match(/<svg\b[^>]*>/)?.[0] ?? '';
  const attribute = name => root.match(new RegExp(`\\b${name}="([^"]*)"`))?.[1];
  const data = name => attribute(`data-${name}`);
  const borders = data('borders');
  const scale = data('scale') ?? 1;
  const fields = [
    path,
    data('group') ?? pageOf(path, attribute('width') * attribute('height') * scale ** 2),
    data('mode') ?? (borders ? 'whole' : 'trim'),
    scale,
    data('ppu') ?? (isAtSea(path) ? SEA_PPU : SCREEN_PPU),
    ...(data('pivot') ?? '.5 .5').split(/[ ,]+/),
    ...(borders ?? '0 0 0 0').split(/[ ,]+/),
    ...[1, 3, 5].map(i => parseInt((data('tint') ?? '#ffffff').slice(i, i + 2), 16)),
  ];
  if (fields.length != 14 || fields.some(field => /\s/.test(`${field}`) || field === ''))
    throw new Error(`${path}: its root element says something that is not understood`);
  const bytes = Buffer.from(svg.replace(/ data-tint="[^"]*"/, '')); // equal ones are drawn once, in whatever light
  return [Buffer.from(`${fields.join(' ')} ${bytes.length}\n`), bytes, Buffer.from('\n')];
}

export default function make(output, tools) {
  const { drawings, facts } = everything(),
    byPath = new Map();
  for (const [path, svg] of drawings) {
    if (byPath.has(path)) throw new Error(`${path} is drawn twice`);
    byPath.set(path, svg);
  }
  for (const [path, svg] of authored()) byPath.set(path, svg);
  const paths = [...byPath.keys()],
    isDrawn = path => (path.endsWith('/') ? paths.some(other => other.startsWith(path)) : byPath.has(path)),
    missing = needed().flatMap(([place, wanted]) => wanted.filter(path => !isDrawn(path)).map(path => `${place}: nobody has drawn ${path}`));
  if (missing.length) throw new Error([...missing, 'Draw it in assets/drawing, or put an SVG of that path into assets'].join('\n'));

  const list = join(output, 'drawings');
  writeFileSync(list, Buffer.concat([...byPath].flatMap(entry)));
  execFileSync(join(tools, 'picture_build'), [list, output], { stdio: 'inherit' });
  rmSync(list);
  writeFileSync(join(output, 'parts.json'), JSON.stringify(facts));
}
