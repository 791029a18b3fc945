import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';
import { type BlockShowState, TOOLBOX_SWITCHES } from '#document/project_document.ts';

/** Asks for extension categories to be shown or hidden; the toolbox follows, and then this slice. */
export const action_set_toolbox_flags = create_action<Partial<BlockShowState>>('toolbox/set_flags');
/** Notes switches that the toolbox has taken over. */
export const action_update_toolbox_state = create_action<Partial<BlockShowState>>('toolbox/update_state');

const all_off = {
  current_type: '',
  ...Object.fromEntries(TOOLBOX_SWITCHES.map((name) => [name, false])),
} as BlockShowState;

/** Which extension categories the toolbox shows. */
export const toolbox_state = create_reducer(all_off, (on) => {
  on(action_update_toolbox_state, assign_state);
});
