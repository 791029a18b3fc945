import {
  type ConverterTable,
  input,
  is_chosen,
  quoted,
  quoted_field,
  signed,
  statement,
  word_for,
} from '../converter_table.ts';
import { actor, first_actor_name } from '../project_names.ts';

/** An empty field means the first actor in JavaScript, and `py_default` in Python. */
const target = (name: string, words: Record<string, string>, py_default = first_actor_name) =>
  quoted((read) => actor(name, words)(read) || read.pick(first_actor_name, py_default)());

const mouse = () => 'mouse_pointer';
const rotation_type = word_for('rotation_type', { 0: 'enable', 1: 'flip_horizontal', 2: 'disable' });

const move_along_axis = statement('add_{coordinary}', signed(input('value', 0, 100)));
const glide_along_axis = {
  js: statement('add_{coordinary}_for_sec', signed(input('value', 0)), input('time', 0)),
  py: statement('add_{coordinary}_for_sec', input('time', 1), signed(input('value', 200))),
};

export const motion_converters: ConverterTable = {
  self_go_forward: statement('move_forward', input('steps', 0, 10)),
  self_rotate: statement('add_rotation', input('degrees', 0, 30)),
  self_rotate_around: statement('rotate_around', target('sprite', {}), input('degrees', 0)),
  self_shake: statement('shake_for_sec', input('time', 0, 1)),
  self_bounce_off_edge: statement('bounce_on_edge'),
  self_point_towards: statement('set_rotation', input('degrees', 0, 90)),
  self_face_to: statement('face_to', target('sprite', { __mouse: mouse() }, mouse)),
  self_move_to: statement('set_xy', input('x', 0), input('y', 0)),
  self_move_specify: statement('move_to', target('target', { __pointer: mouse(), __random: 'random' }, mouse)),
  self_set_position: statement('set_{coordinary}', input('value', 0, 100)),
  self_change_coordinate: move_along_axis,
  self_change_position: move_along_axis,
  self_glide_to: statement('set_xy_for_sec', input('x', 0, 300), input('y', 0, 200), input('time', 0, 1)),
  self_glide_coordinate: glide_along_axis,
  self_glide_position: glide_along_axis,
  self_set_draggable: statement('set_draggable', is_chosen('draggable', '1', '1')),
  self_set_rotation_type: statement('set_rotation_type', quoted(rotation_type)),
  self_set_role_camp: { js: statement('set_role_camp', quoted_field('role_camp')) },
};
