// Renders every sound and every piece of music. The files are named after their resource paths.
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { Worker, isMainThread, parentPort, workerData } from 'node:worker_threads';
import { PIECES, render as renderMusic } from './music.mjs';
import { CLIPS, render as renderSound } from './sounds.mjs';
import { wave } from './synth.mjs';

export default async function make(output) {
  const names = [...Object.keys(PIECES), ...Object.keys(CLIPS)]; // music first, because it takes longest
  const work = () =>
    new Promise((done, fail) => {
      const worker = new Worker(new URL(import.meta.url), { workerData: output });
      const next = () => (names.length ? worker.postMessage(names.shift()) : worker.terminate().then(done));
      worker.on('message', next).on('error', fail);
      next();
    });
  await Promise.all(Array.from({ length: +process.env.JOBS || availableParallelism() }, work));
}

function render(name) {
  const file = join(workerData, name);
  mkdirSync(dirname(file), { recursive: true });
  if (name in CLIPS) return renderSound(name).forEach((take, i) => writeFileSync(`${file}${i ? `-${i + 1}` : ''}.wav`, wave([take])));
  const scratch = mkdtempSync(join(tmpdir(), 'music-'));
  try {
    writeFileSync(`${file}.ogg`, renderMusic(name, scratch));
  } finally {
    rmSync(scratch, { recursive: true });
  }
}

if (!isMainThread) parentPort.on('message', name => parentPort.postMessage(render(name)));
