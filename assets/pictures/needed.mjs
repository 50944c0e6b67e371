// The pictures that the game loads by name. Some names are in its code, whole or in parts; the others follow from the
// game data.
import { readdirSync, readFileSync } from 'node:fs';
import { SHEETS, placeOf } from '../drawing/sheets.mjs';

const SRC = new URL('../../src/', import.meta.url);
const named = (beginning, ends) => ends.map(end => beginning + end);

const upper = id => id[0].toUpperCase() + id.slice(1);

// Returns a list of [place, paths]: a row of the game data or "src", and the pictures that it needs. The paths lack the
// final "Prefab" that the game's code uses. A path that ends in "/" is a folder of parts.
export function needed() {
  const code = readdirSync(SRC, { recursive: true })
    .filter(name => /\.(cpp|h)$/.test(name))
    .map(name => readFileSync(new URL(name, SRC), 'utf8'))
    .join('\n');
  const found = pattern => Array.from(code.matchAll(pattern), match => match[1]);
  const each = (sheet, paths) => SHEETS[sheet].map(row => [placeOf(sheet, row), paths(row)]);
  const byCode = [
    ...found(/"((?:Icons|Slice9|Background|Menu)\/\w+)Prefab"/g),
    ...named('Icons/iconLanguage', found(/{Language::(\w+), "/g)),
    ...named('Icons/iconWeather', ['Dawn', 'Day', 'Dusk', 'Night', 'Rain', 'Storm']),
    ...named('Icons/iconShopTab', ['Gear', 'Bait', 'PowerUp', 'Coin']),
    ...named('Icons/iconProductCoin', [1, 2, 3, 4]),
    ...['Common', 'Uncommon', 'Rare', 'Epic'].flatMap(rarity => named(`Icons/find${rarity}World`, [1, 2, 3, 4])),
    ...named('Icons/rating', ['D', 'C', 'B', 'A', 'S']),
    ...named('Icons/starX', [1, 2, 3, 4, 5]),
    ...named('TextSprites/', [...Array(27).keys()]),
    ...named('Entity/Square', ['Red', 'Blue', 'Yellow']),
    'Environment/Skybox',
  ];
  return [
    ...byCode.map(path => ['src', [path]]),
    ...each('Gear', ({ Id, Type }) => {
      const folder = Type.endsWith('s') ? Type : Type + 's',
        name = upper(Id);
      return [
        `${folder}/Menu/${name}Icon`,
        ...(Type == 'AvatarFrame' ? [] : [`${folder}/Game/${name}${/Boat|Fisher/.test(Type) ? '/' : ''}`]),
      ];
    }),
    ...each('Bait', ({ Id }) => [`Baits/Game/${upper(Id)}`, `Baits/Menu/${upper(Id)}Icon`]),
    ...each('PowerUp', ({ Id }) => [`Icons/icon${upper(Id)}`]),
    ...each('Loot', ({ Id }) => [`Icons/loot${Id}`]),
    ...each('World', ({ Id, SkinId }) => [`Icons/menuBackground${upper(Id)}`, `Icons/menuPortrait${upper(Id)}`, `World/${SkinId}/`]),
    ...each('Chest', ({ ID, AssetID }) => [`Icons/icon${upper(AssetID || ID)}`, `Icons/icon${upper(AssetID || ID)}Open`]),
  ];
}
