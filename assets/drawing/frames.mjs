// Frames of avatars: a tile the fisher's head stands on, with a rim that shows what it is worth.
import { at, box, dot, line, soft, starPath } from './svg.mjs';

const tile = (rim, shade, sky, more = '') =>
  box(-47, -43, 94, 92, 22, '#3A1B10', 'opacity=".35"') +
  box(-47, -47, 94, 92, 22, shade) +
  box(-47, -47, 94, 89, 22, rim) +
  box(-39, -39, 78, 74, 15, sky) +
  more;
const corners = draw =>
  [
    [-38, -38],
    [38, -38],
    [-38, 34],
    [38, 34],
  ]
    .map(place => at([...place], draw))
    .join('');
const waves = c => line('M-39,18 q9.75,-8 19.5,0 t19.5,0 t19.5,0 t19.5,0', c, 6);

export const FRAMES = {
  Frame1: () => tile('#FFFDEE', '#DCC79A', '#8FDDF2'),
  Frame2: () => tile('#E0A465', '#8A4B26', '#BFE9C4', corners(dot(0, 0, 5, '#FFD98A'))),
  Frame3: () => tile('#4AA3EC', '#2C5FA8', '#D9F3FF', waves('#8FD6F7')),
  Frame4: () =>
    tile(
      '#FF86AD',
      '#C94A78',
      '#FFE3EC',
      corners(dot(-5, 0, 5, '#fff') + dot(5, 0, 5, '#fff') + dot(0, -5, 5, '#fff') + dot(0, 5, 5, '#fff') + dot(0, 0, 4, '#FFC93C')),
    ),
  Frame5: () => tile('#8A5CF0', '#5A34B8', '#E4D8FF', corners(soft('M0,-10 L8,0 L0,10 L-8,0Z', '#7FE8FF', 3) + soft('M0,-10 L8,0 L0,0Z', '#fff', 1))),
  Frame6: () =>
    tile(
      '#FFC42E',
      '#D9821A',
      '#FFF0B8',
      corners(soft(starPath(5, 10, 5), '#FFF6CF', 4)) +
        soft('M-18,-28 L-22,-43 L-9,-35 L0,-46 L9,-35 L22,-43 L18,-28Z', '#FFDE6A', 4) +
        dot(0, -33, 4, '#F2455F'),
    ),
};
