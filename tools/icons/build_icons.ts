// Builds the icon sprites of the editor and the single images; the README beside it tells how to add one.
// Strokes become filled outlines, so `fill` alone colours an icon wherever its symbol is used.

// biome-ignore-all lint/style/noNonNullAssertion: every group of icons.json has its place
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Placement, writePath } from './contours.ts';
import { type Elements, type Layer, readLayers } from './layers.ts';

type Box = [width: number, height: number];

interface Drawing extends Elements {
  /** Name in the family. */
  from?: string;
  /** File in own/, without ".svg". */
  own?: string;
  /** Take the drawing of another id. */
  same?: string;
  /** Family only: the filled form. */
  filled?: boolean;
  /** The size in px at which it is mostly shown; sets the line width. */
  size?: number;
  /** Line width on the 24 grid, instead of the one that `size` gives. */
  line?: number;
  /** Fill the box: for ticks, carets and solid glyphs shown at 8 to 18 px. */
  tight?: boolean;
  /** Crosses, plus signs and chevrons: at `size` as heavy as the icons beside them, with air around. */
  sign?: boolean;
  /** Of the viewBox. */
  box?: Box;
  /** Colour of the whole drawing, for icons with a meaning of their own. */
  colour?: string;
  /** White on a rounded tile of this colour. */
  tile?: string;
  note?: string;
}

/** One sprite for the window, and one for each part that loads later: the groups of icons.json in it. */
const sprites = {
  editor: ['header', 'categories', 'editor', 'kit'],
  extension_cards: ['extensions'],
  midi_painter: ['midi'],
  paint_editor: ['painter', 'shapes'],
};

const here = dirname(fileURLToPath(import.meta.url));
const sprite_folder = join(here, '../../src/ui_kit/icons/sprites');
/** Where the images of a group go. */
const image_folders: Record<string, string> = {
  block_icons: 'src/blocks/definitions/images',
  board_icons: 'src/features/hardware/block_icons',
  flyout: 'resources/icons/flyout',
  stage: 'src/stage/icons',
  cursors: 'src/ui_kit/icons/cursors',
};
const family = join(here, 'node_modules/@tabler/icons/icons');
const icons: {
  symbols: Record<string, Record<string, Drawing>>;
  images: Record<string, Record<string, Drawing>>;
} = JSON.parse(readFileSync(join(here, 'icons.json'), 'utf8'));

/** Lines stay about 1.5 to 2.5 px wide at the size an icon is shown at. */
function lineFor(size: number, sign = false): number {
  if (size <= 28) return sign ? Math.max(2, 36 / size) : 2;
  return size <= 40 ? 1.75 : 1.5;
}

/** A tile with a paler hill at its foot, like a stage floor. */
function drawTile(colour: string, [w, h]: Box): string {
  const [r, m] = [Math.round(w * 0.25), Math.round(w * 0.03)];
  const [side, foot] = [w - 2 * m, Math.round(h * 0.68)];
  return (
    `<rect fill="${colour}" x="${m}" y="${m}" width="${side}" height="${h - 2 * m}" rx="${r}"/>` +
    `<path fill="#fff" fill-opacity=".14" d="M${m} ${foot}q${side / 2}-${Math.round(h * 0.2)} ${side} 0V${h - m - r}` +
    `a${r} ${r} 0 0 1-${r} ${r}H${m + r}a${r} ${r} 0 0 1-${r}-${r}z"/>`
  );
}

/** Puts the middle of a drawing into the middle of its box. */
const centre = (scale: number, x: number, y: number, [w, h]: Box): Placement => ({
  scale,
  x: w / 2 - x * scale,
  y: h / 2 - y * scale,
});

function fillBox(layers: Layer[], box: Box, share: number): Placement {
  const bounds = layers.map(({ path }) => path.computeTightBounds());
  const [left, top] = [0, 1].map((side) => Math.min(...bounds.map((rect) => rect[side]!))) as Box;
  const [right, bottom] = [2, 3].map((side) => Math.max(...bounds.map((rect) => rect[side]!))) as Box;
  const scale = share * Math.min(box[0] / (right - left), box[1] / (bottom - top));
  return centre(scale, (left + right) / 2, (top + bottom) / 2, box);
}

function draw(icon: Drawing): { box: Box; paths: string } {
  const { box = [1024, 1024], size = 24, tile } = icon;
  const file = icon.own
    ? join(here, 'own', `${icon.own}.svg`)
    : join(family, icon.filled ? 'filled' : 'outline', `${icon.from}.svg`);
  // The smaller a sign, the more of its box it takes.
  const reach = icon.sign ? 0.7 + 6 / size : 1;
  const layers = readLayers(file, (icon.line ?? lineFor(size, icon.sign)) / reach, icon);
  if (!layers.length) throw new Error('empty drawing');
  const placement = icon.tight
    ? fillBox(layers, box, icon.box ? 1 : 11 / 12)
    : centre((Math.min(...box) / 24) * reach * (tile ? 0.62 : 1), 12, 12, box);
  const paths = layers.map(({ paint = tile ? '#fff' : icon.colour, path }) => {
    const d = writePath(path.toSVGString(), placement, Math.max(...box));
    return `<path${paint ? ` fill="${paint}"` : ''} d="${d}"/>`;
  });
  return { box, paths: (tile ? drawTile(tile, box) : '') + paths.join('') };
}

const failures: string[] = [];
const attempt = (id: string, icon: Drawing) => {
  try {
    return draw(icon);
  } catch (error) {
    failures.push(`${id}: ${error instanceof Error ? error.message : error}`);
    return { box: [0, 0], paths: '' };
  }
};

const all = Object.assign({}, ...Object.values(icons.symbols)) as Record<string, Drawing>;
mkdirSync(sprite_folder, { recursive: true });
for (const [name, groups] of Object.entries(sprites)) {
  const symbols = groups
    .flatMap((group) => Object.entries(icons.symbols[group]!))
    .map(([id, entry]) => {
      const icon = entry.same ? { ...all[entry.same], ...entry } : entry;
      const { box, paths } = attempt(id, icon);
      return `<symbol id="${id}" viewBox="0 0 ${box.join(' ')}">${paths}</symbol>`;
    });
  writeFileSync(
    join(sprite_folder, `${name}.svg`),
    `<svg xmlns="http://www.w3.org/2000/svg">\n${symbols.join('\n')}\n</svg>\n`,
  );
}
for (const [group, images] of Object.entries(icons.images)) {
  const folder = join(here, '../..', image_folders[group]!);
  mkdirSync(folder, { recursive: true });
  for (const [name, icon] of Object.entries(images)) {
    const { box, paths } = attempt(`${group}/${name}`, icon);
    const [w, h] = box;
    writeFileSync(
      join(folder, `${name}.svg`),
      `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}" viewBox="0 0 ${w} ${h}">${paths}</svg>\n`,
    );
  }
}
if (failures.length) {
  console.error(`${failures.length} without an image:\n${failures.join('\n')}`);
  process.exit(1);
}
console.log(`${Object.keys(all).length} symbols, ${Object.values(icons.images).flatMap(Object.keys).length} images`);
