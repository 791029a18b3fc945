/*
 * Exports a reducer that is created from an empty object.
 */
import { create_reducer } from '#app/store/actions.ts';

export const material_dialog_state = create_reducer({});
