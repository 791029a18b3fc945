/** What the user does with the AI lab's models. */

import { v4 as new_id } from 'uuid';
import { list_names } from '#app/i18n/i18n_core.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { refresh_toolbox } from '#blocks/toolbox/toolbox_builder.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { ask_before_removal } from '#ui_kit/dialogs/ask_before_removal.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { action_ai_lab_open } from '../ai_lab_state.ts';
import { disable_model_blocks, update_model_blocks } from './model_blocks.ts';
import { type AILabModelRecord, data_state_of, empty_table, is_used_row } from './model_record.ts';
import {
  fetch_table,
  get_ai_model_by_id,
  get_ai_models,
  type LabModel,
  MAX_MODELS,
  remove_ai_model_by_id,
  set_ai_model,
  take_added_rows,
} from './model_registry.ts';

const show_models = () => refresh_toolbox('AILAB', false);

export function open_new_model() {
  const has_room = get_ai_models().length < MAX_MODELS;
  app_store.dispatch(has_room ? action_ai_lab_open(undefined) : show_toast({ content: 'ai_lab/models_limit' }));
}

export async function open_model(id: string) {
  const model = get_ai_model_by_id(id);
  if (!model) return;
  await fetch_table(model);
  // Another project may have been opened meanwhile.
  if (model !== get_ai_model_by_id(id)) return;
  stop_if_running();
  const data_state = take_added_rows(model);
  if (!data_state) show_error_toast('disconnect_tips');
  const stand_in = data_state_of(empty_table(model.record.model_state));
  app_store.dispatch(action_ai_lab_open({ ...model.record, data_state: data_state ?? stand_in }));
}

/** Takes a model from the lab into the project. */
export function save_ai_model({ data_state, ...record }: AILabModelRecord) {
  const id = record.model_state.id ?? new_id();
  // The empty table that stood in for one that could not be fetched does not take its place.
  const data_url = get_ai_model_by_id(id)?.record.data_url;
  const keeps_url = data_url && !data_state?.data.flat().some(is_used_row);
  update_model_blocks(set_ai_model(id, keeps_url ? { ...record, data_url } : { ...record, data_state }));
  show_models();
}

function ask_to_remove(models: LabModel[], on_removed: () => void) {
  const model_name = list_names(models.map(({ record }) => record.model_state.model_name));
  ask_before_removal({
    intl_title: get_intl().formatMessage({ id: 'ai_lab/remove_model_confirm_title' }, { model_name }),
    tips: ['ai_lab/remove_model_confirm_tip'],
    remove: { text: 'ai_lab/delete' },
    keep: { text: 'ai_lab/cancel' },
    on_remove() {
      for (const { id } of models) {
        remove_ai_model_by_id(id);
        disable_model_blocks(id);
      }
      on_removed();
    },
  });
}

export function ask_to_remove_model(id: string) {
  const model = get_ai_model_by_id(id);
  if (model) ask_to_remove([model], show_models);
}

/** The models go with their category. */
export function ask_to_clear_ai_lab(remove_category: () => void) {
  const models = get_ai_models();
  if (models.length > 0) ask_to_remove(models, remove_category);
  else remove_category();
}
