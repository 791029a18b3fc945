import { create_reducer } from '#app/store/actions.ts';

export const device_widget_state = create_reducer({});
