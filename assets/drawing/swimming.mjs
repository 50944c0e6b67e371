// The ways in which creatures swim. species.mjs says which species uses which.
//
//   bends    how much each part of the body bends: pairs of a place, from the nose (0) to the tail (1), and an amount,
//            from 0 to 1
//   waves    number of waves along the body; with a half or less, the body bends as one piece
//   pace     waves per second of a calm fish; a fighting fish is twice as fast
//   degrees  how far a fighting fish bends; a calm fish bends half as far. At 60 degrees, a part of the body looks half
//            as wide as it is; more than that would distort a face
//   fins     beats per second of the fins, claws or flippers, and how many degrees they turn
const fish = { bends: [[0, 0], [.4, 0], [1, 1]], waves: .75, pace: .75, degrees: 70, fins: [1, 22] };

const KINDS = {
  fish,
  dart: { ...fish, bends: [[0, 0], [.5, 0], [1, 1]], waves: 1.5, pace: 1.5, degrees: 62, fins: [1.6, 14] }, // small and hurried
  cruise: { ...fish, bends: [[0, 0], [.35, 0], [.8, 1], [1, 1]], waves: .3, pace: .4, degrees: 64, fins: [.3, 10] }, // long, strong strokes
  wind: { ...fish, bends: [[0, 0], [.15, 0], [.4, 1], [1, 1]], waves: 1.5, pace: .5, degrees: 68, fins: [.5, 18] }, // like a snake
  flutter: { ...fish, bends: [[0, 0], [.75, 0], [1, 1]], waves: .2, pace: 1, degrees: 60, fins: [2.2, 36] }, // a stiff body with busy fins
  glide: { ...fish, bends: [[0, 0], [.1, 0], [.5, 1], [1, .6]], waves: .4, pace: .22, degrees: 62, fins: [.3, 12] }, // on wide wings
  pulse: { ...fish, bends: [[0, 1], [1, 1]], waves: .1, pace: .35, degrees: 50 }, // contracts and relaxes, like a jellyfish
  row: { ...fish, degrees: 0, fins: [.4, 34] }, // a shell and flippers
  snap: { ...fish, degrees: 0, fins: [1.3, 16] }, // a shell and claws
  drift: { ...fish, bends: [[0, 1], [1, 1]], waves: .1, pace: .12, degrees: 30 }, // hardly moves
};

// KINDS with the field names that the game uses (FishAnimationSettings)
export const SWIMMING = Object.fromEntries(
  Object.entries(KINDS).map(([kind, { bends, waves, pace, degrees, fins }]) => [
    kind,
    {
      EfficiencyCurve: bends,
      AnimationCycles: -waves / pace, // negative: waves run towards the tail
      AnimationAmplitude: degrees,
      AnimationFrequency: pace,
      FinFrequency: fins[0],
      FinAmplitude: fins[1],
    },
  ]),
);
