import { editor_parts } from '../editor_parts.ts';

/** A JPEG of the stage showing a scene, or nothing when it cannot be drawn. */
export async function generate_preview(scene_id: string): Promise<string | undefined> {
  try {
    return await editor_parts.stage.screenshot(scene_id, { type: 'image/jpeg', quality: 0.9 });
  } catch (error) {
    console.error('No image of the stage could be made', error);
    return undefined;
  }
}
