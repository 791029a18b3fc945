import { APPLICATION_VERSION, WORK_TYPE } from '#app/config/application.ts';
import { editor_parts } from '../editor_parts.ts';
import { get_styles_of } from '../entities/owned_styles.ts';
import { open_document } from '../open_document.ts';
import { get_current_tpx_version } from '../project_info.ts';
import {
  collect_referenced_values,
  TIMER_BLOCKS,
  workspaces_use_block_types,
} from '../references/block_data_references.ts';
import { saved_part } from '../saved_parts.ts';
import { entity_of_now } from './entity_of_now.ts';
import { pick_ids } from './map_values.ts';
import type { PackageDocument } from './saved_forms.ts';

/** One actor or scene with what its scripts use. */
export function generate_tpxp(entity_id: string): PackageDocument {
  editor_parts.workspace_panel.save_blocks();
  const { theatre, variables, variable_order, type } = open_document();
  const record = theatre.actors[entity_id] ?? theatre.scenes[entity_id];
  if (!record) throw new Error(`The project has no actor or scene ${entity_id}.`);
  const entity = entity_of_now(record);
  const scripts = entity.block_data_json;

  const own_variables = variable_order.filter(
    (id) => variables[id] && !variables[id].is_global && variables[id].current_entity === entity_id,
  );
  const used_variables = pick_ids(
    variables,
    new Set([...collect_referenced_values(scripts, 'variable'), ...own_variables]),
  );

  const audio = pick_ids(saved_part('audio'), collect_referenced_values(scripts, 'audio'));
  const midi_ids = collect_referenced_values(scripts, 'midimusic');
  const is_used = (midi_id: string) => midi_ids.has('all') || midi_ids.has(midi_id);

  return structuredClone({
    version: get_current_tpx_version(),
    application_version: APPLICATION_VERSION,
    work_type: WORK_TYPE,
    type,
    theatre: {
      entity,
      styles: get_styles_of(entity_id),
      timer: workspaces_use_block_types([entity_id], TIMER_BLOCKS) ? (theatre.timer ?? {}) : {},
    },
    variables: used_variables,
    variable_order: Object.keys(used_variables),
    audio,
    audio_order: saved_part('audio_order').filter((id) => audio[id]),
    midimusic: saved_part('midimusic').filter(([id]) => is_used(id)),
    midi_order: saved_part('midi_order').filter(is_used),
    is_partial: true,
  });
}

/** False for scripts that call a procedure of another entity: they would not work alone. */
export function all_procedure_calls_defined(scripts: Parameters<typeof collect_referenced_values>[0]): boolean {
  const defined = collect_referenced_values(scripts, 'procedures_2_def');
  const is_elsewhere = ({ name }: { name: string }) => !defined.has(name);
  const others = [...editor_parts.procedures.get_procedures().values()].filter(is_elsewhere);
  // Menus of functions may also stand on "none".
  const chosen = collect_referenced_values(scripts, 'procedure');
  if (others.some(({ name }) => chosen.has(name))) return false;
  return [...collect_referenced_values(scripts, 'procedures_2_call')].every((name) => defined.has(name));
}
