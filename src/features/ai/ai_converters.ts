import { get_block_data_provider as provider } from '#blocks/definitions/building/provider_slot.ts';
import {
  type BlockReader,
  bare_call,
  type ConverterTable,
  EMPTY_TEXT,
  field,
  filled_inputs,
  hat,
  input,
  quoted,
  quoted_field,
  reporter,
  statement,
} from '#blocks/generators/converter_table.ts';
import { option_text, variable_name } from '#blocks/generators/project_names.ts';
import { quote_plain, reporter_call } from '#blocks/generators/text_builders.ts';
import type { DropdownOption } from '#plyk';

// Data tables and their network

/** Empty for what is gone. */
const name_among = (options: DropdownOption[], id: string) => {
  const name = option_text(id, options);
  return name === id ? '' : name;
};
const matrix = quoted((read) => name_among(provider().get_matrix_dropdown(), read.field('file')));
const network = quoted((read) => name_among(provider().get_models_dropdown(), read.field('name')));
const layer_sizes = (read: BlockReader) => filled_inputs('NUMBER')(read).join(',') || [];

const data_converters: ConverterTable = {
  get_excel: bare_call('get_excel', matrix, input('index', EMPTY_TEXT), quoted_field('direction')),
  set_input_tensor: statement('set_input_tensor', filled_inputs('LIST')),
  set_output_tensor: statement('set_output_tensor', input('output', EMPTY_TEXT)),
  set_layer: statement('set_layer', network, layer_sizes),
  ml_train: statement('train', network),
  ml_predict: statement('predict', network, filled_inputs('NUMBER')),
  ml_result: bare_call('get_train_result'),
  ml_probability: bare_call('get_train_probability'),
};

// Models of the AI lab, whose blocks carry the names in their mutation

const from_mutation = (read: BlockReader, name: string) => read.block.mutationToDom?.()?.getAttribute(name) ?? '';
const lab_model = quoted((read) => from_mutation(read, 'model_name'));

function features(read: BlockReader) {
  const entries = from_mutation(read, 'feature_name')
    .split(',')
    .flatMap((name, index) => {
      const code = read.input(`LAYER${index}`);
      return code ? `\n${quote_plain(name)} : ${code}` : [];
    });
  return `{${entries.join(',')}}`;
}

const lab_converters: ConverterTable = {
  ai_lab_predict_classification: reporter('ai_lab_predict_classification', lab_model, features),
  ai_lab_predict_confidence: reporter('ai_lab_predict_confidence', lab_model, features),
  ai_lab_classify: reporter('ai_lab_classify', lab_model, quoted_field('CLASS')),
  ai_lab_add_data: (read) =>
    `${reporter_call('ai_lab_add_data', [lab_model(read), `${features(read)},\n${quoted_field('CLASS')(read)}`])};\n`,
};

// The auto player

const model = quoted((read) => option_text(read.field('model_name'), provider().get_models_dropdown()));

const actions = (read: BlockReader) =>
  read.numbered('ACTION_DUMMY').map((name) => quote_plain(read.block.get_input(name)?.fieldRow[0]?.get_text() ?? ''));

const auto_player_converters: ConverterTable = {
  auto_player_on_ai_ready: hat('when_ai_ready'),
  auto_player_set_action: statement('set_action', actions),
  auto_player_run_game_ai: statement('run_game_ai'),
  auto_player_actor_die: statement('actor_die'),
  auto_player_actor_is_dead: (read) => read.atom(read.pick('actor_is_dead()', 'Velmora.actor_is_dead()')),
  auto_player_set_feature: statement('set_feature', filled_inputs('FEATURE')),
  auto_player_make_decision: statement('make_decision'),
  auto_player_record_score_and_delete_actor: statement('record_score_and_delete_actor', (read) =>
    variable_name(read.field('val_name'), 'any'),
  ),
  auto_player_init_new_model: statement(
    'init_new_model',
    model,
    input('input'),
    input('output'),
    filled_inputs('LAYER'),
  ),
  auto_player_use_model_unsupervised: statement('use_unsupervised_model', field('actor_num'), model),
  auto_player_use_model_supervised: statement('use_supervised_model', model),
  auto_player_record_features_for_action: statement(
    'record_features_for_action',
    quoted((read) => read.block.get_field('procedure_name')?.get_text() ?? ''),
  ),
  auto_player_train_save_restart: statement('train_save_restart', quoted_field('algorithm_name'), model),
};

export const ai_converters = { ...data_converters, ...lab_converters, ...auto_player_converters };
