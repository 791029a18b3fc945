/** These keep the store in step with the document; the stage follows the store. */
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { clear_references, refresh_reference_labels } from '#blocks/engine/references/block_references.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { is_user_on, show_removal_notice } from '#document/effects/co_editors.ts';
import { follow_change, on_removal } from '#document/effects/follow_change.ts';
import { init_extension_module } from '#document/extensions/extension_loader.ts';
import type { EffectCallback, EffectTable } from '#document/store/project_doc_adapter.ts';
import { action_add_video, action_remove_video } from '#document/theatre/theatre_actions.ts';
import { get_project_video } from './video_resources.ts';

const shown_videos = () => app_store.get_state().theatre_state.videos;

/** Follows what differs, whatever the operation was: co-editors get all clips, also for a new name. A project holds one. */
const videos_changed: EffectCallback = ({ fromServer, userId }) =>
  follow_change(
    async () => {
      const video = get_project_video();
      const { [video?.id ?? '']: known, ...gone } = shown_videos();
      for (const id of Object.keys(gone)) {
        if (fromServer && is_user_on(['video'], CollElementType.Video, id)) show_removal_notice(userId);
        else if (!fromServer && !video) clear_references(id, 'video');
      }
      if (known && known.name !== video?.name) refresh_reference_labels('video');
      if (video && !known) await init_extension_module('video');
    },
    () => {
      const video = get_project_video();
      const { [video?.id ?? '']: known, ...gone } = shown_videos();
      for (const video_id of Object.keys(gone)) app_store.dispatch(action_remove_video({ video_id }));
      if (video) app_store.dispatch(action_add_video({ video: { ...video } }));
      if (video && !known) app_events.emit('add_video_done', video.id);
    },
  );

const FIELDS = ['name', 'url', 'visible', 'x', 'y', 'scale', 'sound_url', 'img_array', 'json_array'];

export const video_effects: EffectTable = {
  pick: { 'theatre/videos/:id': on_removal(videos_changed) },
  drop: {
    'theatre/videos': videos_changed,
    ...Object.fromEntries(FIELDS.map((field) => [`theatre/videos/:id/${field}`, videos_changed])),
  },
  edit: {},
};
