import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

type DebuggerState = { is_debug_mode: boolean };

export const set_debugger_state = create_action<DebuggerState>('debugger/set_debugger_state');

/** Whether the developer console lies over the editor. */
export const debugger_state = create_reducer<DebuggerState>({ is_debug_mode: false }, (on) => {
  on(set_debugger_state, assign_state);
});
