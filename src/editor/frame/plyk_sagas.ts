import { select, take } from 'typed-redux-saga';
import type { RootState } from '#app/store/app_store.ts';
import { close_dialog, show_dialog } from '#app/store/dialog_state.ts';
import { is_held_by_other } from '#document/entities/workspace_lock.ts';
import { action_set_current_theatre_entity_state, action_set_full_screen } from '#document/theatre/theatre_actions.ts';
import { action_ai_lab_close, action_ai_lab_open } from '#features/ai/ai_lab_state.ts';
import { action_show_restore_history_page } from '#features/cloud/restore_history_list_state.ts';
import { set_tutorial_state } from '#features/learning/tutorial_state.ts';
import { action_set_midi_painter_state, MidiPainterState } from '#features/midi/midi_state.ts';
import { action_set_painter_state } from '#features/painter/painter_state.ts';
import { action_lock_workspace } from '#features/realtime/workspace_lock_state.ts';
import { Plyk } from '#plyk';
import { action_set_run_state, RunType } from '#runtime/control/run_state.ts';

const actions = [
  show_dialog,
  close_dialog,
  action_set_painter_state,
  action_set_midi_painter_state,
  action_ai_lab_open,
  action_ai_lab_close,
  action_show_restore_history_page,
  action_set_full_screen,
  action_set_run_state,
  action_lock_workspace,
  set_tutorial_state,
  action_set_current_theatre_entity_state,
];

function can_edit_blocks(state: RootState) {
  const { dialog_state, painter_state, midi_state, run_state, theatre_state, tutorial_state } = state;
  return !(
    run_state.run_state === RunType.global ||
    Object.values(dialog_state.display).includes(true) ||
    theatre_state.full_screen ||
    painter_state.visible ||
    state.ai_lab_state.visible ||
    tutorial_state.guide_v2 ||
    midi_state.show_midi_painter !== MidiPainterState.CLOSE ||
    state.restore_history_list_state.show_restore_history_page ||
    is_held_by_other(theatre_state.current_entity, state)
  );
}

/** The keys of the block workspace work while its blocks can be changed and nothing lies over them. */
export function* plyk_sagas() {
  while (true) {
    yield* take(actions.map(({ type }) => type));
    Plyk.mainWorkspace?.set_hotkey_enable(can_edit_blocks(yield* select((state: RootState) => state)));
  }
}
