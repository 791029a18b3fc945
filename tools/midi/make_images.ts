/** Draws the images of the instruments and backing styles, and the dance frames of the painter's band. */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { AMBER, INK, LILAC, PURPLE } from '../materials/drawing/colours.ts';
import { emoji } from '../materials/drawing/emoji.ts';
import { to_markup } from '../materials/drawing/shapes.ts';
import { MIDI_FOLDER } from './folder.ts';

const FRAMES = 10;

const instruments = {
  game: 'video-game',
  joker: 'clown-face',
  electric: 'control-knobs',
  dream: 'crystal-ball',
  piano: 'musical-keyboard',
  guitar: 'guitar',
};
const styles = {
  funk: ['trumpet', 'sunglasses'],
  jazz: ['saxophone', 'top-hat'],
  latin: ['maracas', 'long-drum'],
  dance: ['mirror-ball', 'headphone'],
  hiphop: ['microphone', 'billed-cap'],
  rock: ['guitar', 'drum'],
};

function write(path: string, width: number, height: number, body: string) {
  const file = `${MIDI_FOLDER}/${path}.svg`;
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${body}</svg>\n`);
}

const placed = (x: number, y: number, scale: number, body: string, angle = 0) =>
  `<g transform="translate(${x} ${y}) rotate(${angle}) scale(${scale})">${body}</g>`;

/** Frames side by side; `parts` are drawn once and used by their ids. */
function write_strip(name: string, size: number, parts: Record<string, string>, draw: (frame: number) => string) {
  const defs = Object.entries(parts).map(([id, body]) => `<g id="${id}">${body}</g>`);
  const frames = Array.from({ length: FRAMES }, (_, frame) => placed(frame * size, 0, 1, draw(frame)));
  write(`docs/images/${name}`, FRAMES * size, size, `<defs>${defs.join('')}</defs>${frames.join('')}`);
}

/** One of Velmora's jumping poses, standing on the origin. */
function pose(number: number) {
  const svg = readFileSync(`tools/materials/sprites/velmora/jump_${number}.svg`, 'utf8');
  return placed(-73, -152, 1, /<\/title>(.*)<\/svg>/s.exec(svg)?.[1] ?? '');
}

const prop = (name: string) => to_markup(emoji(name));
const use = (id: string) => `<use href="#${id}"/>`;
/** The first frame is the one at rest. */
const sway = (frame: number) => [0, -6, 0, 6, 0, -8, 0, 8, 0, -4][frame] ?? 0;

for (const [name, image] of Object.entries(instruments)) {
  write(`img/${name}`, 32, 32, placed(16, 16, 1, prop(image)));
  write_strip(`role_${name}`, 100, { down: pose(5), up: pose(4), prop: prop(image) }, (frame) => {
    const dancer = placed(50, 99, 0.62, use(frame % 2 ? 'up' : 'down'), sway(frame));
    return dancer + placed(68, 83 - 5 * (frame % 2), 0.95, use('prop'), -2 * sway(frame));
  });
}
for (const [name, images] of Object.entries(styles)) {
  write(
    `img/${name}`,
    88,
    44,
    images.map((one, at) => placed(25 + 38 * at, 22, 1.05, prop(one), 16 * at - 8)).join(''),
  );
}
write_strip('obb_role', 100, { drum: prop('drum'), drummer: prop('teddy-bear') }, (frame) => {
  const drummer = placed(50, 58 - 5 * (frame % 2), 2.1, use('drummer'), -sway(frame));
  return drummer + placed(50, 83, 1.05 + 0.06 * (frame % 2), use('drum'));
});
write_strip('speaker', 70, {}, (frame) => {
  const push = frame % 2;
  const cone = (y: number, r: number) =>
    `<circle cx="35" cy="${y}" r="${r}" fill="${LILAC}"/><circle cx="35" cy="${y}" r="${r * (0.5 + 0.2 * push)}" fill="${push ? AMBER : INK}"/>`;
  const box = `<rect x="${17 - push}" y="${20 - 2 * push}" width="${36 + 2 * push}" height="60" rx="7" fill="${PURPLE}"/>`;
  return box + cone(31 - 2 * push, 6) + cone(53, 12 + push);
});
