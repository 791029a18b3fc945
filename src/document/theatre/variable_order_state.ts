import { create_reducer } from '#app/store/actions.ts';

export const variable_order_state = create_reducer({});
