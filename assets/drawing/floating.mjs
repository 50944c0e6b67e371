// What all seas have in common: boats, fishers, their gear and baits, as the game loads them, with an icon for each.
import { at, box, svg, icon } from './svg.mjs';
import { measured } from './measure.mjs';
import { BOATS, bucket } from './boats.mjs';
import { HATS } from './hats.mjs';
import { GLOVES, pair } from './gloves.mjs';
import { RODS, TIP, REEL } from './rods.mjs';
import { REELS } from './reels.mjs';
import { BAITS } from './baits.mjs';
import { LINES, spool } from './lines.mjs';
import { FRAMES } from './frames.mjs';
import { IRON } from './stuff.mjs';
import { line } from './pen.mjs';
import { SKINS, POSES, JOINTS, skinParts, fisher, turnsOf } from './fisher.mjs';
import { MARKS } from './marks.mjs';

const BOAT = { ppu: 50, scale: 2.56 }; // a boat is 4 world units long
const PEOPLE = { ppu: 50 / .92, scale: 2.4 };
const GEAR = 2.9; // scale of gear icons, which are shown large when a player gets new gear
const BAIT = { ppu: 119, scale: 1.2 };
const round = v => +v.toFixed(3);
const units = ([x, y], { ppu }) => [round(x / ppu), round(-y / ppu)];

// Draws one part of a boat or fisher. Its pivot is 0,0, unless `how` says otherwise.
const part = (draw, how) => {
  const { inner, seen } = measured(draw);
  return svg(inner, seen, { hold: [0, 0], ...how });
};
// Makes an icon from a drawing, scaled to fill the icon.
const fitted = (draw, { size = 88, turn = 0, ...how } = {}) => {
  const {
      inner,
      seen: { x0, y0, x1, y1 },
    } = measured(draw, 3),
    scale = size / Math.max(x1 - x0, y1 - y0);
  return icon(`<g transform="rotate(${turn}) scale(${scale}) translate(${-(x0 + x1) / 2} ${-(y0 + y1) / 2})">${inner}</g>`, how);
};

export function floating(drawings) {
  const facts = { boats: {}, rods: {}, fisher: {} },
    add = (path, drawing) => drawings.push([path, drawing]);

  for (const [name, draw] of Object.entries(BOATS)) {
    const { seat, pail, back, front } = draw();
    if (back) add(`Boats/Game/${name}/back`, part(() => draw().back, BOAT));
    add(`Boats/Game/${name}/front`, part(() => draw().front, BOAT));
    add(
      `Boats/Menu/${name}Icon`,
      fitted(
        () => {
          const b = draw();
          return b.back + b.front;
        },
        { size: 97, scale: GEAR },
      ),
    );
    facts.boats[name] = { seat: units(seat, BOAT), pail: units(pail, BOAT), back: !!back };
  }

  add(
    'Boats/Game/lantern',
    svg(
      line('M-11,-40 C-11,-60 11,-60 11,-40', '#5B2C18', 4) +
        box(-15, -42, 30, 36, 9, '#FFE08A') +
        box(-8, -36, 10, 24, 5, '#FFF8DA') +
        box(-18, -46, 36, 9, 4, '#7A3F1E') +
        box(-18, -8, 36, 9, 4, '#7A3F1E'),
      { x0: -24, y0: -64, x1: 24, y1: 4 },
      { ppu: 84, hold: [0, 0] },
    ),
  );
  add('Boats/Game/bucket', part(bucket, { ppu: 50 / .36, scale: .95, hold: [0, 43] }));

  for (const skin of Object.keys(SKINS)) {
    for (const [name, draw] of Object.entries(skinParts(skin))) add(`Fishers/Game/${skin}/${name}`, part(draw, PEOPLE));
    add(`Fishers/Menu/${skin}Icon`, icon(at([1, 39, .76], fisher({ skin, pose: { ...POSES.happy, rodArm: -76 } })), { scale: GEAR }));
  }
  facts.fisher = {
    joints: JOINTS.map(([name, parent, x, y]) => ({ name, parent, at: units([x, y], PEOPLE) })),
    poses: Object.fromEntries(
      Object.entries(POSES).map(([name, pose]) => [
        name,
        { face: pose.face, turns: Object.fromEntries(Object.entries(turnsOf(pose)).map(([joint, angle]) => [joint, -angle])) },
      ]),
    ),
  };

  for (const [name, draw] of Object.entries(HATS)) {
    add(`Hats/Game/${name}`, part(draw, PEOPLE));
    add(`Hats/Menu/${name}Icon`, fitted(draw, { scale: GEAR }));
  }
  for (const [name, draw] of Object.entries(GLOVES)) {
    add(`Gloves/Game/${name}`, part(draw, PEOPLE));
    add(`Gloves/Menu/${name}Icon`, icon(pair(name), { scale: GEAR }));
  }
  for (const [i, [name, draw]] of Object.entries(RODS).entries()) {
    add(`Rods/Game/${name}`, part(draw, PEOPLE));
    // The icon shows the rod thicker than it is, and with a reel. Otherwise it would be hard to see.
    add(
      `Rods/Menu/${name}Icon`,
      icon(
        `<g transform="translate(1 -1) scale(.83)"><g transform="rotate(-47) translate(-38 3) scale(.76 1.4)">${draw()}</g><g transform="translate(-17 20) scale(1.25)">${Object.values(REELS)[i]()}</g></g>`,
        { scale: GEAR },
      ),
    );
  }
  facts.rods = { tip: units(TIP, PEOPLE), reel: units(REEL, PEOPLE) };
  for (const [name, draw] of Object.entries(REELS)) {
    add(`Reels/Game/${name}`, part(draw, PEOPLE));
    add(`Reels/Menu/${name}Icon`, fitted(draw, { scale: GEAR }));
  }
  for (const [name, draw] of Object.entries(LINES)) {
    add(`Lines/Game/${name}`, draw());
    add(`Lines/Menu/${name}Icon`, icon(spool(name), { scale: 1.92 }));
  }
  for (const [name, draw] of Object.entries(FRAMES)) add(`AvatarFrames/Menu/${name}Icon`, icon(draw(), { shadow: false, scale: 1.92 }));
  for (const [name, draw] of Object.entries(BAITS)) {
    // The bait is small, so that it doesn't hide the fish's mouth.
    add(`Baits/Game/${name}`, part(() => line([[0, 0], [0, 16]], IRON, 3) + at([0, 16, .7], draw()), BAIT));
    add(`Baits/Menu/${name}Icon`, icon(MARKS[name](), { scale: 1.92, mode: 'even' }));
  }
  return facts;
}
