/*
 * Holds whether the lab is open and with which model, plus a count of models that outlasts
 * closing.
 */
import { create_action, create_reducer } from '#app/store/actions.ts';
import type { AILabModelRecord } from './lab_models/model_record.ts';

type AILabState = {
  visible: boolean;
  /** The model that the lab opens with; none for a new one. */
  record?: AILabModelRecord;
  model_count: number;
};

export const action_ai_lab_open = create_action<AILabModelRecord | undefined>('ai_lab/open');
export const action_ai_lab_close = create_action('ai_lab/close');
export const action_set_ai_lab_model_count = create_action<number>('ai_lab/set_model_count');

export const ai_lab_state = create_reducer<AILabState>({ visible: false, model_count: 0 }, (on) => {
  // Opening without a model writes undefined over the record, so an earlier model does not come
  // back.
  on(action_ai_lab_open, (state, record) => ({ ...state, visible: true, record }));
  // Built from the count alone, which drops the record.
  on(action_ai_lab_close, ({ model_count }) => ({ visible: false, model_count }));
  on(action_set_ai_lab_model_count, (state, model_count) => ({ ...state, model_count }));
});
