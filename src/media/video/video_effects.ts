import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { clear_references, rename_references } from '#blocks/engine/references/block_references.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { is_user_on, show_removal_notice } from '#document/effects/co_editors.ts';
import { follow_change, on_removal } from '#document/effects/follow_change.ts';
import { open_document } from '#document/open_document.ts';
import type { VideoEntry } from '#document/project_document.ts';
import type { EffectCallback, EffectTable } from '#document/store/project_doc_adapter.ts';
import { action_add_video, action_remove_video, set_theatre_state } from '#document/theatre/theatre_actions.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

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

/** A new video takes the place of all others. The stage tells how large it came out. */
const videos_replaced: EffectCallback = () => {
  let added: VideoEntry | undefined;
  follow_change(
    async () => {
      added = Object.values(open_document().theatre.videos)[0];
      if (!added) return;
      added = { ...added, url: editor_parts.take_pending_video_address?.(added.id) ?? added.url };
      added = (await get_stage_facade().add_video(added)) ?? added;
    },
    () => {
      for (const video_id of Object.keys(shown_videos())) {
        if (video_id !== added?.id) app_store.dispatch(action_remove_video({ video_id }));
      }
      if (!added) return;
      app_store.dispatch(action_add_video({ video: added }));
      app_events.emit('add_video_done', added.id);
    },
  );
};

const field_changed =
  <K extends keyof VideoEntry>(
    field: K,
    show?: (id: string, value: NonNullable<VideoEntry[K]>) => void,
  ): EffectCallback =>
  ({ path }) => {
    const id = String(path[2]);
    const current = () => open_document().theatre.videos[id]?.[field];
    follow_change(
      () => {
        const value = current();
        if (value !== undefined && value !== null) show?.(id, value);
      },
      () => {
        const video = shown_videos()[id];
        if (!video) return;
        const videos = { ...shown_videos(), [id]: { ...video, [field]: current() } };
        app_store.dispatch(set_theatre_state({ videos }));
      },
    );
  };

export const video_effects: EffectTable = {
  pick: { 'theatre/videos/:id': on_removal(video_removed) },
  drop: {
    'theatre/videos': videos_replaced,
    'theatre/videos/:id/sound_url': field_changed('sound_url'),
    'theatre/videos/:id/img_array': field_changed('img_array'),
    'theatre/videos/:id/json_array': field_changed('json_array'),
    'theatre/videos/:id/visible': field_changed('visible', (id, visible) =>
      get_stage_facade().set_video_visibility(id, visible),
    ),
    'theatre/videos/:id/x': field_changed('x', (id, x) => get_stage_facade().set_video_position(id, { x })),
    'theatre/videos/:id/y': field_changed('y', (id, y) => get_stage_facade().set_video_position(id, { y })),
    'theatre/videos/:id/scale': field_changed('scale', (id, scale) => get_stage_facade().set_video_scale(id, scale)),
    'theatre/videos/:id/name': field_changed('name', (id, name) => {
      const old_name = shown_videos()[id]?.name;
      if (old_name) rename_references(old_name, name, 'video', undefined, false);
    }),
  },
  edit: {},
};
