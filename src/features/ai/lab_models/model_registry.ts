/** The AI lab's models of the open project. */

import { is_cdn_url, to_backup_url } from '#app/config/cdn_hosts.ts';
import { fetch_json } from '#app/http/fetch_json.ts';
import { app_store } from '#app/store/app_store.ts';
import { unique_numbered_name } from '#document/naming/unique_names.ts';
import { without_marking } from '#files/save/saved_mark.ts';
import { action_set_ai_lab_model_count } from '../ai_lab_state.ts';
import {
  type AILabModelRecord,
  data_state_of,
  merge_added_rows,
  read_model_record,
  read_table,
} from './model_record.ts';

export const MAX_MODELS = 4;
/** Ms that a project waits for a table before it opens without it. */
const FETCH_TIMEOUT = 10_000;

export type LabModel = {
  id: string;
  record: AILabModelRecord;
  /** Per class, the rows that blocks have added since the table was last open in the lab. They are saved with it. */
  extra_data: number[][][];
};

const models = new Map<string, LabModel>();

const tell_count = () => app_store.dispatch(action_set_ai_lab_model_count(models.size));

/** The oldest first. */
export const get_ai_models = () => [...models.values()];
export const get_ai_model_by_id = (id: string) => models.get(id);
export const get_ai_model_by_name = (name: string) =>
  get_ai_models().find(({ record }) => record.model_state.model_name === name);

/** Adds or replaces a model, under a name that no other has. */
export function set_ai_model(id: string, record: AILabModelRecord): LabModel {
  const others = get_ai_models().filter((model) => model.id !== id);
  const taken = others.map((model) => ({ name: model.record.model_state.model_name }));
  const model_name = unique_numbered_name(taken, record.model_state.model_name);
  const model = { id, record: { ...record, model_state: { ...record.model_state, id, model_name } }, extra_data: [] };
  models.set(id, model);
  tell_count();
  return model;
}

export function remove_ai_model_by_id(id: string) {
  models.delete(id);
  tell_count();
}

const with_added_rows = ({ record, extra_data }: LabModel): AILabModelRecord => {
  const { data_state } = record;
  if (!data_state || extra_data.length === 0) return { ...record };
  return { ...record, data_state: data_state_of(merge_added_rows(data_state.data, extra_data).data) };
};

/** Copies, as a cloud save notes in them where it has put their tables. */
export const get_saved_ai_models = () =>
  Object.fromEntries(get_ai_models().map((model) => [model.id, with_added_rows(model)]));

/** Makes the added rows a part of the table for good. Gives it with their places, while it is there at all. */
export function take_added_rows(model: LabModel) {
  const { record, extra_data } = model;
  if (!record.data_state) return undefined;
  model.record = with_added_rows(model);
  model.extra_data = [];
  return merge_added_rows(record.data_state.data, extra_data);
}

const fetch_in_time = (url: string) => fetch_json(url, { signal: AbortSignal.timeout(FETCH_TIMEOUT) });

/** Fetches a model's table unless it has one. After a failure the model keeps the table's URL. */
export async function fetch_table(model: LabModel) {
  const { data_url, ...record } = model.record;
  if (!data_url) return;
  try {
    const saved = await fetch_in_time(data_url).catch((error) =>
      is_cdn_url(data_url) ? fetch_in_time(to_backup_url(data_url)) : Promise.reject(error),
    );
    const data_state = data_state_of(read_table(saved, record.model_state));
    without_marking(() => {
      model.record = { ...record, data_state };
    });
  } catch (error) {
    console.warn(`The table of the model "${record.model_state.model_name}" could not be fetched`, error);
  }
}

/** Takes over a project's models, in place of those before. */
export async function set_ai_lab(ai_lab: Record<string, unknown>) {
  models.clear();
  tell_count();
  for (const saved of Object.values(ai_lab)) {
    const record = read_model_record(saved);
    if (!record?.model_state.id) continue;
    set_ai_model(record.model_state.id, record);
  }
  await Promise.all(get_ai_models().map(fetch_table));
}
