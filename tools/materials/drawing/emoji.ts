import { icons } from '@iconify-json/fluent-emoji-flat';
import { GREEN, INK, SLATE, STEEL, TEAL } from './colours.ts';
import { at, type Drawing } from './shapes.ts';

/** Its plain greys and neon colours, and what stands for them among ours. */
const OUR_COLOURS: Record<string, string> = {
  '#1c1c1c': INK,
  '#212121': INK,
  '#636363': SLATE,
  '#9b9b9b': '#9DA6CB',
  '#bebebe': STEEL,
  '#d3d3d3': '#D5DAEE',
  '#00d26a': GREEN,
  '#00f397': TEAL,
  '#f70a8d': '#F2579B',
};

/** A picture of Fluent Emoji Flat, 32 units wide and high, around the origin. */
export function emoji(name: string): Drawing {
  const icon = icons.icons[name];
  if (!icon) throw new Error(`There is no emoji "${name}"`);
  if (/<(filter|mask|pattern|use)/.test(icon.body)) throw new Error(`The paint editor cannot edit the emoji "${name}"`);
  const body = icon.body.replace(/#[0-9a-f]{6}\b/gi, (colour) => OUR_COLOURS[colour.toLowerCase()] ?? colour);
  return at(-16, -16, body);
}
