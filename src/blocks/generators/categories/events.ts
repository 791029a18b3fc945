import {
  type BlockReader,
  type ConverterTable,
  EMPTY_TEXT,
  hat,
  input,
  quoted,
  type Row,
  statement,
  with_callback,
  word_for,
} from '../converter_table.ts';
import { scene_name } from '../project_names.ts';
import {
  indent_all,
  indent_filled_lines,
  prefix_lines,
  python_body,
  python_def,
  quote_plain,
  statement_call,
  title_case,
} from '../text_builders.ts';

export const tap_name = word_for('type', {
  mouse_click: 'when_clicked',
  mouse_down: 'when_click_mouse_on',
  mouse_up: 'when_click_mouse_off',
});
const key_action = word_for('key_event_type', { down: 'press', up: 'release' });
const stop_scope = word_for('scope', { 0: 'all', 1: 'this', 2: 'self_others', 3: 'others' });

const message = input('message', EMPTY_TEXT, "'Hi'");
const scene = (name: string) => quoted((read) => scene_name(read.field(name)));
export const chosen_scene: Row = (read) => read.atom(read.generator.quote(scene_name(read.field('scene'))));
const script_below = (read: BlockReader) => indent_filled_lines(read.generator.chain_to_code(read.block));

/** A script's head with the blocks that hang below it as its body. */
const hat_above = (name: string) => ({
  js: (read: BlockReader) => statement_call(name, [], script_below(read)),
  py: (read: BlockReader) => python_def(name, [], python_body(script_below(read), '  ')),
  includes_chain: true as const,
});

/** Only what moves in comes from a side. */
function transition(read: BlockReader) {
  const effect = read.field('transition');
  return effect === 'slide' || effect === 'bounce' ? effect + title_case(read.field('direction')) : effect;
}

const SCENE_STEPS = new Map([
  ['__next_scene', 'next'],
  ['__previous_scene', 'pre'],
]);

const set_scene: Row = (read) => {
  const step = SCENE_STEPS.get(read.field('scene'));
  if (!step) return statement_call('set_scene_by_name', [scene('scene')(read)]);
  return read.pick(statement_call('set_scene_to', [quote_plain(step)]), statement_call(`set_scene_to_${step}`));
};

export const event_converters: ConverterTable = {
  start_on_click: hat_above('when_start'),
  sprite_on_tap: hat(tap_name),
  on_keydown: {
    js: (read) =>
      statement_call(
        `when_${key_action(read)}_key`,
        [],
        `  if (key.keycode == ${read.field('key')}) {\n${indent_filled_lines(read.body())}  }\n`,
      ),
    py: (read) =>
      python_def(
        `when_${key_action(read)}_key`,
        ['keycode'],
        `  if keycode == ${read.field('key', '65')}: \n${indent_filled_lines(read.body())}  \n`,
      ),
  },
  when: {
    js(read) {
      const condition = read.input('condition', EMPTY_TEXT, read.orders.ORDER_NONE);
      const test = prefix_lines(`if (${condition}) {\n${read.body()}}\n`, '  ');
      return statement_call('when', [], prefix_lines(`while (true) {\n${test}}\n`, '  '));
    },
    py(read) {
      const test = indent_all(`if ${read.input('condition', 'False')}:\n${read.body()}`);
      return python_def('when', [], indent_all(`while True:\n${test}`));
    },
  },
  terminate: statement('stop_project'),
  stop: statement('stop_code', quoted(stop_scope)),
  restart: statement('restart_project'),

  broadcast_input: (read) => read.atom(read.generator.quote(read.field('MESSAGE'))),
  self_listen: {
    js: with_callback('when_get_signal', message),
    py: (read) =>
      python_def('when_get_signal', ['signal'], `  if signal == ${message(read)}:\n${indent_all(read.body())}`),
  },
  self_broadcast: statement('send_signal', message),
  self_broadcast_and_wait: statement('send_signal_and_wait', message),

  get_current_scene: chosen_scene,
  switch_to_screen: statement('switch_to_screen', (read) => read.input('screen', quote_plain(scene_name('')))),
  on_running_group_activated: hat_above('when_switch_to_current_screen'),
  set_scene_transition: statement('set_scene_transition', quoted(transition)),
  backdrop_on_change: {
    js: with_callback('when_scene_changed', scene('sprite')),
    py: (read) =>
      python_def(
        'when_scene_changed',
        ['scene_name'],
        `  if scene_name == ${scene('sprite')(read)}: \n${indent_filled_lines(read.body())}  \n`,
      ),
  },
  set_scene,
  set_scene_by_index: statement('set_scene_by_index', input('index', 0, 1)),
};
