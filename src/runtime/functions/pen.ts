import { is_finite, is_number } from '#app/utils/numbers.ts';
import type { ActorBrush } from '#stage/pen/actor_brush.ts';
import { type DomainFunction, text_of } from '#vorn';
import type { FunctionParts, FunctionTable } from './function_parts.ts';
import { get_running_actor } from './stage_targets.ts';

type InkProperty = 'hue' | 'saturation' | 'brightness' | 'alpha';

/** What a step of a program means to the pen. Programs count in percent, and say how transparent the ink is. */
const ink_steps: Record<InkProperty, number> = { hue: 1, saturation: 0.01, brightness: 0.01, alpha: -0.01 };
const is_ink_property = (scope: unknown): scope is InkProperty => Object.hasOwn(ink_steps, String(scope));

const hex = (color: unknown) => String(color).replace('#', '');

/** Every actor has a pen. */
export function pen_domain_functions({ stage }: FunctionParts): FunctionTable {
  const find = (entity_id: string) => get_running_actor(stage, entity_id, 'use_pen_blocks_in_scene');
  const pen =
    (act: (brush: ActorBrush, args: Record<string, unknown>) => void): DomainFunction =>
    (args, _interpreter_id, entity_id) => {
      const brush = find(entity_id)?.get_brush();
      if (brush) act(brush, args);
    };

  return {
    self_pen_down: pen((brush) => brush.set_pen_down()),
    self_pen_up: pen((brush) => brush.set_pen_up()),
    clear_drawing: pen((brush) => brush.clear()),
    self_set_pen_size: pen((brush, { size }) => {
      if (is_number(size)) brush.size = size;
    }),
    self_change_pen_size_2: pen((brush, { increase, steps }) => {
      if (is_number(steps)) brush.size += increase === 'decrease' ? -steps : steps;
    }),
    self_set_pen_color: pen((brush, { color }) => {
      brush.color = hex(color);
    }),
    self_set_pen_color_property: pen((brush, { scope, val }) => {
      if (!is_ink_property(scope) || !is_number(val) || (scope === 'hue' && !is_finite(val))) return;
      brush[scope] = (scope === 'alpha' ? 1 : 0) + val * ink_steps[scope];
    }),
    self_change_pen_color_property_2: pen((brush, { scope, increase, steps }) => {
      if (!is_ink_property(scope) || !is_finite(steps)) return;
      brush[scope] += (increase === 'decrease' ? -steps : steps) * ink_steps[scope];
    }),

    image_stamp: pen((brush) => brush.draw_image_stamp()),
    stamp({ text, size, align }, _interpreter_id, entity_id) {
      const actor = find(entity_id);
      if (!actor || !is_number(size)) return;
      const rotation = 0 - actor.get_rotation();
      actor.get_brush().draw_text_stamp({ text: text_of(text), size, align: align as CanvasTextAlign, rotation });
    },

    set_fill_style: pen((brush, { color }) => {
      brush.fill_color = hex(color);
    }),
    set_pen_path: pen((brush, { point }) => {
      if (point === 'start_point') brush.set_fill_start();
      else if (point === 'end_point') brush.draw_fill_pattern();
    }),
  };
}
