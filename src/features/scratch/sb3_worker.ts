/** Reads and converts a Scratch 3 file away from the page, which draws only the SVGs: workers cannot. */
import type { DrawSvg, SvgDrawing } from './convert_assets.ts';
import { type ConvertedSb3, convert_project } from './convert_project.ts';
import { read_sb3 } from './read_sb3.ts';

export type Sb3Request = { file: Blob; project_name: string };
/** An SVG comes with a port for the drawing: nothing when it cannot be drawn. */
export type Sb3Message = { svg: string } | ConvertedSb3 | { error: string };

const draw_svg: DrawSvg = async (svg) => {
  const { port1, port2 } = new MessageChannel();
  const drawing = await new Promise<SvgDrawing | undefined>((resolve) => {
    port1.onmessage = ({ data }) => resolve(data);
    self.postMessage({ svg } satisfies Sb3Message, { transfer: [port2] });
  });
  port1.close();
  if (!drawing) throw new Error('The SVG cannot be drawn.');
  return drawing;
};

async function convert({ file, project_name }: Sb3Request): Promise<Sb3Message> {
  try {
    return await convert_project(await read_sb3(file), project_name, draw_svg);
  } catch (error) {
    return { error: String(error) };
  }
}

self.onmessage = async ({ data }: MessageEvent<Sb3Request>) => self.postMessage(await convert(data));
