/** Project files whose scripts use the AI's blocks. */

import type { ProjectDocument } from '#document/project_document.ts';
import { LAB_BLOCK_TYPES, mutation_xml } from '#features/ai/blocks/lab_blocks.ts';
import { sheet_of_points } from '#features/ai/classifier/matrix_manager.ts';
import { point_sets } from '#features/ai/data/point_sets.ts';
import { Network } from '#features/ai/network/network.ts';
import { to_network_text } from '#features/ai/network/network_json.ts';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { block, define, get, repeat, set, type TestBlock, type TestPart } from '#vorn/testing';

type Scripts = Record<string, TestBlock[][]>;

export const MODEL = 'model';
const models = (name: string) => ({ [MODEL]: { id: MODEL, name, output_value: [], training_times: 0 } });

/** `mutations`: by block type. */
export function ai_project(actors: Scripts, parts: object, mutations: Record<string, string> = {}) {
  const project: ProjectDocument = JSON.parse(program_project({ Scene: actors }));
  for (const { block_data_json } of Object.values(project.theatre.actors)) {
    for (const record of Object.values(block_data_json?.blocks ?? {})) {
      record.mutation = mutations[record.type] ?? '';
      record.is_output ||= /^(get_excel|ml_result|ai_lab_(predict|classify)|lists_get|random|.*is_dead)/.test(
        record.type,
      );
    }
  }
  return { ...project, ...parts };
}

// The classifier

const column = (index: number) => block('get_excel', { file: 'points', index, direction: 'column' });
const answer = (NUMBER0: number, NUMBER1: number) => [
  block('ml_predict', { name: MODEL, NUMBER0, NUMBER1 }),
  note_out(block('ml_result')),
];

/** Two sprites train one model on the left-right matrix, ten times each, and then ask it. */
export function classifier_project(model_name: string) {
  const script = [
    block('start_on_click'),
    block('set_input_tensor', { LIST0: column(1), LIST1: column(2) }),
    block('set_output_tensor', { output: column(3) }),
    block('set_layer', { name: MODEL, NUMBER0: 3, NUMBER1: 4 }),
    repeat(10, block('ml_train', { name: MODEL })),
    ...answer(6.15, 23.05),
    ...answer(38.3, 15.75),
  ];
  const matrix = { points: { id: 'points', name: 'Points', content: sheet_of_points(point_sets.left_right) } };
  const actors = { Cat: [script], Dog: [script] };
  return ai_project(actors, { matrix, models: models(model_name) });
}

// The auto player

const math = (A: TestPart, OP: string, B: TestPart) => block('math_arithmetic', { A, OP, B });
const compare = (A: TestPart, OP: string, B: TestPart) => block('logic_compare', { A, OP, B });
const both = (A: TestPart, OP: string, B: TestPart) => block('logic_operation', { A, OP, B });
const when = (IF0: TestPart, ...DO0: TestBlock[]) => block('controls_if', { IF0, DO0 });
const add = (variable: string, value: TestPart) => set(variable, math(get(variable), 'ADD', value));
const size_of = (NUM: TestPart) => block('math_single', { OP: 'ABS', NUM });

type Game = { actors: number; most_frames: number; makes_model: boolean };

/** Birds fly through the gap of a wall that comes again and again. A bird's score is the frames that it survives. */
export function flying_game({ actors, most_frames, makes_model }: Game) {
  const above_gap = math(get('y'), 'MINUS', get('gap'));
  const hits_wall = both(compare(get('wall'), 'LT', 20), 'AND', compare(size_of(above_gap), 'GT', 70));
  const is_out = both(compare(size_of(get('y')), 'GT', 300), 'OR', compare(get('score'), 'GTE', most_frames));
  const fly = [
    block('auto_player_set_feature', {
      FEATURE0: math(above_gap, 'DIVIDE', 50),
      FEATURE1: math(get('speed'), 'DIVIDE', 10),
    }),
    block('auto_player_make_decision'),
    add('speed', -2),
    add('y', get('speed')),
    add('score', 1),
    block('self_move_to', { x: -200, y: get('y') }),
    when(both(hits_wall, 'OR', is_out), block('auto_player_actor_die')),
  ];
  const Bird = [
    [
      block('start_on_click'),
      ...(makes_model
        ? [block('auto_player_init_new_model', { model_name: MODEL, input: 2, output: 2, LAYER0: 4 })]
        : []),
      block('auto_player_use_model_unsupervised', { actor_num: String(actors), model_name: MODEL }),
      block('auto_player_set_action', { ACTION0: 'flap', ACTION1: 'auto_player_no_action' }),
      block('auto_player_run_game_ai'),
      block('auto_player_train_save_restart', { algorithm_name: 'evolution', model_name: MODEL }),
    ],
    [
      block('auto_player_on_ai_ready', {
        DO: [
          block('repeat_forever_until', { condition: block('auto_player_actor_is_dead'), DO: fly }),
          block('auto_player_record_score_and_delete_actor', { val_name: 'score' }),
        ],
      }),
    ],
    [define('flap', [], set('speed', 14))],
  ];
  const come = [add('wall', -15), block('self_move_to', { x: math(get('wall'), 'MINUS', 200), y: get('gap') })];
  const again = [set('wall', 450), set('gap', block('random', { a: -120, b: 120 }))];
  const Gap = [
    [
      block('auto_player_on_ai_ready', {
        DO: [block('repeat_forever', { DO: [when(compare(get('wall'), 'LT', -20), ...again), ...come] })],
      }),
    ],
  ];
  const project = ai_project(
    { Bird, Gap },
    { models: models('Pilot') },
    { procedures_2_defnoreturn: '<mutation/>', auto_player_init_new_model: '<mutation items="1"/>' },
  );
  for (const id of ['wall', 'gap', 'y', 'speed', 'score']) {
    const scope = id === 'wall' || id === 'gap' ? { is_global: true } : { is_global: false, current_entity: 'Bird' };
    const variable = {
      ...project.variables.out,
      id,
      name: id,
      type: 'any',
      value: id === 'wall' ? -30 : 0,
      visible: false,
    };
    Object.assign(project.variables, { [id]: { ...variable, ...scope } });
    project.variable_order.push(id);
  }
  return project;
}

// The AI lab

/** A model that has learned to call a size below 5 "constructor", and every other "large". */
function lab_model(model_name: string, rows_per_class = 5) {
  const rows = (from: number) => Array.from({ length: rows_per_class }, (_, row) => [from + (row % 5)]);
  return {
    model_state: {
      id: MODEL,
      model_name,
      model_type: 1,
      features: ['size'],
      classifications: ['constructor', 'large'],
      hidden_layers: [1],
      net: to_network_text(new Network([1, 1, 2], 'tanh', [0, 1, 0, 0, -3, 3])),
      max: [10],
      min: [0],
    },
    training_state: { training_status: 'stopped' },
    data_url: `data:application/json,${encodeURIComponent(JSON.stringify([rows(0), rows(5)]))}`,
  };
}

/** A sprite asks that model about the sizes 1 and 9, after giving it the row 77. */
export function lab_project(model_name: string, rows_per_class?: number) {
  const ask = (LAYER0: number) => note_out(block('ai_lab_predict_classification', { MODEL: model_name, LAYER0 }));
  const add_row = block('ai_lab_add_data', { MODEL: model_name, LAYER0: 77, CLASS: 'constructor' });
  const names = { id_: MODEL, model_name, feature_name: 'size', class_name: 'constructor,large' };
  return ai_project(
    { Cat: [[block('start_on_click'), add_row, ask(1), ask(9)]] },
    { ai_lab: { [MODEL]: lab_model(model_name, rows_per_class) } },
    Object.fromEntries(LAB_BLOCK_TYPES.map((type) => [type, mutation_xml(type, names)])),
  );
}
