// The fisher, a puppet of sprites. Each part is drawn around its own joint, so a pose is just a list of angles.
// The feet stand on 0,0. The fisher is about 100 tall and faces right.
import { INK, dark, shape, line, dot, oval, solid, eye } from './pen.mjs';
import { at } from './svg.mjs';
import { COSTUMES } from './costumes.mjs';

export const SKINS = {
  FisherHunter: { skin: '#f3b58c', hair: '#8a4f2c', cut: 'short', shirt: '#e8574a', trousers: '#3d6ea8', boots: '#6b4a35', glove: '#f7d9a0', beard: true },
  FisherPenny: { skin: '#ffd0ab', hair: '#f08a3c', cut: 'bunches', shirt: '#ffd34d', trousers: '#2f9c95', boots: '#e8574a', glove: '#fff4dc' },
  FisherKofi: { skin: '#8d5a3b', hair: '#2f2430', cut: 'curls', shirt: '#4fb06d', trousers: '#f0a43a', boots: '#3d4a6b', glove: '#ffe39a' },
  FisherMei: { skin: '#f7cfa4', hair: '#2f2a45', cut: 'bob', shirt: '#ff8fa8', trousers: '#5a62b8', boots: '#ffffff', glove: '#ffd6de' },
  FisherOlaf: { skin: '#ffc9a8', hair: '#f2efe6', cut: 'short', shirt: '#3f8fd0', trousers: '#8a5b3c', boots: '#3b3f5c', glove: '#e8574a', beard: true },
  FisherSol: { skin: '#b9794f', hair: '#5a2f2a', cut: 'long', shirt: '#a06be0', trousers: '#3a4a7c', boots: '#f0a43a', glove: '#ffd34d' },
  ...COSTUMES,
};

const HAIR = {
  // [hair behind the head, hair over the brow]
  short: c => ['', shape([[-21, -16], [-20, -36], [0, -45], [20, -37], [22, -25], [10, -32], [-8, -30], [-15, -24]], c)],
  bunches: c => [
    solid([[-19, -26], [-34, -30], [-37, -14], [-30, 0], [-22, -12]], c) +
      solid([[18, -28], [32, -32], [36, -18], [30, -6], [20, -14]], dark(c, .1)),
    shape([[-22, -14], [-20, -36], [0, -45], [20, -37], [22, -22], [12, -31], [-2, -27], [-14, -28]], c),
  ],
  curls: c => [
    [[-18, -30], [-8, -42], [6, -44], [18, -36], [-21, -18]].map(p => dot(...p, 9.5, c)).join(''),
    shape([[-20, -24], [-14, -36], [4, -40], [20, -32], [10, -31], [-8, -30]], c),
  ],
  bob: c => [
    solid([[-24, 0], [-25, -30], [0, -47], [24, -32], [25, -2], [10, -4], [-10, -2]], c),
    shape([[-22, -16], [-19, -36], [0, -45], [20, -36], [22, -22], [6, -25], [-14, -25]], c),
  ],
  long: c => [
    solid([[-22, -30], [-30, -8], [-30, 18], [-16, 22], [-8, 4], [16, 2], [23, -28], [0, -46]], c),
    shape([[-22, -14], [-19, -37], [0, -45], [20, -36], [22, -24], [12, -33], [-6, -29], [-16, -20]], c),
  ],
};

const brow = (x, y, a, b) => line([[x - 4.5, y + a], [x + 4.5, y + b]], INK, 2.2);
const FACES = {
  // [eyes, mouth] for each mood
  normal: s => [eye(-1, -17, 6, s) + eye(14, -17, 5.6, s), line([[2, -5], [8, -2], [13, -6]], dark(s, .6), 2.2)],
  struggle: s => [
    eye(-1, -17, 6, s, { mood: 1 }) + eye(14, -17, 5.6, s, { mood: 1 }) + brow(-1, -26, -1.5, 2) + brow(14, -26, 2, -1.5),
    solid([[0, -7], [14, -8], [14, -2], [1, -1]], '#ffffff', () => line([[7, -9], [7, 0]], '#c9cfe0', 1.4), { shade: 0, lit: 0 }),
  ],
  bigStruggle: s => [
    line([[-6, -21], [2, -17], [-6, -13]], INK, 2.6) + line([[19, -21], [11, -17], [19, -13]], INK, 2.6),
    solid([[-2, -8], [15, -9], [16, 0], [-1, 1]], '#ffffff', () => [3, 7, 11].map(x => line([[x, -10], [x, 2]], '#c9cfe0', 1.4)).join(''), {
      shade: 0,
      lit: 0,
    }) + oval(24, -30, 2.6, 4.4, '#8fd8ff', 20),
  ],
  sad: s => [
    eye(-1, -16, 6, s, { mood: -1 }) + eye(14, -16, 5.6, s, { mood: -1 }) + brow(-2, -26, 2, -2) + brow(15, -26, -2, 2),
    line([[2, -2], [7, -6], [13, -3]], dark(s, .6), 2.2),
  ],
  happy: s => [
    line([[-6, -15], [-1, -20], [4, -15]], INK, 2.8) + line([[10, -15], [14, -20], [19, -15]], INK, 2.8),
    shape([[-1, -8, 1], [15, -9, 1], [12, -1], [6, 1], [1, -2]], '#8a2f45') + oval(7, -1, 4, 2, '#ff8d92'),
  ],
  excited: s => [
    eye(-2, -18, 7.6, s) + eye(15, -18, 7.2, s) + brow(-2, -30, 0, -1) + brow(16, -30, -1, 0),
    oval(7, -3, 6, 6.4, '#8a2f45') + oval(7, 0, 3.6, 2.4, '#ff8d92'),
  ],
};

export const POSES = {
  // in degrees; an arm hangs down at 0 and swings forward with negative angles
  normal: { face: 'normal', rodArm: -72, arm: 24, rod: -48, head: 0, lean: 0 },
  struggle: { face: 'struggle', rodArm: -88, arm: -60, rod: -44, head: -6, lean: -9 },
  bigStruggle: { face: 'bigStruggle', rodArm: -100, arm: -84, rod: -60, head: -10, lean: -20 },
  sad: { face: 'sad', rodArm: -32, arm: 4, rod: -20, head: 12, lean: 4 }, // the rod stays high enough to keep the bait out of the water
  happy: { face: 'happy', rodArm: -118, arm: 128, rod: -48, head: -6, lean: -2 },
  excited: { face: 'excited', rodArm: -140, arm: 150, rod: -80, head: -4, lean: 0 },
};

const limb = (len, w, sleeve, skin, cut) => line([[0, 0], [0, len]], skin, w) + line([[0, 0], [0, len * cut]], sleeve, w + 1.4);

function head(s) {
  const [back, front] = HAIR[s.cut](s.hair);
  const skull = solid(
    [[-21, -14], [-19, -33], [0, -42], [19, -34], [23, -15], [17, 0], [2, 4], [-14, 0]],
    s.skin,
    () => oval(-8, -8, 4.6, 3, '#ff7f7f', 0, 'opacity=".45"') + oval(20, -9, 3.6, 3, '#ff7f7f', 0, 'opacity=".45"'),
    { shade: 3.4, lit: 0 },
  );
  const beard = s.beard
    ? shape([[-21, -13], [-13, -8], [-4, -9], [7, -11], [17, -10], [23, -14], [20, 4], [8, 12], [-10, 8]], s.hair) + oval(7, -3.6, 8.4, 4.6, s.skin)
    : '';
  return back + skull + beard + oval(-17, -13, 4, 5, s.skin) + front;
}

const nose = s => oval(9, -11.5, 3.4, 2.8, dark(s.skin, .13));
const torso = s =>
  solid(
    [[-13, 32], [-14, 12], [-11, 0], [0, -3], [11, 0], [15, 12], [14, 32]],
    s.shirt,
    () =>
      shape([[-20, 17], [-7, 16, 1], [-7, 11, 1], [9, 11, 1], [9, 16, 1], [20, 17], [20, 40], [-20, 40]], s.trousers) +
      line([[-7, 12], [-10, -3]], s.trousers, 3.6) +
      line([[9, 12], [10, -3]], s.trousers, 3.6) +
      dot(-6, 13, 1.7, '#ffd34d') +
      dot(8, 13, 1.7, '#ffd34d'),
    { shade: 3, lit: 1.4 },
  );

// Returns functions that draw the parts of a skin, each around its joint.
export function skinParts(name) {
  const s = SKINS[name], arm = () => limb(22, 8.4, s.shirt, s.skin, .62), leg = () => limb(20, 11, s.trousers, s.trousers, 1);
  const parts = {
    head: () => (s.head ?? head)(s), torso: () => (s.torso ?? torso)(s), armLeft: arm, armRight: arm, legLeft: leg, legRight: leg,
    glove: () => dot(0, 0, 6, s.glove) + line([[-4.6, -4.6], [4.6, -4.6]], dark(s.glove, .15), 2.6),
    boot: () => shape([[-6, -9], [5, -9], [6, -4], [13, -2], [13, 3], [-6, 3]], s.boots) + line([[-5, 2.2], [12, 2.2]], dark(s.boots, .3), 2),
  };
  for (const [mood, draw] of Object.entries(FACES)) {
    const Mood = mood[0].toUpperCase() + mood.slice(1);
    parts['eyes' + Mood] = () => at(s.eyes ?? [0, 0], draw(s.skin)[0]);
    parts['mouth' + Mood] = () => at(s.mouth ?? [0, 0], draw(s.skin)[1]) + (s.nose ?? nose)(s);
  }
  return parts;
}

// The fisher's joints, from back to front: [joint, parent, x, y]. x and y are relative to the parent.
export const JOINTS = [
  ['legLeft', 'feet', -7, -26], ['bootLeft', 'legLeft', 0, 24], ['legRight', 'feet', 7, -26], ['bootRight', 'legRight', 0, 24],
  ['hip', 'feet', 0, -26],
  ['armLeft', 'hip', -11, -24], ['gloveLeft', 'armLeft', 0, 25],
  ['torso', 'hip', 0, -28],
  ['head', 'hip', 1, -33], ['eyes', 'head', 0, 0], ['mouth', 'head', 0, 0], ['hat', 'head', 1, -33],
  ['armRight', 'hip', 9, -24], ['rod', 'armRight', 0, 25], ['gloveRight', 'armRight', 0, 25],
];

// Returns the angle of each joint. A pose gives the rod's angle on the screen, so the turns of arm and body are
// subtracted.
export const turnsOf = p => ({ hip: p.lean, armLeft: p.arm, armRight: p.rodArm, head: p.head, rod: p.rod - p.rodArm - p.lean });
// Draws a whole fisher. pose: a name in POSES, or an object like those in POSES.
export function fisher({ skin = 'FisherHunter', pose = 'normal', hat = '', rod = '' } = {}) {
  const parts = skinParts(skin), p = POSES[pose] ?? pose, turns = turnsOf(p), Mood = p.face[0].toUpperCase() + p.face.slice(1);
  const look = { hat: () => hat, rod: () => rod, eyes: parts['eyes' + Mood], mouth: parts['mouth' + Mood], bootLeft: parts.boot, bootRight: parts.boot,
    gloveLeft: parts.glove, gloveRight: parts.glove };
  const put = parent => JOINTS.filter(j => j[1] == parent).map(([name, , x, y]) =>
    `<g transform="translate(${x} ${y}) rotate(${turns[name] ?? 0})">${(look[name] ?? parts[name] ?? (() => ''))()}${put(name)}</g>`).join('');
  return put('feet');
}
