/** Undo and redo of the scripts shown, and the buttons that follow them. */
import { app_store } from '#app/store/app_store.ts';
import { Plyk, type UndoStep } from '#plyk';
import { action_set_redo_state } from '../redo_state.ts';

export function sync_undo_redo_state() {
  const can_undo = (Plyk.mainWorkspace?.get_undo_stack().length ?? 0) > 0;
  const can_redo = (Plyk.mainWorkspace?.get_redo_stack().length ?? 0) > 0;
  const shown = app_store.get_state().redo_state;
  if (shown.can_undo !== can_undo || shown.can_redo !== can_redo) {
    app_store.dispatch(action_set_redo_state({ can_undo, can_redo }));
  }
}

export function undo() {
  Plyk.mainWorkspace?.undo();
  sync_undo_redo_state();
}

export function redo() {
  Plyk.mainWorkspace?.undo(true);
  sync_undo_redo_state();
}

/** The workspace goes on in these very lists: whoever owns them need not copy anything back. */
export function set_undo_redo_stacks(undo_stack: UndoStep[], redo_stack?: UndoStep[]) {
  Plyk.mainWorkspace?.set_undo_stack(undo_stack);
  if (redo_stack) Plyk.mainWorkspace?.set_redo_stack(redo_stack);
  sync_undo_redo_state();
}
