// The game's only font: Fredoka in three weights, and M PLUS Rounded for the letters that Fredoka lacks, because
// players' names may contain them.
import { execFileSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { join } from 'node:path';

const file = (family, part, weight) =>
  fileURLToPath(new URL(`../../node_modules/@fontsource/${family}/files/${family}-${part}-${weight}-normal.woff`, import.meta.url));
const others = ['latin', 'latin-ext', 'vietnamese', 'cyrillic', 'cyrillic-ext', 'greek'].map(part => file('m-plus-rounded-1c', part, 800));

export default function make(output, tools) {
  const weights = [500, 600, 700].map(weight =>
    `${weight}=${[file('fredoka', 'latin', weight), file('fredoka', 'latin-ext', weight), ...others]}`);
  execFileSync(join(tools, 'font_build'), [output, ...weights]);
}
