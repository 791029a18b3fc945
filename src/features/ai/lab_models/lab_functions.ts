import { is_number } from '#app/utils/numbers.ts';
import { domain_error } from '#runtime/functions/domain_error.ts';
import type { FunctionTable } from '#runtime/functions/function_parts.ts';
import type { BlockArguments, DomainFunction } from '#vorn';
import { most_probable } from '../network/network.ts';
import type { ModelState } from './model_record.ts';
import { get_ai_model_by_name } from './model_registry.ts';
import { predict } from './prediction.ts';

/** A class "12" is the number 12 in a program. */
const number_or_text = (text: string) => (Number.isNaN(Number(text)) ? text : Number(text));

const feature_values = (args: BlockArguments, { features }: ModelState) => features.map((_, i) => args[`LAYER${i}`]);

/** `nothing`: the answer where the model is gone, or has never been trained. */
const prediction =
  (nothing: unknown, answer: (probabilities: readonly number[], model: ModelState) => unknown): DomainFunction =>
  (args) => {
    const model = get_ai_model_by_name(String(args.MODEL))?.record.model_state;
    if (!model) return nothing;
    const values = feature_values(args, model);
    if (!values.every(is_number)) return Number.NaN;
    const probabilities = predict(model, values);
    return probabilities ? answer(probabilities, model) : nothing;
  };

export const lab_functions: FunctionTable = {
  ai_lab_predict_classification: prediction('', (probabilities, { classifications }) =>
    number_or_text(classifications[most_probable(probabilities)] ?? ''),
  ),
  ai_lab_predict_confidence: prediction(0, (probabilities) => Math.round(100 * Math.max(...probabilities))),
  ai_lab_classify({ CLASS }) {
    if (CLASS === '?') throw domain_error('unknown_error');
    return number_or_text(String(CLASS));
  },
  ai_lab_add_data(args) {
    const model = get_ai_model_by_name(String(args.MODEL));
    if (!model) return;
    const { model_state } = model.record;
    const class_index = model_state.classifications.indexOf(String(args.CLASS));
    if (class_index < 0) throw domain_error('unknown_error');
    model.extra_data[class_index] ??= [];
    model.extra_data[class_index].push(feature_values(args, model_state).map((value) => Number(value) || 0));
  },
};
