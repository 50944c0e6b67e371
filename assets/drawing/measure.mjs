// Runs a drawing function, and returns what it has drawn and the bounding box. The box has a margin, because lines are
// thicker than the points that it is computed from.
import { newBox } from './pen.mjs';

export function measured(draw, air = 12) {
  const found = newBox(),
    inner = draw();
  newBox();
  return { inner, seen: { x0: found.x0 - air, y0: found.y0 - air, x1: found.x1 + air, y1: found.y1 + air } };
}
