import { split_file_name } from '#app/utils/files.ts';
import { is_gif_file, load_image_files } from '#app/utils/images.ts';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { create_task_queue } from '#app/utils/task_queue.ts';
import { compress_image } from '#assets/images/compress_image.ts';
import { show_compress_progress, show_resize_notice } from '#assets/images/compression_toasts.ts';
import { ask_image_worker } from '#assets/images/image_worker.ts';
import { show_refused_images } from '#assets/images/show_refused_images.ts';
import { make_upload_errors, type ShowUploadError } from '#assets/images/upload_errors.ts';
import { note_addition } from '#document/additions.ts';
import { add_actor_from_images } from '#document/entities/actors.ts';
import { add_styles_from_urls } from '#document/entities/add_styles.ts';
import { type Place, selected_place } from '#document/entities/place.ts';
import { check_name } from '#document/naming/name_rules.ts';
import { open_document } from '#document/open_document.ts';
import { is_line_failure } from '#document/publish_resources.ts';

const in_turn = create_task_queue();

/**
 * Adds the images among the files: each as an actor of its own or, with an owner, as styles of that actor or scene.
 * An animation becomes one actor with a style for each of its frames. Imports wait for each other.
 */
export function import_image_files(
  files: File[],
  owner_id?: string,
  show_error = make_upload_errors(files.length),
): Promise<void> {
  const place = selected_place();
  const added = in_turn(() => (place.project.aborted ? undefined : add_images(files, owner_id, place, show_error)));
  return note_addition(added.catch((error) => console.error('Images could not be added', error)));
}

/** Those of the files that can be added. */
export async function choose_images(files: File[], show_error: ShowUploadError) {
  const chosen = await load_image_files(files);
  if (chosen.oversize.length > 0) show_error('too_large', chosen.oversize);
  if (chosen.unsupported.length > 0) show_error('type_error', chosen.unsupported);
  if (chosen.broken.length > 0) show_error('file_error', chosen.broken);
  show_refused_images(chosen.refused);
  return chosen.files;
}

type Image = { name: string; frames: Blob[] };

/** The images with the names that they give their actors or styles; animations taken apart. */
async function read_images(files: File[], show_error: ShowUploadError): Promise<Image[]> {
  const images: Image[] = [];
  for (const file of files) {
    const { name } = check_name(split_file_name(file.name).file_name, '');
    try {
      const frames = is_gif_file(file) ? await ask_image_worker('split_gif', { file }) : [file];
      images.push({ name, frames });
    } catch (error) {
      console.error(`${file.name} could not be read`, error);
      show_error('invalid_gif');
    }
  }
  return images;
}

async function add_images(
  files: File[],
  owner_id: string | undefined,
  { project, scene }: Place,
  show_error: ShowUploadError,
) {
  const progress = show_compress_progress();
  let added = 0;
  const failed: string[] = [];
  try {
    const chosen = await choose_images(files, show_error);
    if (chosen.length === 0) return;
    const images = await read_images(chosen, show_error);
    const total = images.reduce((sum, { frames }) => sum + frames.length, 0);
    const role = owner_id && owner_id in open_document().theatre.scenes ? 'background' : 'actor';
    let done = 0;
    for (const [index, { name, frames }] of images.entries()) {
      const urls: string[] = [];
      for (const frame of frames) {
        progress.count(done, total);
        const { image, is_resize } = await compress_image(frame, frames.length > 1 ? 'actor' : role);
        if (is_resize) show_resize_notice();
        urls.push(await read_as_data_url(image));
        done += 1;
        progress.count(done, total);
      }
      try {
        // Another project may have been opened meanwhile.
        if (project.aborted) return;
        if (owner_id) owner_id = await add_styles_from_urls(urls, name, owner_id);
        else await add_actor_from_images(urls, name, scene);
        added += 1;
      } catch (error) {
        console.error(`${name} could not be added`, error);
        if (project.aborted) return;
        if (!is_line_failure(error)) failed.push(name);
        else {
          failed.push(...images.slice(index).map((image) => image.name));
          break;
        }
      }
    }
    if (failed.length > 0) show_error('network_error', failed);
  } finally {
    progress.close(added > 0);
  }
}
