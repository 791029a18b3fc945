import { is_finite } from '#app/utils/numbers.ts';
import type { StageTarget } from '#stage/objects/stage_target.ts';
import type { DomainFunction } from '#vorn';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { get_background_or_actor } from '../stage_targets.ts';

const signs: Record<string, number> = { increase: 1, decrease: -1 };

/** Grows by these factors of the image's own size. */
function grow(target: StageTarget, x: number, y: number) {
  const scale = target.get_scale();
  target.set_scale(scale.x + x, scale.y + y);
}

function grow_side(target: StageTarget, side: unknown, factor: number) {
  if (side === 'width') grow(target, factor, 0);
  else if (side === 'height') grow(target, 0, factor);
}

function set_side(target: StageTarget, side: unknown, factor: number) {
  const { x, y } = target.get_scale();
  if (side === 'width') target.set_scale(factor, y);
  else if (side === 'height') target.set_scale(x, factor);
}

/** How large actors and backgrounds are, and their mirrors. Programs count in percent. */
export function size_domain_functions({ stage }: FunctionParts): FunctionTable {
  const resize =
    (
      percent: string,
      act: (target: StageTarget, factor: number, args: Record<string, unknown>) => void,
    ): DomainFunction =>
    (args, _interpreter_id, entity_id) => {
      const target = get_background_or_actor(stage, entity_id);
      const value = args[percent];
      if (target && is_finite(value)) act(target, value / 100, args);
    };
  const signed = (factor: number, increase: unknown) => factor * (signs[String(increase)] ?? 0);

  return {
    set_scale: resize('scale', (target, factor) => target.set_scale(factor)),
    self_change_scale_2: resize('scale', (target, factor, { increase }) => {
      const by = signed(factor, increase);
      grow(target, by, by);
    }),
    set_width_height_scale: resize('value', (target, factor, { type }) => set_side(target, type, factor)),
    add_width_height_scale_2: resize('value', (target, factor, { type, increase }) =>
      grow_side(target, type, signed(factor, increase)),
    ),
    self_flip({ options }, _interpreter_id, entity_id) {
      const target = get_background_or_actor(stage, entity_id);
      if (options === '0') target?.set_flipped('vertical');
      else if (options === '1') target?.set_flipped('horizontal');
    },

    // Of older projects.
    self_change_scale: resize('scale', (target, factor) => grow(target, factor, factor)),
    self_change_size: resize('scale', (target, factor, { type }) =>
      type === 'width' || type === 'height' ? grow_side(target, type, factor) : grow(target, factor, factor),
    ),
    add_width_height_scale: resize('value', (target, factor, { type }) => grow_side(target, type, factor)),
  };
}
