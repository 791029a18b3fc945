import { app_store } from '#app/store/app_store.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { action_update_diagram } from '../ai_state.ts';
import { for_actors_only, items_of, numbers_of } from '../block_arguments.ts';
import { ml_model_manager } from '../models/ml_model_manager.ts';
import { MachineLearning } from './machine_learning.ts';
import { matrix_manager } from './matrix_manager.ts';

export const classify_controller = new MachineLearning({
  models: ml_model_manager,
  is_hidden: (id) => app_store.get_state().ai_state.hidden_models.includes(id),
  report: (report) => app_store.dispatch(action_update_diagram(report)),
});

const as_list = (value: unknown): unknown[] => (Array.isArray(value) ? value : [String(value)]);

export const classifier_functions = (parts: FunctionParts): FunctionTable =>
  for_actors_only(parts, {
    get_excel: ({ file, index, direction }) =>
      matrix_manager.read_line(String(file), direction === 'row' ? 'row' : 'column', Number(index)),
    set_input_tensor: (args) => classify_controller.set_input_tensor(items_of(args, 'LIST').map(as_list)),
    set_output_tensor: ({ output = [] }) => classify_controller.set_output_tensor(as_list(output)),
    set_layer: (args) =>
      classify_controller.set_layer(String(args.name), numbers_of(args, 'NUMBER', 'implicit_layer_input_not_number')),
    ml_train: ({ name }) => classify_controller.train(String(name)),
    ml_predict: (args) =>
      classify_controller.predict(String(args.name), numbers_of(args, 'NUMBER', 'model_feature_input_not_number')),
    ml_result: () => classify_controller.get_predict_result(),
    ml_probability: () => classify_controller.get_predict_probability(),
  });
