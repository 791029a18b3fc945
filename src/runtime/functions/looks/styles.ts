import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_entity_styles_dict } from '#runtime/control/run_lookups.ts';
import type { ErrorMsg } from '#stage/core/result.ts';
import { domain_error } from '../domain_error.ts';
import {
  get_current_style_id,
  get_entity_styles_order,
  get_style_owner_id,
  is_scene,
  type StageEntity,
} from '../entity_properties.ts';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';

/** How programs name one style of many, picked from a menu. */
type StyleReference = { style_id: string };

function show_style(entity: StageEntity, style_id: string): ErrorMsg | undefined {
  if (!is_scene(entity)) return entity.set_current_style(style_id);
  return entity.background.show_style(project_doc_adapter.getDoc()?.theatre.styles[style_id] ?? { id: style_id });
}

/** The styles stand in a ring: the last one comes before the first. Places count from 0. */
function show_style_at(entity: StageEntity, place: number) {
  const styles = get_entity_styles_order(get_style_owner_id(entity));
  const style_id = Number.isFinite(place) ? styles.at(place % styles.length) : undefined;
  if (style_id !== undefined) show_style(entity, style_id);
}

/** By number, counted from 1, by name, or picked from the menu. */
function set_costume(entity: StageEntity, index: unknown) {
  if (typeof index === 'number') show_style_at(entity, Math.round(index - 1));
  else if (typeof index === 'string') {
    const style_id = get_entity_styles_dict(get_style_owner_id(entity)).get(index.trim());
    if (style_id !== undefined) show_style(entity, style_id);
  } else if (index && show_style(entity, String((index as StyleReference).style_id))) throw domain_error('set_costume');
}

function step_style(entity: StageEntity, step: number) {
  const styles = get_entity_styles_order(get_style_owner_id(entity));
  show_style_at(entity, styles.indexOf(get_current_style_id(entity) ?? '') + step);
}

/** Which of its images an actor or background shows. */
export function style_domain_functions({ stage }: FunctionParts): FunctionTable {
  const change = (entity_id: string, act: (entity: StageEntity) => void) => {
    const entity = stage.data.get_target(entity_id);
    if (entity) act(entity);
  };
  return {
    set_costume: ({ index }, _interpreter_id, entity_id) => change(entity_id, (entity) => set_costume(entity, index)),
    get_current_costume: ({ style_id }): StyleReference => ({ style_id: String(style_id) }),
    self_prev_next_style: ({ prev_or_next }, _interpreter_id, entity_id) =>
      change(entity_id, (entity) => step_style(entity, prev_or_next === 'prev' ? -1 : 1)),

    // Of older projects.
    set_costume_by_id: ({ sid }, _interpreter_id, entity_id) =>
      change(entity_id, (entity) => set_costume(entity, { style_id: sid })),
    set_costume_by_index: ({ index }, _interpreter_id, entity_id) =>
      change(entity_id, (entity) => set_costume(entity, index)),
    self_next_style: (_args, _interpreter_id, entity_id) => change(entity_id, (entity) => step_style(entity, 1)),
  };
}
