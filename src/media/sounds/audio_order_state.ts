import { create_reducer } from '#app/store/actions.ts';

export const audio_order_state = create_reducer({});
