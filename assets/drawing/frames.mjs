// The frame of an avatar: a tile on which the fisher's head is shown.
import { box } from './svg.mjs';

const tile = (rim, shade, sky) =>
  box(-47, -43, 94, 92, 22, '#3A1B10', 'opacity=".35"') +
  box(-47, -47, 94, 92, 22, shade) +
  box(-47, -47, 94, 89, 22, rim) +
  box(-39, -39, 78, 74, 15, sky);

export const FRAMES = { Frame1: () => tile('#FFFDEE', '#DCC79A', '#8FDDF2') };
