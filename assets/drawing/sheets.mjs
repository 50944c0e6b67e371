// The game data that drawings can use: the columns below, such as SHEETS.Fish[0].Id. Pictures are rebuilt if one of
// these columns changes, but not if another one does, such as a price.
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

// Where a row is, for error messages, such as "data/Fish.tsv:12"
export const placeOf = (name, row) => `data/${name}.tsv:${SHEETS[name].indexOf(row) + 2}`;
