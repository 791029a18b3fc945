import {
  get_current_style_id,
  get_entity_styles_order,
  get_style_owner_id,
  is_scene,
  type StageEntity,
} from '../entity_properties.ts';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';

/** How actors and backgrounds look. */
export function looks_functions({ stage }: FunctionParts): FunctionTable {
  /** Shows the style that stands so many places further on; after the last one comes the first. */
  function step_style(entity_id: string, step: number) {
    const entity = stage.data.get_target(entity_id);
    if (!entity) return;
    const styles = get_entity_styles_order(get_style_owner_id(entity));
    const next = styles.at((styles.indexOf(get_current_style_id(entity) ?? '') + step) % styles.length);
    if (next !== undefined) show_style(entity, next);
  }

  function show_style(entity: StageEntity, style_id: string) {
    if (is_scene(entity)) entity.background.set_texture(style_id);
    else entity.set_current_style(style_id);
  }

  return {
    self_prev_next_style: ({ prev_or_next }, _interpreter_id, entity_id) =>
      step_style(entity_id, prev_or_next === 'prev' ? -1 : 1),
    self_next_style: (_args, _interpreter_id, entity_id) => step_style(entity_id, 1),
  };
}
