import { is_finite, to_radians } from '#app/utils/numbers.ts';
import type { Point } from '#document/project_document.ts';
import { RotationType } from '#stage/objects/pose.ts';
import type { StageTarget } from '#stage/objects/stage_target.ts';
import { type BlockArguments, type DomainFunction, quick_function, type RuntimeTask } from '#vorn';
import { domain_error } from '../domain_error.ts';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { get_background_or_actor, get_running_actor } from '../stage_targets.ts';
import { face_point, move_by, move_to, shake } from './moves.ts';

/** What actors and backgrounds do with their place and direction. */
export function motion_domain_functions({ vorn, stage, get_mouse_data }: FunctionParts): FunctionTable {
  const random = (from: number, to: number) => from + vorn.get_runtime_manager().get_random_number() * (to - from);

  /** For what is done at once; without its target nothing happens. */
  const at_once = (name: string, act: (target: StageTarget, value: unknown) => void): DomainFunction =>
    quick_function([name], (value, _interpreter_id: string, entity_id: string) => {
      const target = get_background_or_actor(stage, entity_id);
      if (target) act(target, value);
    });

  /** The script waits for the motion, if one comes of it. */
  const in_time =
    (start: (target: StageTarget, args: BlockArguments) => Partial<RuntimeTask> | undefined): DomainFunction =>
    (args, interpreter_id, entity_id, { runtime_manager }) => {
      const target = get_background_or_actor(stage, entity_id);
      const motion = target && start(target, args);
      if (motion) runtime_manager.add_task({ ...motion, entity_id, interpreter_id, blocking: true });
    };

  const place_of = (id: string, error_id: string): Point => {
    const target = get_background_or_actor(stage, id);
    if (!target) throw domain_error(error_id);
    return target.get_position();
  };

  const signed = ({ increase, value }: BlockArguments) =>
    increase === 'increase' ? value : is_finite(value) && 0 - value;

  const set_position = in_time((target, { coordinary, value }) =>
    move_to(target, coordinary === 'x' ? value : undefined, coordinary === 'y' ? value : undefined, 0),
  );
  const change_coordinate = in_time((target, args) => move_by(target, args.coordinary, signed(args), 0));
  const glide_coordinate = in_time((target, args) => move_by(target, args.coordinary, signed(args), args.time));

  /** An older block, as the block that took its place, with the arguments that it lacks. */
  const as =
    (run: DomainFunction, get_args: (args: BlockArguments) => BlockArguments): DomainFunction =>
    (args, ...call) =>
      run({ ...args, ...get_args(args) }, ...call);

  return {
    self_go_forward: at_once('steps', (target, steps) => {
      if (is_finite(steps)) target.move_forward(steps);
    }),
    self_rotate: at_once('degrees', (target, degrees) => {
      if (is_finite(degrees)) target.set_rotation(target.get_rotation() + to_radians(degrees));
    }),
    self_point_towards: at_once('degrees', (target, degrees) => {
      if (is_finite(degrees)) target.set_rotation(to_radians(degrees));
    }),
    self_face_to: at_once('sprite', (target, id) => {
      if (id === '__random') target.set_rotation(to_radians(Math.floor(random(-180, 181))));
      else face_point(target, id === '__mouse' ? get_mouse_data() : place_of(String(id), 'self_face_to'));
    }),
    self_move_specify: at_once('target', (target, id) => {
      const { width, height } = stage.app;
      const { x, y } =
        id === '__random'
          ? { x: random(-width / 2, width / 2), y: random(-height / 2, height / 2) }
          : id === '__pointer'
            ? get_mouse_data()
            : place_of(String(id), 'self_move_specify');
      if (is_finite(x) && is_finite(y)) target.set_position(x, y);
    }),
    self_set_rotation_type: at_once('rotation_type', (target, type) => {
      const types: Record<number, RotationType> = { 1: RotationType.LEFT_RIGHT, 2: RotationType.NONE };
      target.set_rotation_type(types[Number.parseInt(String(type), 10)] ?? RotationType.ALL);
    }),

    self_move_to: in_time((target, { x, y }) => move_to(target, x, y, 0)),
    self_glide_to: in_time((target, { x, y, time }) => move_to(target, x, y, time)),
    self_set_position: set_position,
    self_change_coordinate: change_coordinate,
    self_glide_coordinate: glide_coordinate,
    self_shake: in_time((target, { time }) => shake(target, time)),

    self_bounce_off_edge: quick_function([], (_interpreter_id: string, entity_id: string) =>
      get_running_actor(stage, entity_id)?.bounce_if_collision_with_edge(),
    ),
    self_rotate_around({ sprite, degrees }, _interpreter_id, entity_id) {
      const actor = get_running_actor(stage, entity_id);
      if (!actor || !is_finite(degrees)) return;
      if (actor.rotate_around_actor(String(sprite), to_radians(degrees))) throw domain_error('self_rotate_around');
    },
    self_set_draggable({ draggable }, _interpreter_id, entity_id) {
      get_running_actor(stage, entity_id)?.set_draggable(draggable === '1');
    },
    self_set_role_camp({ role_camp }, _interpreter_id, entity_id) {
      get_running_actor(stage, entity_id)?.set_group(String(role_camp));
    },

    // Of older projects.
    self_change_x: as(change_coordinate, () => ({ coordinary: 'x', increase: 'increase' })),
    self_change_y: as(change_coordinate, () => ({ coordinary: 'y', increase: 'increase' })),
    self_glide_x: as(glide_coordinate, () => ({ coordinary: 'x', increase: 'increase' })),
    self_glide_y: as(glide_coordinate, () => ({ coordinary: 'y', increase: 'increase' })),
    self_set_x: as(set_position, ({ x }) => ({ coordinary: 'x', value: x })),
    self_set_y: as(set_position, ({ y }) => ({ coordinary: 'y', value: y })),
    self_change_position: as(change_coordinate, () => ({ increase: 'increase' })),
    self_glide_position: as(glide_coordinate, () => ({ increase: 'increase' })),
  };
}
