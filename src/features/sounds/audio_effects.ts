import { app_store } from '#app/store/app_store.ts';
import { remove_audio_urls } from '#assets/resources/audio_url_registry.ts';
import {
  clear_references,
  refresh_reference_labels,
  rename_references,
} from '#blocks/engine/references/block_references.ts';
import { refresh_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { end_local_drag, is_user_on, show_removal_notice } from '#document/effects/co_editors.ts';
import { follow_change, on_removal } from '#document/effects/follow_change.ts';
import { open_document } from '#document/open_document.ts';
import type { AudioRecord } from '#document/project_document.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import type { EffectCallback, EffectTable } from '#document/store/project_doc_adapter.ts';
import { action_update_audio_order } from './audio_order_state.ts';
import { apply_sound_levels, load_document_sound } from './audio_resources.ts';
import {
  action_remove_audio,
  action_rename_audio,
  action_set_playback_rate,
  action_set_volume,
} from './audio_state.ts';
import { AudioPlayer } from './playback/audio_player.ts';

const mirror_order = () => app_store.dispatch(action_update_audio_order([...open_document().audio_order]));

const sound_removed: EffectCallback = ({ path, fromServer, userId }) => {
  const id = String(path[1]);
  follow_change(
    () => {
      if (!fromServer) clear_references(id, 'audio');
      AudioPlayer.unload(id);
      remove_audio_urls(id);
      if (fromServer && is_user_on(['sound'], CollElementType.Audio, id)) show_removal_notice(userId);
    },
    () => {
      app_store.dispatch(action_remove_audio(id));
      mirror_order();
      refresh_reference_labels('audio');
    },
  );
};

/** An effect on a sound that the document still has when its turn comes. */
const sound_changed =
  (follow: (sound: AudioRecord) => void): EffectCallback =>
  ({ path }) =>
    queue_doc_task(() => {
      const sound = open_document().audio[String(path[1])];
      if (sound) follow(sound);
    });

// Nothing waits for the data: the panel shows the sound as soon as it is loaded.
const sound_inserted = sound_changed((sound) => void load_document_sound(sound));

const sound_renamed = sound_changed(({ id, name }) => {
  app_store.dispatch(action_rename_audio({ audio_id: id, audio_name: name }));
  rename_references('audio');
});

const order_changed: EffectCallback = ({ fromServer }) =>
  follow_change(
    () => {
      if (fromServer) end_local_drag('audio');
    },
    () => {
      mirror_order();
      refresh_toolbox_selection();
      refresh_reference_labels('audio');
    },
  );

export const audio_effects: EffectTable = {
  pick: { 'audio/:id': on_removal(sound_removed), 'audio_order/:d': on_removal(order_changed) },
  drop: {
    'audio/:id': sound_inserted,
    'audio/:id/name': sound_renamed,
    'audio/:id/playback_rate': sound_changed(({ id, playback_rate }) => {
      app_store.dispatch(action_set_playback_rate({ audio_id: id, playback_rate }));
      apply_sound_levels(id);
    }),
    'audio/:id/volume': sound_changed(({ id, volume }) => {
      app_store.dispatch(action_set_volume({ audio_id: id, volume }));
      apply_sound_levels(id);
    }),
    audio_order: order_changed,
    'audio_order/:d': order_changed,
  },
  edit: {},
};
