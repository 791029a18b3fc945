/*
 * Turns the mascot's SVG files into two animations and a set of feelings, reading each file as the
 * module loads.
 */
import { readFileSync } from 'node:fs';
import { type Artwork, states } from '../artwork.ts';
import { at } from '../drawing/shapes.ts';

/** One of the mascot's drawings, with the middle of its lower edge at the origin. */
function pose(name: string) {
  const svg = readFileSync(new URL(`velmora/${name}.svg`, import.meta.url), 'utf8');
  // Takes the size from the `viewBox` and the drawing from what follows the title. The dot matches
  // no line break, so all of that has to be on one line.
  const [, width, height, content] = /viewBox="0 0 (\d+) (\d+)">.*<\/title>(.*)<\/svg>/.exec(svg) ?? [];
  return at(-Number(width) / 2, -Number(height), content);
}

export const VELMORA: Artwork[] = [
  { title: 'Velmora walking|维莫拉走路|維莫拉走路', frames: [1, 2, 3, 4].map((i) => pose(`walk_${i}`)), size: 200 },
  {
    title: 'Velmora jumping|维莫拉跳跃|維莫拉跳躍',
    frames: [5, 1, 2, 3, 4].map((i) => pose(`jump_${i}`)),
    size: 210,
  },
  states('Velmora feelings|维莫拉表情|維莫拉表情', {
    'Hello|你好': pose('wave'),
    'Happy|开心|開心': pose('cheer'),
    'Thinking|思考': pose('think'),
    'Sad|难过|難過': pose('sorry'),
  }),
];
