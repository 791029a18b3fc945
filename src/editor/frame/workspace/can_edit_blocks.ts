import type { RootState } from '#app/store/app_store.ts';
import { is_held_by_other } from '#document/entities/workspace_lock.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { overlays } from '#ui_kit/overlays.tsx';

/** Whether the user may change the shown blocks, and nothing lies over them. */
export function can_edit_blocks(state: RootState): boolean {
  const { dialog_state, loader_state, run_state, theatre_state } = state;
  return !(
    run_state.run_state === RunType.global ||
    theatre_state.full_screen ||
    loader_state.is_show ||
    Object.values(dialog_state.display).includes(true) ||
    [...overlays.entries.values()].some(({ covers_blocks, is_shown }) => covers_blocks && is_shown?.(state)) ||
    is_held_by_other(theatre_state.current_entity, state)
  );
}
