import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';
import type { BlockShowState } from '#document/project_document.ts';
import { default_toolbox_show_state } from '#document/templates/toolbox_defaults.ts';

/** Asks for extension categories to be shown or hidden; the toolbox follows, and then this slice. */
export const action_set_toolbox_flags = create_action<Partial<BlockShowState>>('toolbox/set_flags');
/** The same for all of a project that opens. */
export const action_open_toolbox = create_action<Partial<BlockShowState>>('toolbox/open');
/** Notes switches that the toolbox has taken over. */
export const action_update_toolbox_state = create_action<Partial<BlockShowState>>('toolbox/update_state');

/** Which extension categories the toolbox shows. */
export const toolbox_state = create_reducer(default_toolbox_show_state(), (on) => {
  on(action_update_toolbox_state, assign_state);
});
