import { get_block_data_provider as provider } from '#blocks/definitions/building/provider_slot.ts';
import {
  type BlockReader,
  bare_call,
  type ConverterTable,
  EMPTY_TEXT,
  field,
  hat,
  input,
  quoted,
  quoted_field,
  quoted_number,
  reporter,
  statement,
  type Text,
  unless_unset,
  word_for,
} from '../converter_table.ts';
import { actor, option_text } from '../project_names.ts';
import { chosen_scene } from './events.ts';

/** By the value of the menu. */
const ATTRIBUTES = `x y style_index rotation style_name size volume color transparency brightness pixelate wave twist
  grey ascii speed width height`.split(/\s+/);

/** Beside its properties the menu offers the actor's own variables. Some blocks have other words for some properties. */
const attribute = (own_words: (read: BlockReader) => Record<number, string> = () => ({})) =>
  quoted((read) => {
    const value = read.field('attribute', '0');
    return (
      own_words(read)[Number(value)] ??
      ATTRIBUTES[Number(value)] ??
      option_text(value, provider().get_entity_variables_dropdown('any', read.field('sprite'), ''))
    );
  });

const self_or_actor = actor('sprite', { __self: 'Self' });
const myself_or_actor = quoted(self_or_actor);

const property = (direction: string) =>
  reporter(
    'value_of_object',
    myself_or_actor,
    attribute((read) => ({ 3: direction, 11: read.pick('wave', 'displacement') })),
  );

/** "__edge_left" is written "edge_left". */
const touched = quoted((read) => /^__(\S+)$/.exec(read.field('sprite2'))?.[1] ?? actor('sprite2', { '?': ' ' })(read));

const in_scene = (field_name: string, input_name: string) =>
  reporter((read) => `is_${read.field(field_name) === 'false' ? 'out' : 'in'}side_scene`, input(input_name, 0, 1));

export const sensing_converters: ConverterTable = {
  mouse_down: reporter('is_mouse_{mouse_event_type}'),
  check_key: reporter(word_for('key_event_type', { down: 'is_key_pressed', up: 'is_key_up' }), field('key')),
  bump: reporter('is_touched', quoted(actor('sprite1', { '?': ' ', __self: 'Self' })), touched),
  bump_into_color: reporter('is_touched_color', myself_or_actor, quoted_field('color')),
  self_out_of_boundary: reporter(
    'is_out_of_stage',
    quoted(word_for('boundary', { 0: 'all', 1: 'left', 2: 'top', 3: 'bottom', 4: 'right' })),
  ),
  get_sensing_current_scene: chosen_scene,
  check_screen: in_scene('is_stay', 'screen'),
  check_sence: in_scene('options', 'index'),
  get: property('rotation'),
  get_2: property('sensing_direction'),
  get_3: property('sensing_direction'),
  self_distance_to: reporter('value_of_distance_to', quoted(actor('sprite', { __mouse: 'mouse' }))),
  get_mouse_info: reporter('value_of_mouse', quoted_field('position')),
  get_stage_info: reporter('value_of_stage', quoted_field('info')),
  get_time: reporter('value_of_current_time', quoted_field('op')),
  get_timer: reporter('value_of_timmer'),
  set_timer_state: statement('set_timer_state', field('actions')),
  show_hide_timer: statement('show_hide_timer', field('state')),
  reset_timer: statement('reset_timer'),
  get_voice_volume: reporter('value_of_sound_volume'),
};

const double_quoted =
  (text: Text): Text =>
  (read) =>
    JSON.stringify(text(read));

const dispose = statement((read) => read.pick('self.remove', 'self_remove'));

export const clone_converters: ConverterTable = {
  start_as_a_mirror: hat('when_clone_made'),
  mirror: unless_unset('sprite', statement('make_clone_of', myself_or_actor)),
  dispose_clone: dispose,
  dispose,
  get_current_clone_index: bare_call('get_current_clone_index'),
  get_clone_num: bare_call('get_clone_num', double_quoted(self_or_actor)),
  get_clone_index_property: bare_call(
    'get_clone_property',
    double_quoted(self_or_actor),
    quoted_number(input('index', EMPTY_TEXT), JSON.stringify),
    double_quoted(attribute()),
  ),
};
