import { reencode_image } from '#app/utils/images.ts';
import { editor_parts } from '../editor_parts.ts';

const QUALITY = 90;

/** A JPEG of the stage showing a scene, or nothing when it cannot be drawn. */
export async function generate_preview(scene_id: string): Promise<string | undefined> {
  try {
    const image = await editor_parts.stage.screenshot(scene_id);
    return image && (await reencode_image(image, QUALITY));
  } catch (error) {
    console.error('No image of the stage could be made', error);
    return undefined;
  }
}
