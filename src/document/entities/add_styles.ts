/** Images that the user has chosen as costumes or backgrounds. */
import { open_project_signal } from '../project_info.ts';
import { is_line_failure } from '../publish_resources.ts';
import { add_actor_from_frames } from './actors.ts';
import { frames_of_material, type LibraryItem, type MaterialFrame } from './material_frames.ts';
import { new_style_record } from './new_records.ts';
import { is_still_there } from './place.ts';
import { add_new_style } from './styles.ts';

/**
 * Adds images as styles of an actor or scene. When that is gone by the time an image is ready, because a co-editor has
 * deleted it or an older version has been restored, the images that are left become an actor of their own. Gives the id of
 * whoever has the last one. One that is refused does not keep the others away; rejects then, when all have been tried.
 */
async function add_styles(frames: MaterialFrame[], owner_id: string): Promise<string> {
  const project = open_project_signal();
  let failure: unknown;
  for (const [index, { name, url }] of frames.entries()) {
    try {
      await add_new_style(new_style_record(name, owner_id), url, owner_id);
    } catch (error) {
      if (project.aborted || is_line_failure(error)) throw error;
      if (!is_still_there(project, owner_id)) {
        owner_id = await add_actor_from_frames(name, frames.slice(index));
        break;
      }
      failure = error;
    }
  }
  if (failure) throw failure;
  return owner_id;
}

export const add_styles_from_urls = (urls: string[], name: string, owner_id: string) =>
  add_styles(
    urls.map((url) => ({ name, url })),
    owner_id,
  );

/** Adds the frames of a material. */
export const add_styles_from_material = (item: LibraryItem, owner_id: string) =>
  add_styles(frames_of_material(item).frames, owner_id);
