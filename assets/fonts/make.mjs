// The game's one font, Fredoka, in the three weights it uses.
import { execFileSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { join } from 'node:path';

const FILES = fileURLToPath(new URL('../../node_modules/@fontsource/fredoka/files', import.meta.url));

export default function make(output, tools) {
  const weights = [500, 600, 700].map(weight =>
    `${weight}=${['latin', 'latin-ext'].map(part => join(FILES, `fredoka-${part}-${weight}-normal.woff`)).join()}`);
  execFileSync(join(tools, 'font_build'), [output, ...weights]);
}
