import { app_store } from '#app/store/app_store.ts';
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
import type { MidiEntry } from '#document/project_document.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import type { EffectCallback, EffectTable } from '#document/store/project_doc_adapter.ts';
import { action_add_midi, action_remove_midi, action_reorder_midi, action_update_midi } from './midi_state.ts';
import { get_midi_player, stop_preview } from './panel/preview.ts';

const midis = () => app_store.get_state().midi_state;

const mirror_order = () => app_store.dispatch(action_reorder_midi([...open_document().midi_order]));

/** The pieces are a list: by the time the effect runs, only their ids tell which one has gone. */
const piece_removed: EffectCallback = ({ fromServer, userId }) =>
  queue_doc_task(() => {
    const left = new Set(open_document().midimusic.map(([id]) => id));
    for (const id of midis().midis.keys()) {
      if (left.has(id)) continue;
      if (midis().playing_id === id) stop_preview();
      if (!fromServer) clear_references(id, 'midimusic');
      else if (is_user_on(['midimusic'], CollElementType.Midi, id)) show_removal_notice(userId);
      app_store.dispatch(action_remove_midi(id));
    }
    mirror_order();
    refresh_reference_labels('midimusic');
  });

/** One that was only moved comes without its record, and is known. */
const piece_inserted: EffectCallback = ({ op }) =>
  queue_doc_task(() => {
    const [inserted_id] = (op.i ?? []) as [string?, MidiEntry?];
    const piece = open_document().midimusic.find(([id]) => id === inserted_id)?.[1];
    if (piece) app_store.dispatch(action_add_midi(piece));
  });

const piece_changed =
  (follow?: (piece: MidiEntry) => void): EffectCallback =>
  ({ path }) => {
    // Pieces may move up before the work starts: the id is read at once.
    const changed_id = open_document().midimusic[Number(path[1])]?.[0];
    queue_doc_task(() => {
      const piece = open_document().midimusic.find(([id]) => id === changed_id)?.[1];
      if (!piece) return;
      app_store.dispatch(action_update_midi(piece));
      follow?.(piece);
    });
  };

const volume_changed = piece_changed(({ id, vol }) => {
  if (midis().playing_id === id) get_midi_player().set_volume(vol);
});

const piece_renamed = piece_changed(() => rename_references('midimusic'));

const order_changed: EffectCallback = ({ fromServer }) =>
  follow_change(
    () => {
      if (fromServer) end_local_drag('midimusic');
    },
    () => {
      mirror_order();
      refresh_reference_labels('midimusic');
      refresh_toolbox_selection();
    },
  );

export const midi_effects: EffectTable = {
  pick: { 'midimusic/:d': on_removal(piece_removed), 'midi_order/:d': on_removal(order_changed) },
  drop: {
    'midimusic/:d': piece_inserted,
    'midimusic/:d/:d': piece_changed(),
    'midimusic/:d/:d/data': piece_changed(),
    'midimusic/:d/:d/mode': piece_changed(),
    'midimusic/:d/:d/vol': volume_changed,
    'midimusic/:d/:d/name': piece_renamed,
    'midi_order/:d': order_changed,
  },
  edit: {},
};
