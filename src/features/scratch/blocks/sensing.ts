import { look_up } from '../scratch_values.ts';
import { block, compare, condition, holding, type Parts } from './block_xml.ts';
import { key_down } from './menus.ts';
import { halved, properties } from './properties.ts';
import type { Converter, Converters, SourceBlock } from './source_block.ts';

const TIMES = {
  YEAR: 'year',
  MONTH: 'month',
  DATE: 'date',
  DAYOFWEEK: 'week',
  HOUR: 'hour',
  MINUTE: 'minute',
  SECOND: 'second',
};

/** The stage's properties, the volume and the variables of other sprites have no counterpart. */
function property_of(source: SourceBlock) {
  const read = look_up(properties, source.field('PROPERTY'));
  return read && source.literal('OBJECT') !== '_stage_' ? read(source.actor('OBJECT', {})) : undefined;
}

export const sensing_converters: Converters = {
  sensing_touchingobject: (b) =>
    block('bump', {
      sprite1: '__self',
      sprite2: b.actor('TOUCHINGOBJECTMENU', { _mouse_: '__mouse', _edge_: '__edge' }),
    }),
  sensing_touchingcolor: (b) => block('bump_into_color', { sprite: '__self', color: b.colour('COLOR') }),
  sensing_distanceto: (b) =>
    halved(block('self_distance_to', { sprite: b.actor('DISTANCETOMENU', { _mouse_: '__mouse' }) })),
  sensing_askandwait: (b) => block('self_ask', { text: b.text('QUESTION') }),
  sensing_answer: () => block('get_answer'),
  sensing_keypressed: (b) => block('check_key', key_down(b.menu('KEY_OPTION'))),
  sensing_mousedown: () => block('mouse_down', { mouse_event_type: 'down' }),
  sensing_mousex: () => halved(block('get_mouse_info', { position: 'x' })),
  sensing_mousey: () => halved(block('get_mouse_info', { position: 'y' })),
  sensing_setdragmode: (b) =>
    block('self_set_draggable', { draggable: b.field('DRAG_MODE') === 'draggable' ? '1' : '0' }),
  sensing_loudness: () => block('get_voice_volume'),
  sensing_timer: () => block('get_timer'),
  sensing_resettimer: () => block('reset_timer'),
  sensing_of: property_of,
  sensing_current(b) {
    const op = look_up(TIMES, b.field('CURRENTMENU').toUpperCase());
    return op === undefined ? undefined : block('get_time', { op });
  },
  sensing_username(b) {
    b.scope.toolbox.cloud_variable = true;
    return block('username_get');
  },
};

const with_camera =
  (type: string, parts: (source: SourceBlock) => Parts): Converter =>
  (source) => {
    source.scope.toolbox.camera = true;
    return block(type, parts(source));
  };

const motion_on_stage = holding(block('get_camera_data', { target: 'stage', action_type: 'motion' }));

export const camera_converters: Converters = {
  videoSensing_whenMotionGreaterThan: with_camera('when', (b) => ({
    condition: condition(compare(motion_on_stage, 'GT', b.number('REFERENCE'))),
    DO: b.body(),
  })),
  videoSensing_videoOn: with_camera('get_camera_data', (b) => ({
    target: b.menu('SUBJECT') === 'Stage' ? 'stage' : '__self',
    action_type: b.menu('ATTRIBUTE'),
  })),
  videoSensing_videoToggle: with_camera('set_camera_status', (b) => ({
    status: String(b.menu('VIDEO_STATE') !== 'off'),
  })),
  videoSensing_setVideoTransparency: with_camera('set_camera_opcity', (b) => ({ opcity: b.number('TRANSPARENCY') })),
};
