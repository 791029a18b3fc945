/** PNG images of scripts, on a transparent ground. */
import { load_image } from '#app/utils/images.ts';
import { create_svg_element } from '#blocks/definitions/building/option_icons.ts';
import { BLOCK_FONT, type BlockSvg, blocks_css, type NoteSvg, Plyk } from '#plyk';
import { embedded_fonts } from './embedded_fonts.ts';
import { draw_flat } from './flat_drawing.ts';

/** Px. Browsers make no longer and no larger canvas: what is longer is drawn smaller. */
const LONGEST_SIDE = 32_000;
const LARGEST_AREA = 16_000 ** 2;
/** Half of an outline lies outside its shape. */
const RIM = 1;

function measure(drawing: SVGElement) {
  const holder = create_svg_element('svg', { width: 0, height: 0, style: 'position: absolute' }, drawing);
  document.body.append(holder);
  const { x, y, width, height } = (drawing as SVGGElement).getBBox();
  holder.remove();
  return { x: x - RIM, y: y - RIM, width: width + 2 * RIM, height: height + 2 * RIM };
}

/** What the drawing refers to in the page: icons, and the stripes of disabled blocks. */
function definitions_of(drawing: SVGElement, { workspace }: BlockSvg) {
  const icon_ids = new Set([...drawing.querySelectorAll('use')].map((use) => use.href.baseVal.slice(1)));
  const icons = [...icon_ids].flatMap((id) => document.getElementById(id)?.cloneNode(true) ?? []);
  const stripes = document.getElementById(workspace.disabled_pattern_id)?.cloneNode(true) as Element | undefined;
  stripes?.setAttribute('fill-opacity', '.5');
  return create_svg_element('defs', {}, ...icons, stripes ?? '');
}

export type ScriptsImage = {
  /** A data URL. */
  url: string;
  /** Px; from the top, `starts` are the places at which a script begins, `breaks` those at which one may be divided. */
  layout: { width: number; height: number; starts: number[]; breaks: number[] };
};

type Box = { x: number; y: number; width: number; height: number };

/** `workspace_block` stands in the workspace that the drawing comes from. */
async function paint(
  drawing: SVGElement,
  workspace_block: BlockSvg,
  { x, y, width, height }: Box,
  wanted_scale: number,
) {
  const most = Math.min(LONGEST_SIDE / Math.max(width, height), Math.sqrt(LARGEST_AREA / (width * height)));
  const scale = Math.min(wanted_scale, most);
  const size = { width: Math.ceil(width * scale), height: Math.ceil(height * scale) };
  const viewBox = [x, y, size.width / scale, size.height / scale].join(' ');
  const svg = create_svg_element('svg', { ...size, viewBox }, definitions_of(drawing, workspace_block), drawing);
  // The language decides the forms of Chinese characters.
  svg.setAttribute('lang', document.documentElement.lang);
  svg.prepend(
    create_svg_element('style', {}, (await embedded_fonts(drawing.textContent ?? '', blocks_css)) + blocks_css),
  );

  const markup = new XMLSerializer().serializeToString(svg);
  const image = await load_image(`data:image/svg+xml,${encodeURIComponent(markup)}`);
  const canvas = Object.assign(document.createElement('canvas'), size);
  canvas.getContext('2d')?.drawImage(image, 0, 0);
  return { canvas, scale };
}

/** The scripts one below the other. */
export async function scripts_to_png(
  scripts: [BlockSvg, ...BlockSvg[]],
  wanted_scale: number,
  notes: NoteSvg[] = [],
): Promise<ScriptsImage> {
  const { drawing, starts, breaks } = draw_flat(scripts, notes);
  const box = measure(drawing);
  const { canvas, scale } = await paint(drawing, scripts[0], box, wanted_scale);
  const to_px = (y: number) => Math.max(0, Math.floor((y - box.y) * scale));
  const layout = { width: canvas.width, height: canvas.height, starts: starts.map(to_px), breaks: breaks.map(to_px) };
  return { url: canvas.toDataURL('image/png'), layout };
}

/** A block with all that is inside and below it, at twice its size. */
export const block_to_png = async (block: BlockSvg) => (await scripts_to_png([block], 2)).url;

/** The same of many. They are painted together, since every painting decodes the fonts anew. */
async function blocks_to_pngs(blocks: BlockSvg[]): Promise<string[]> {
  const [first] = blocks;
  if (!first) return [];
  const sheet = create_svg_element('g');
  let bottom = 0;
  const places = blocks.map((block) => {
    const { drawing } = draw_flat([block], []);
    const { x, y, width, height } = measure(drawing);
    const top = bottom;
    bottom = Math.ceil(top + height);
    sheet.append(create_svg_element('g', { transform: `translate(${-x} ${top - y})` }, drawing));
    return { top, width, height };
  });
  const box = { x: 0, y: 0, width: Math.max(...places.map(({ width }) => width)), height: bottom };
  const { canvas, scale } = await paint(sheet, first, box, 2);
  return places.map(({ top, width, height }) => {
    const size = { width: Math.ceil(width * scale), height: Math.ceil(height * scale) };
    const own = Object.assign(document.createElement('canvas'), size);
    own.getContext('2d')?.drawImage(canvas, 0, -top * scale);
    return own.toDataURL('image/png');
  });
}

/** The same of block elements. They are built unseen in the flyout's workspace, so no other workspace is needed. */
export async function xmls_to_pngs(xmls: string[]): Promise<string[]> {
  const workspace = Plyk.mainWorkspace?.get_toolbox()?.flyout.workspace;
  if (!workspace) throw new Error('There is no workspace to build blocks in.');
  const blocks: BlockSvg[] = [];
  try {
    Plyk.events.without(() => {
      for (const xml of xmls) blocks.push(Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), workspace) as BlockSvg);
    });
    // Texts are measured once: their font must be there before.
    const words = blocks.flatMap((block) => block.get_descendants().map((one) => one.to_string()));
    await document.fonts.load(BLOCK_FONT, words.join('')).catch(() => []);
    return await blocks_to_pngs(blocks);
  } finally {
    Plyk.events.without(() => {
      for (const block of blocks) block.dispose();
    });
  }
}

export const xml_to_png = async (xml: string) => (await xmls_to_pngs([xml]))[0] as string;
