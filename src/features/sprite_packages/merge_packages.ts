import { v4 as new_id } from 'uuid';
import { by_id } from '#app/utils/by_id.ts';
import { filter_values } from '#document/builders/map_values.ts';
import { make_variable_name_unique } from '#document/naming/variable_name_rules.ts';
import type { ActorRecord, ProjectDocument, VariableRecord } from '#document/project_document.ts';
import { rename_in_block_json } from '#document/references/block_data_references.ts';
import type { ReadPackage } from './read_package.ts';
import { names_of } from './variable_conflicts.ts';

/** The packages of one import as one. */
export type TpxpImportBatch = Omit<ReadPackage, 'theatre'> & {
  theatre: Omit<ReadPackage['theatre'], 'entity'> & { entity: Record<string, ActorRecord> };
};

/** Two packages of one import may be the same file, so each gets ids of its own before they are merged. */
function renew_entity_and_style_ids({ theatre }: ReadPackage) {
  const { entity } = theatre;
  const renew = (old_id: string, kind: 'actor' | 'style') => {
    const id = new_id();
    rename_in_block_json(entity.block_data_json, old_id, id, kind);
    return id;
  };
  const styles = entity.styles
    .flatMap((id) => theatre.styles[id] ?? [])
    .map((style) => ({ ...style, id: renew(style.id, 'style') }));
  theatre.styles = by_id(styles);
  entity.id = renew(entity.id, 'actor');
  entity.styles = styles.map(({ id }) => id);
  entity.current_style_id = entity.styles[0] ?? '';
}

/** What an actor names of another one comes with that one, or is in the project with it. */
function leave_to_owners(packages: ReadPackage[], present: string[]) {
  const owners = [...present, ...packages.map(({ theatre }) => theatre.entity.id)];
  for (const one of packages) {
    one.variables = filter_values(
      one.variables,
      ({ is_global, current_entity: owner = '' }) =>
        is_global || owner === one.theatre.entity.id || !owners.includes(owner),
    );
  }
}

function renew_variable_ids(packages: ReadPackage[]): VariableRecord[] {
  const renewed = packages.flatMap(({ theatre: { entity }, variables }) =>
    Object.values(variables).map((variable) => {
      const id = new_id();
      rename_in_block_json(entity.block_data_json, variable.id, id, 'variable');
      return {
        old_id: variable.id,
        variable: { ...variable, id, ...(!variable.is_global && { current_entity: entity.id }) },
      };
    }),
  );
  for (const { old_id, variable } of renewed)
    for (const { theatre } of packages)
      rename_in_block_json(theatre.entity.block_data_json, old_id, variable.id, 'variable');
  return renewed.map(({ variable }) => variable);
}

/**
 * Globals of one name and kind become one. Where another kind has the name, it is raised to one that nothing else has:
 * two variables of one actor stay two.
 */
function combine_globals(variables: VariableRecord[], actors: ActorRecord[], present: string[]) {
  const kept = variables.filter(({ is_global }) => !is_global);
  const combined_names = new Set<string>();
  for (const of_lists of [false, true]) {
    const taken = names_of(kept);
    const by_name = new Map<string, VariableRecord>();
    for (const variable of variables) {
      if (!variable.is_global || (variable.type === 'list') !== of_lists) continue;
      const earlier = by_name.get(variable.name);
      if (earlier) {
        for (const { block_data_json } of actors)
          rename_in_block_json(block_data_json, variable.id, earlier.id, 'variable');
        combined_names.add(earlier.name);
        continue;
      }
      const rivals = taken.includes(variable.name) ? [...present, ...names_of([...variables, ...kept])] : [];
      const added = { ...variable, name: make_variable_name_unique(variable.name, rivals) };
      by_name.set(variable.name, added);
      kept.push(added);
    }
  }
  return { variables: by_id(kept), combined_names: [...combined_names] };
}

/** Changes the packages. Actors that named each other, or each other's variables, still do. */
export function merge_tpxp_packages(packages: ReadPackage[], project: ProjectDocument) {
  leave_to_owners(packages, Object.keys(project.theatre.actors));
  const actors = packages.map(({ theatre }) => theatre.entity);
  const renewed = actors.map((actor) => ({ actor, old_id: actor.id }));
  packages.forEach(renew_entity_and_style_ids);
  for (const { actor, old_id } of renewed)
    for (const { block_data_json } of actors) rename_in_block_json(block_data_json, old_id, actor.id, 'actor');

  const present = names_of(Object.values(project.variables));
  const { variables, combined_names } = combine_globals(renew_variable_ids(packages), actors, present);
  const batch: TpxpImportBatch = {
    theatre: {
      entity: by_id(actors),
      styles: by_id(packages.flatMap(({ theatre }) => Object.values(theatre.styles))),
      timer: packages.find(({ theatre }) => theatre.timer.position)?.theatre.timer ?? {},
    },
    variables,
    audio: by_id(packages.flatMap(({ audio }) => Object.values(audio))),
    midimusic: packages.flatMap(({ midimusic }) => midimusic),
  };
  return { batch, combined_names };
}
