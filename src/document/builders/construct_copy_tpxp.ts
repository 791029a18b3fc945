import { editor_parts } from '../editor_parts.ts';
import { get_styles_of } from '../entities/owned_styles.ts';
import { get_scene_actor_ids } from '../entities/scene_actors.ts';
import { open_document } from '../open_document.ts';
import { entity_of_now } from './entity_of_now.ts';
import { map_values, pick_ids } from './map_values.ts';
import type { CopyPackage } from './saved_forms.ts';

/** An actor, a group or a scene with everything it owns, to be inserted again under new ids. */
export function construct_copy_tpxp(id: string): CopyPackage {
  editor_parts.workspace_panel.save_blocks();
  const { theatre, variables, variable_order } = open_document();
  const { actors, groups = {}, scenes } = theatre;
  const scene = actors[id] || groups[id] ? undefined : scenes[id];
  // A class could neither select nor remove the copy of an actor that it does not see.
  const members = groups[id]?.actors.filter(editor_parts.tuition.can_edit_actor_in_tuition_mode);
  const actor_ids = scene ? get_scene_actor_ids(id, theatre) : (members ?? [id]);
  const owners = new Set([...(scene ? [id] : []), ...actor_ids]);
  const local_variables = variable_order.filter((variable_id) => {
    const variable = variables[variable_id];
    return variable && !variable.is_global && owners.has(variable.current_entity ?? '');
  });
  return structuredClone({
    theatre: {
      ...(scene && { scene: entity_of_now(scene) }),
      actor: map_values(pick_ids(actors, actor_ids), entity_of_now),
      groups: pick_ids(groups, scene?.group_order ?? [id]),
      styles: Object.assign({}, ...[...owners].map((owner) => get_styles_of(owner))),
    },
    variables: pick_ids(variables, local_variables),
    variable_order: [],
    audio: {},
    audio_order: [],
  });
}
