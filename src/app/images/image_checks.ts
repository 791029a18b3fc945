/** Images of which nobody knows who made them: a small one can keep a browser busy forever. */
import { read_as_data_url } from '../utils/read_files.ts';
import { SVG_NAMESPACE, svg_of_bitmap } from '../utils/svg.ts';
import { ImageRefusal, type RefusedImage } from './image_refusal.ts';
import { is_explosive_svg, is_plain_svg, may_be_plain_svg, without_bitmaps } from './plain_svg.ts';
import { draw_in_sandbox, has_sandbox, is_quick_in_sandbox } from './svg_sandbox.ts';

/** The program's own: a new project opens at once on a slow computer, too. */
export const own_drawings = new Set<string>();

/**
 * Only a bitmap shows what may move, and would be drawn again and again, or may take longer in another size: a filter that
 * is too large to be drawn here may fit there. Escapes can hide either.
 */
const MAY_CHANGE =
  /<(\w+:)?(animate|set\b|foreignObject)|animation|keyframes|@media|filter(?!s)|\\|&#|<!ENTITY|data:image\/(gif|webp|svg)/i;

const data_url_of = (source: string) => `data:image/svg+xml,${encodeURIComponent(with_size(source))}`;

/** Whether the page itself can draw it in a moment. The few that may be slow are tried out in full afterwards. */
export async function is_quick_svg(source: string, stopped?: AbortSignal) {
  if (own_drawings.has(source)) return true;
  if (!may_be_plain_svg(source)) return false;
  // To read it may take forever, too. Where nothing can be tried out, plain drawings are shown as they are.
  if (!(await has_sandbox())) return is_plain_svg(source);
  return is_quick_in_sandbox(source, data_url_of(without_bitmaps(source)), stopped);
}

/** Old programs leave the namespace out, without which it is no drawing. */
export function with_namespace(text: string) {
  const start = text.search(/<svg[\s/>]/);
  const tag = start < 0 ? '' : text.slice(start, text.indexOf('>', start));
  if (!tag || /\sxmlns\s*=/.test(tag)) return text;
  return `${text.slice(0, start)}<svg xmlns="${SVG_NAMESPACE}"${text.slice(start + '<svg'.length)}`;
}

const ROOT_TAG = /<(\w+:)?svg(\s+[^\s=>]+\s*=\s*("[^"]*"|'[^']*'))+/;
const DEFAULT_SIZE = { height: 150, width: 300 };

/** Of a drawing that names no size, browsers show more where it stands larger. With the one that they assume, it grows. */
export function with_size(text: string) {
  const [tag = ''] = ROOT_TAG.exec(text) ?? [];
  if (!tag || /\sviewBox\s*=/.test(tag)) return text;
  const sized = Object.entries(DEFAULT_SIZE).reduce((start, [side, length]) => {
    const [named, , value = ''] = new RegExp(`\\s${side}\\s*=\\s*(["'])(.*?)\\1`, 's').exec(start) ?? [];
    if (/^[^%]+$/.test(value)) return start;
    return start.replace(named ?? /(?=\s)/, ` ${side}="${length}"`);
  }, tag);
  return text.replace(tag, () => sized);
}

export type DrawableSvg = {
  /** With which every browser draws the SVG. */
  source: string;
  /** What to show: the same, or a bitmap in place of what takes long or moves. */
  shown: string;
  /** Ms that it has taken to draw the source; 0 where nobody had to ask. */
  time: number;
};

/** For the images of one file, or of one choice of files. */
export function image_checks() {
  const stopping = new AbortController();
  const file = { late: 0, stopped: stopping.signal };
  const tried = new Map<string, Promise<DrawableSvg>>();
  let can_try: Promise<boolean> | undefined;

  async function try_out(source: string): Promise<DrawableSvg> {
    can_try ??= has_sandbox();
    if (!(await can_try)) {
      if (is_explosive_svg(source) && !is_plain_svg(source)) throw new ImageRefusal('no_sandbox');
      return { source, shown: source, time: 0 };
    }
    const drawing = await draw_in_sandbox(data_url_of(source), MAY_CHANGE.test(source) ? 'changing' : 'still', file);
    if (drawing === 'broken') throw new Error('The SVG cannot be drawn.');
    if (drawing === 'late') throw new ImageRefusal('too_slow');
    const { width, height, time, bitmap } = drawing;
    const shown = bitmap ? svg_of_bitmap(await read_as_data_url(bitmap), { width, height }) : source;
    return { source, shown, time };
  }

  return {
    /** What was left out of the file. */
    refused: [] as RefusedImage[],
    /** How many images wait until an SVG has been tried out. */
    waiting: 0,
    /** Called as one begins to wait. */
    on_wait: () => {},
    /** Rejects for an SVG that takes too long, and for what is none. Copies are tried once. */
    async drawable_svg(text: string): Promise<DrawableSvg> {
      const source = with_namespace(text);
      if (await is_quick_svg(source, stopping.signal)) return { source, shown: source, time: 0 };
      const drawable = tried.get(source) ?? try_out(source);
      tried.set(source, drawable);
      this.waiting += 1;
      this.on_wait();
      return drawable.finally(() => {
        this.waiting -= 1;
      });
    },
    /** Draws a bitmap smaller that has too many pixels for the page. */
    async draw_smaller(url: string) {
      can_try ??= has_sandbox();
      const drawing = (await can_try) ? await draw_in_sandbox(url, 'bitmap', file) : 'late';
      if (drawing === 'broken') throw new Error('The image cannot be drawn.');
      if (drawing === 'late' || !drawing.bitmap) throw new ImageRefusal('too_large');
      return { ...drawing, bitmap: drawing.bitmap };
    },
    /** Notes an image that is refused, and tells whether it is one: others are broken. */
    note(name: string, error: unknown) {
      if (!(error instanceof ImageRefusal)) return false;
      this.refused.push({ name, reason: error.reason });
      return true;
    },
    /** Nothing is tried any more. */
    stop: () => stopping.abort(),
  };
}
export type ImageChecks = ReturnType<typeof image_checks>;

/** For what the painter has just drawn and written itself. */
export const trusted_images = (): ImageChecks => ({
  ...image_checks(),
  drawable_svg: async (source) => ({ source, shown: source, time: 0 }),
});
