// What drawings may know of the game data: these columns, as SHEETS.Fish[0].Id. Pictures are made anew when one of them
// changes, and stay when it is a price or a speed.
import { readFileSync } from 'node:fs';

const COLUMNS = {
  Bait: ['Id'],
  Chest: ['ID', 'AssetID'],
  Fish: ['Id', 'WorldId', 'LengthPixel', 'HasSpecialVariant'],
  Gear: ['Id', 'Type'],
  Loot: ['Id'],
  PowerUp: ['Id'],
  World: ['Id', 'SkinId'],
};

function read(name, columns) {
  const text = readFileSync(new URL(`../../data/${name}.tsv`, import.meta.url), 'utf8');
  const [head, ...rows] = text.trimEnd().split(/\r?\n/).map(row => row.split('\t'));
  return rows.map((row, i) =>
    Object.fromEntries(
      columns.map(column => {
        const cell = row[head.indexOf(column)];
        if (cell === undefined || /\{|\.\./.test(cell))
          throw new Error(`data/${name}.tsv:${i + 2}: drawings need ${column} in every row, without formulas and ranges`);
        return [column, cell];
      }),
    ),
  );
}

export const SHEETS = Object.fromEntries(Object.entries(COLUMNS).map(([name, columns]) => [name, read(name, columns)]));

// For messages: "data/Fish.tsv:12"
export const placeOf = (name, row) => `data/${name}.tsv:${SHEETS[name].indexOf(row) + 2}`;
