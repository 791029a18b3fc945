/** These keep the store in step with the document; the stage follows the store. */
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { clear_references, refresh_reference_labels } from '#blocks/engine/references/block_references.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { is_user_on, show_removal_notice } from '#document/effects/co_editors.ts';
import { follow_change, on_removal } from '#document/effects/follow_change.ts';
import { init_extension_module } from '#document/extensions/extension_loader.ts';
import { open_document } from '#document/open_document.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import type { EffectCallback, EffectTable } from '#document/store/project_doc_adapter.ts';
import { action_add_video, action_remove_video } from '#document/theatre/theatre_actions.ts';
import { get_project_video } from './video_resources.ts';

const shown_videos = () => app_store.get_state().theatre_state.videos;

const video_removed: EffectCallback = ({ path, fromServer, userId }) => {
  const video_id = String(path[2]);
  follow_change(
    () => {
      if (!fromServer) clear_references(video_id, 'video');
      else if (is_user_on(['video'], CollElementType.Video, video_id)) show_removal_notice(userId);
    },
    () => app_store.dispatch(action_remove_video({ video_id })),
  );
};

/** A new video takes the place of all others. */
const videos_replaced: EffectCallback = () =>
  follow_change(
    () => get_project_video() && init_extension_module('video'),
    () => {
      const added = get_project_video();
      for (const video_id of Object.keys(shown_videos())) {
        if (video_id !== added?.id) app_store.dispatch(action_remove_video({ video_id }));
      }
      if (!added) return;
      app_store.dispatch(action_add_video({ video: added }));
      app_events.emit('add_video_done', added.id);
    },
  );

const field_changed: EffectCallback = ({ path }) =>
  queue_doc_task(() => {
    const [id, field] = [String(path[2]), path[3]];
    const video = open_document().theatre.videos[id];
    if (!shown_videos()[id] || !video) return;
    if (field === 'name') refresh_reference_labels('video');
    app_store.dispatch(action_add_video({ video: { ...video } }));
  });

const FIELDS = ['name', 'url', 'visible', 'x', 'y', 'scale', 'sound_url', 'img_array', 'json_array'];

export const video_effects: EffectTable = {
  pick: { 'theatre/videos/:id': on_removal(video_removed) },
  drop: {
    'theatre/videos': videos_replaced,
    ...Object.fromEntries(FIELDS.map((field) => [`theatre/videos/:id/${field}`, field_changed])),
  },
  edit: {},
};
