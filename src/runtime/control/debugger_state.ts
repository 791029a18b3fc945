import { create_reducer } from '#app/store/actions.ts';

export const debugger_state = create_reducer({});
