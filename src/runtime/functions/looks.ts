import type { FunctionParts, FunctionTable } from './function_parts.ts';

/** How actors and backgrounds look. */
export function looks_functions({ stage, get_entity_styles_order }: FunctionParts): FunctionTable {
  /** Shows the style that stands so many places further on; after the last one comes the first. */
  function step_style(entity_id: string, step: number) {
    const actor = stage.data.get_internal_actor(entity_id);
    const background = stage.data.get_internal_scene(entity_id)?.background;
    const styles = get_entity_styles_order(actor?.get_prototype_actor_id() ?? entity_id);
    const current = actor?.get_current_style()?.style_id ?? background?.get_texture_id() ?? '';
    const next = styles.at((styles.indexOf(current) + step) % styles.length);
    if (next === undefined) return;
    actor?.set_current_style(next);
    background?.set_texture(next);
  }

  return {
    self_prev_next_style: ({ prev_or_next }, _interpreter_id, entity_id) =>
      step_style(entity_id, prev_or_next === 'prev' ? -1 : 1),
    self_next_style: (_args, _interpreter_id, entity_id) => step_style(entity_id, 1),
  };
}
