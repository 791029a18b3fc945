import { open_document } from '../open_document.ts';
import type { VideoEntry } from '../project_document.ts';
import { apply_ops, remove, set, set_props } from './doc_ops.ts';
import { switch_on } from './toolbox_ops.ts';

export const video = {
  /** A project holds one video: a new one takes the place of the old one. */
  add_video(video: VideoEntry) {
    apply_ops(switch_on('video'), set(['theatre', 'videos'], { [video.id]: video }));
  },

  set_video_visible(video_id: string, visible: boolean) {
    apply_ops(set(['theatre', 'videos', video_id, 'visible'], visible));
  },

  set_video_props(video_id: string, props: Partial<VideoEntry>) {
    apply_ops(...set_props(['theatre', 'videos', video_id], props));
  },

  /** A co-editor may have been faster. */
  remove_video(video_id: string) {
    if (open_document().theatre.videos[video_id]) apply_ops(remove(['theatre', 'videos', video_id]));
  },

  /** The sound, the images and their descriptions that phones play instead of the video. */
  add_wechat_data(video_id: string, sound_url: string, img_array: string[], json_array: unknown[]) {
    apply_ops(...set_props(['theatre', 'videos', video_id], { sound_url, img_array, json_array }));
  },
};
