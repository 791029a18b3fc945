import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

type CodePanelState = {
  visible: boolean;
  /** "python"; with anything else the text is JavaScript. */
  language: string;
  /** The text shown is stale. */
  need_update: boolean;
  /** Px. */
  width: number;
};

export const hide_code_panel = create_action('code_panel/hide');
export const show_code_panel = create_action('code_panel/show');
export const set_code_language = create_action<string>('code_panel/language');
export const set_code_need_update = create_action<boolean>('code_panel/need_update');
export const set_code_panel_width = create_action<number>('code_panel/set_width');

export const START_WIDTH = 500;

const initial: CodePanelState = {
  visible: false,
  language: 'blockly',
  need_update: false,
  width: START_WIDTH,
};

export const code_panel_state = create_reducer(initial, (on) => {
  on(hide_code_panel, (state) => assign_state(state, { visible: false }));
  on(show_code_panel, (state) => assign_state(state, { visible: true }));
  on(set_code_language, (state, language) => assign_state(state, { language }));
  on(set_code_need_update, (state, need_update) => assign_state(state, { need_update }));
  on(set_code_panel_width, (state, width) => assign_state(state, { width }));
});
