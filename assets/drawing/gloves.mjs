// Gloves. 0,0 is the end of the arm. On a fisher, they are small and plain; the menu shows a large pair with a pattern.
import { dark, dot, line, solid } from './pen.mjs';
import { star } from './stuff.mjs';

const KINDS = {
  Gloves1: ['#f7d9a0', '#d9a95e'],
  Gloves2: ['#f2564b', '#fff3d9'],
  Gloves3: ['#3f8fe0', '#ffffff', 'stripes'],
  Gloves4: ['#2fa88a', '#ffd34d', 'dots'],
  Gloves5: ['#7a4fd0', '#ff9fd0', 'dots'],
  Gloves6: ['#ffc42e', '#e8574a', 'star'],
};
export const GLOVES = Object.fromEntries(
  Object.entries(KINDS).map(([name, [hand, cuff]]) => [
    name,
    () =>
      dot(0, 0, 6, hand) +
      line(
        [
          [-4.6, -4.6],
          [4.6, -4.6],
        ],
        cuff,
        3,
      ),
  ]),
);

// A pair of gloves for the menu, one behind the other.
export function pair(name) {
  const [c, cuff, pattern] = KINDS[name];
  const mitten = (hand, rim) => {
    const outline = [
      [-15, 14],
      [-19, -8],
      [-13, -28],
      [2, -33],
      [15, -25],
      [17, -8],
      [25, -15],
      [31, -8],
      [24, 6],
      [15, 14],
    ];
    const marks = {
      stripes: () =>
        [-22, -12, -2]
          .map(y =>
            line(
              [
                [-22, y],
                [20, y],
              ],
              rim,
              4,
            ),
          )
          .join(''),
      dots: () =>
        [
          [-9, -20],
          [5, -24],
          [-11, -5],
          [4, -9],
          [11, 3],
        ]
          .map(([x, y]) => dot(x, y, 3, rim))
          .join(''),
      star: () => star(-1, -10, 11, '#fff3a0'),
    };
    return (
      solid(outline, hand, marks[pattern], { shade: 4, lit: 2 }) +
      solid(
        [
          [-19, 12],
          [-17, 10],
          [16, 10],
          [18, 12],
          [17, 27],
          [-18, 27],
        ],
        rim,
        () =>
          [-12, -4, 4, 12]
            .map(x =>
              line(
                [
                  [x, 12],
                  [x, 26],
                ],
                dark(rim, .15),
                1.8,
              ),
            )
            .join(''),
        { shade: 3 },
      )
    );
  };
  return `<g transform="scale(.84) translate(1 2)"><g transform="translate(-17 -8) rotate(-14) scale(-1 1)">${mitten(dark(c, .14), dark(cuff, .12))}</g><g transform="translate(12 8) rotate(10)">${mitten(c, cuff)}</g></g>`;
}
