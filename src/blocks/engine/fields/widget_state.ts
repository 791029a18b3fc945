import { create_reducer } from '#app/store/actions.ts';

export const widget_state = create_reducer({});
