import { reencode_image } from '#app/utils/pictures.ts';
import { editor_parts } from '../editor_parts.ts';

const QUALITY = 90;

/** A JPEG of the stage showing a scene, or nothing when it cannot be drawn. */
export async function generate_preview(scene_id: string): Promise<string | undefined> {
  try {
    const picture = await editor_parts.stage?.screenshot(scene_id);
    return picture && (await reencode_image(picture, QUALITY));
  } catch (error) {
    console.error('No picture of the stage could be made', error);
    return undefined;
  }
}
