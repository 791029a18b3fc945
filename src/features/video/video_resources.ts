import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import type { VideoEntry } from '#document/project_document.ts';

/** A clip that was just uploaded plays from its file, without being downloaded again. */
let local_video: { id: string; file: Blob } | undefined;

/** A project holds one clip at most. */
export const get_project_video = (): VideoEntry | undefined => Object.values(open_document().theatre.videos)[0];

/** "add_video_done" tells when the store and the stage have the clip. */
export function add_video_to_project(file: Blob, clip: Pick<VideoEntry, 'id' | 'name' | 'url' | 'width' | 'height'>) {
  local_video = { id: clip.id, file };
  project_doc_ops.video.add_video({ ...clip, visible: true, x: 0, y: 0, scale: 1 });
}

/** Gives the file once. */
export function take_local_video(id: string) {
  const file = local_video?.id === id ? local_video.file : undefined;
  local_video = undefined;
  return file;
}
