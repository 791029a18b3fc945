import { look_up } from '../scratch_values.ts';
import { block, compare, condition, element, holding, number, socket } from './block_xml.ts';
import { key_down } from './menus.ts';
import type { Converters, SourceBlock } from './source_block.ts';

const STOP_SCOPES = { all: '0', 'this script': '1', 'other scripts in sprite': '2', 'other scripts in stage': '2' };

function stop(source: SourceBlock) {
  const chosen = source.field('STOP_OPTION');
  // Inside an own block, Scratch only goes back to the caller.
  if (chosen === 'this script' && source.conversion.procedure) {
    return block('procedures_2_return_value', { VALUE: number(0) }, element('mutation', { items: 1 }));
  }
  return block('stop', { scope: look_up(STOP_SCOPES, chosen) ?? '' });
}

const is_clone = compare(holding(block('get_current_clone_index')), 'GT', number(0));

export const control_converters: Converters = {
  control_wait: (b) => block('wait', { time: b.number('DURATION') }),
  control_repeat: (b) => block('repeat_n_times', { times: b.number('TIMES'), DO: b.substack() }),
  control_forever: (b) => block('repeat_forever', { DO: b.substack() }),
  control_if: (b) => block('controls_if', { IF0: b.condition('CONDITION'), DO0: b.substack() }),
  control_if_else: (b) =>
    block(
      'controls_if',
      { IF0: b.condition('CONDITION'), DO0: b.substack(), ELSE: b.substack('SUBSTACK2') },
      element('mutation', { else: 1 }),
    ),
  control_wait_until: (b) => block('wait_until', { condition: b.condition('CONDITION') }),
  control_repeat_until: (b) => block('repeat_forever_until', { condition: b.condition('CONDITION'), DO: b.substack() }),
  control_stop: stop,
  control_start_as_clone: (b) => block('start_as_a_mirror', { DO: b.body() }),
  control_create_clone_of: (b) => block('mirror', { sprite: b.actor('CLONE_OPTION', { _myself_: '__self' }) }),
  // The block by itself would delete the original too.
  control_delete_this_clone: () => block('controls_if', { IF0: condition(is_clone), DO0: [block('dispose_clone')] }),
};

const MEASURES = { LOUDNESS: 'get_voice_volume', TIMER: 'get_timer' };

function when_greater(source: SourceBlock) {
  const measure = look_up(MEASURES, source.field('WHENGREATERTHANMENU').toUpperCase());
  if (!measure) return undefined;
  const is_greater = compare(holding(block(measure)), 'GT', source.number('VALUE'));
  return block('when', { condition: condition(is_greater), DO: source.body() });
}

export const event_converters: Converters = {
  event_whenflagclicked: () => block('start_on_click'),
  event_whenkeypressed: (b) => block('on_keydown', { ...key_down(b.field('KEY_OPTION')), DO: b.body() }),
  event_whenthisspriteclicked: (b) => block('self_on_tap', { type: 'mouse_click', DO: b.body() }),
  event_whengreaterthan: when_greater,
  event_whenbroadcastreceived: (b) =>
    block('self_listen', { message: socket('text', { TEXT: b.field('BROADCAST_OPTION') }), DO: b.body() }),
  event_broadcast: (b) => block('self_broadcast', { message: b.text('BROADCAST_INPUT') }),
  event_broadcastandwait: (b) => block('self_broadcast_and_wait', { message: b.text('BROADCAST_INPUT') }),
};
