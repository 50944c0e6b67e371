// Runs a drawing and tells what it covers, with some air: lines are thicker than the points they run through.
import { newBox } from './pen.mjs';

export function measured(draw, air = 12) {
  const found = newBox(),
    inner = draw();
  newBox();
  return { inner, seen: { x0: found.x0 - air, y0: found.y0 - air, x1: found.x1 + air, y1: found.y1 + air } };
}
