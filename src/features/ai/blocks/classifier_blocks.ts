/*
 * Declares the blocks that read table data and that set up, train and query a classifier model.
 * Tensors, layers and prediction inputs are growing lists built by with_items, all under the same
 * limits, while the results come from plain reporters. Two block tables are spread into one object
 * because the blocks differ in hue.
 */
import {
  menu,
  number,
  number_shadow,
  picker_shadow,
  project_menu,
  value,
} from '#blocks/definitions/building/arguments.ts';
import { blocks_of, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { socket } from '#blocks/definitions/building/changing_inputs.ts';
import { choices } from '#blocks/definitions/building/options.ts';
import { get_block_data_provider as provider } from '#blocks/definitions/building/provider_slot.ts';
import { with_items } from './item_list_blocks.ts';

/**
 * No preselection is passed, unlike in the auto player's model menu, so a new block starts on the
 * first model.
 */
const model = project_menu('name', 'model', () => provider().get_models_dropdown());
const LIST = picker_shadow('lists_get');
/**
 * Shared by the three growing blocks here: two inputs at first, at most four, numbered 0 to 3.
 * set_layer spreads it to add a value of its own, which leaves this object unchanged for the
 * others.
 */
const TWO_OF_FOUR = { start: 2, most: 4 };

/** The toolbox never offers them; projects, packages and the backpack may hold them. */
export const classifier_blocks = {
  ...blocks_of('LISTS_HUE', {
    get_excel: reporter(
      'Array',
      'GET_EXCEL',
      project_menu('file', 'matrix', () => provider().get_matrix_dropdown()),
      number('index', 1, '1,,1'),
      menu('direction', choices(['COLUMN', 'column'], ['ROW', 'row'])),
    ),
  }),
  ...blocks_of('AI_HUE', {
    set_input_tensor: with_items(statement('SET_INPUT_TENSOR'), TWO_OF_FOUR, (i) => socket(`LIST${i}`, 'Array', LIST)),
    set_output_tensor: statement('SET_OUTPUT_TENSOR', value('output', 'Array', LIST)),
    set_layer: with_items(statement('SET_LAYER', model), { ...TWO_OF_FOUR, value: 4 }, (i) =>
      socket(`NUMBER${i}`, 'Number', number_shadow(4, '1,5,1')),
    ),
    ml_train: statement('ML_TRAIN', model),
    ml_predict: with_items(statement('ML_PREDICT', model), TWO_OF_FOUR, (i) =>
      socket(`NUMBER${i}`, 'Number', number_shadow(0)),
    ),
    ml_result: reporter(['String', 'Number'], 'ML_RESULT'),
    ml_probability: reporter('Array', 'ML_PROBABILITY'),
  }),
};
