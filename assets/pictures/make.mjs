// Draws all pictures and packs them into pages. An SVG file in a folder here, such as assets/Icons/iconShop.svg,
// replaces the drawing with the same path from assets/drawing.
import { execFileSync } from 'node:child_process';
import { readdirSync, readFileSync, writeFileSync, rmSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { everything } from '../drawing/drawings.mjs';
import { needed } from './needed.mjs';

const ASSETS = fileURLToPath(new URL('..', import.meta.url));

// Reads the SVG files in assets. They are in folders that begin with a capital letter, like the game's resource paths.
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
const ALONE = 160 * 160; // pixels; a larger picture for the user interface has a page of its own

const isAtSea = path => /^(World|Particles|Environment|\w+\/Game)\//.test(path);

// Returns the page of a picture. Pictures that are seen together share one, so that the game loads little that isn't
// seen: the parts of a creature or a boat, the scenery of a sea, what all seas share, and the small pictures of the
// user interface.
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
    throw new Error(`${path}: an attribute of its <svg> element is missing or invalid`);
  // Without the tint, so that drawings that differ only in their tint are drawn once.
  const bytes = Buffer.from(svg.replace(/ data-tint="[^"]*"/, ''));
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
    missing = needed().flatMap(([place, wanted]) => wanted.filter(path => !isDrawn(path)).map(path => `${place}: there is no drawing ${path}`));
  if (missing.length) throw new Error([...missing, 'Draw it in assets/drawing, or put an SVG of that path into assets'].join('\n'));

  const list = join(output, 'drawings');
  writeFileSync(list, Buffer.concat([...byPath].flatMap(entry)));
  execFileSync(join(tools, 'picture_build'), [list, output], { stdio: 'inherit' });
  rmSync(list);
  writeFileSync(join(output, 'parts.json'), JSON.stringify(facts));
}
