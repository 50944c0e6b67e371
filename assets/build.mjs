// Makes the game's fonts, pictures and sounds: node assets/build.mjs TOOLS OUTPUT STEP...
// TOOLS is the folder of the built asset tools. A step is a folder here with a make.mjs, whose default export,
// make(output, tools), fills the output folder. A step runs only if its inputs have changed: results are cached under a
// hash of the inputs, and shared by all build folders of this checkout.

import { createHash } from 'node:crypto';
import { existsSync, lstatSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, symlinkSync, utimesSync } from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { SHEETS } from './drawing/sheets.mjs';
import { needed } from './pictures/needed.mjs';

const HERE = dirname(fileURLToPath(import.meta.url));
const KEPT = resolve(HERE, '../build/kept-assets');
const KEPT_FOR = 24 * 3_600_000; // in milliseconds; a result that no build has used for this long is deleted

// Inputs of each step besides its own folder, which also holds the source of its tool: files, folders, and data that is
// hashed as JSON
const STEPS = {
  fonts: ['../package-lock.json'],
  get pictures() { // only computed for this step, because it reads all the source code
    return ['drawing', ...readdirSync(HERE).filter(name => /^[A-Z]\w*$/.test(name)), '../package-lock.json', SHEETS, needed()];
  },
  sounds: [],
};

function* files(path) {
  if (!existsSync(path)) return;
  if (!lstatSync(path).isDirectory()) return yield path;
  for (const name of readdirSync(path).sort()) yield* files(join(path, name));
}

function hashOf(name, reads) {
  const hash = createHash('sha256');
  for (const read of [name, ...reads]) {
    if (typeof read != 'string') hash.update(JSON.stringify(read));
    else for (const file of files(join(HERE, read))) hash.update(relative(HERE, file)).update('\0').update(readFileSync(file));
  }
  return hash.digest('hex').slice(0, 16);
}

async function run(name, reads, tools, output) {
  const make = join(HERE, name, 'make.mjs');
  if (!existsSync(make)) return;
  const kept = join(KEPT, `${name}-${hashOf(name, reads)}`);
  if (!existsSync(kept)) {
    const started = Date.now();
    const unfinished = `${kept}.${process.pid}`;
    mkdirSync(unfinished, { recursive: true });
    await (await import(pathToFileURL(make))).default(unfinished, tools);
    if (existsSync(kept)) rmSync(unfinished, { recursive: true }); // another build has finished first
    else renameSync(unfinished, kept);
    console.log(`Made ${name} in ${((Date.now() - started) / 1000).toFixed(1)} s`);
  }
  const now = new Date();
  utimesSync(kept, now, now);
  const link = join(output, name);
  rmSync(link, { recursive: true, force: true });
  symlinkSync(kept, link);
  for (const path of readdirSync(KEPT).filter(entry => entry.startsWith(`${name}-`)).map(entry => join(KEPT, entry)))
    if (now - statSync(path).mtimeMs > KEPT_FOR) rmSync(path, { recursive: true });
}

const [tools, output] = process.argv.slice(2, 4).map(path => resolve(path));
const steps = process.argv.slice(4);
mkdirSync(output, { recursive: true });
mkdirSync(KEPT, { recursive: true });
const results = await Promise.allSettled(steps.map(name => run(name, STEPS[name], tools, output)));
for (const { reason } of results.filter(result => result.status === 'rejected')) {
  console.error(reason?.name == 'Error' ? reason.message : reason); // a mistake in the drawings or the data needs no stack trace
  process.exitCode = 1;
}
