import { look_up, ROTATION_TYPES } from '../scratch_values.ts';
import { block, holding, number } from './block_xml.ts';
import { doubled, negated, properties, property, turned } from './properties.ts';
import type { Converters, SourceBlock } from './source_block.ts';

const length = (source: SourceBlock, input: string) => doubled(source.number(input));
const point = (source: SourceBlock) => ({ x: length(source, 'X'), y: length(source, 'Y') });

function glide_to(source: SourceBlock) {
  const target = source.actor('TO', {});
  const coordinate = (position: string, attribute: string) => {
    if (target === '_random_') return block('random', { a: number(-400), b: number(400) });
    return target === '_mouse_' ? block('get_mouse_info', { position }) : property(target, attribute);
  };
  return block('self_glide_to', {
    time: source.number('SECS'),
    x: number(300, coordinate('x', '0')),
    y: number(200, coordinate('y', '1')),
  });
}

export const motion_converters: Converters = {
  motion_movesteps: (b) => block('self_go_forward', { steps: length(b, 'STEPS') }),
  motion_turnright: (b) => block('self_rotate', { degrees: negated(b.number('DEGREES')) }),
  motion_turnleft: (b) => block('self_rotate', { degrees: b.number('DEGREES') }),
  motion_goto: (b) =>
    block('self_move_specify', { target: b.actor('TO', { _random_: '__random', _mouse_: '__pointer' }) }),
  motion_gotoxy: (b) => block('self_move_to', point(b)),
  motion_glideto: glide_to,
  motion_glidesecstoxy: (b) => block('self_glide_to', { time: b.number('SECS'), ...point(b) }),
  motion_pointindirection: (b) => block('self_point_towards', { degrees: holding(turned(b.number('DIRECTION'))) }),
  motion_pointtowards: (b) =>
    block('self_face_to', { sprite: b.actor('TOWARDS', { _random_: '__random', _mouse_: '__mouse' }) }),
  motion_changexby: (b) =>
    block('self_change_coordinate', { coordinary: 'x', increase: 'increase', value: length(b, 'DX') }),
  motion_changeyby: (b) =>
    block('self_change_coordinate', { coordinary: 'y', increase: 'increase', value: length(b, 'DY') }),
  motion_setx: (b) => block('self_set_position', { coordinary: 'x', value: length(b, 'X') }),
  motion_sety: (b) => block('self_set_position', { coordinary: 'y', value: length(b, 'Y') }),
  motion_ifonedgebounce: () => block('self_bounce_off_edge'),
  motion_setrotationstyle: (b) =>
    block('self_set_rotation_type', { rotation_type: look_up(ROTATION_TYPES, b.field('STYLE')) ?? 0 }),
  motion_xposition: () => properties['x position']('__self'),
  motion_yposition: () => properties['y position']('__self'),
  motion_direction: () => properties.direction('__self'),
};
