import { assign_state, create_action, create_reducer } from './actions.ts';

type LoaderState = { is_show: boolean; type: 'loading_project' | 'teach_plan' | '' };

/** Asks the loader's flow to cover the editor, or to uncover it. */
export const action_show_loader = create_action<LoaderState>('loader/show_loader');
export const action_set_loader_state = create_action<LoaderState>('loader/set_loader_state');

/** The loader that covers the whole editor. While it is shown, the editor is busy. */
export const loader_state = create_reducer<LoaderState>({ is_show: false, type: '' }, (on) => {
  on(action_set_loader_state, assign_state);
});
