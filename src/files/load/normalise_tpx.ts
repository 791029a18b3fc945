import { complete, complete_all, complete_variables, record_defaults as defaults, once, only_records } from '#coll';
import { complete_broadcasts } from '#document/broadcasts/broadcast_manager.ts';
import { filter_values, map_values } from '#document/builders/map_values.ts';
import type { Point, ProjectDocument, Size, TheatreRecord, VariableRecord } from '#document/project_document.ts';
import { get_blank_project_tpx } from '#document/templates/blank_project.ts';
import { next_monitor_position } from '#stage/facade/monitor_place.ts';
import type { StoredTpx } from './check_tpx.ts';
import { complete_theatre } from './complete_theatre.ts';
import { read_pieces } from './read_pieces.ts';

/** False for what no panel could show: a variable without a name, or one whose scene or actor is gone. */
function is_valid_variable(variable: VariableRecord, { actors, scenes }: TheatreRecord) {
  const { name, is_global, current_entity: owner } = variable;
  if (!name || 'cvid' in variable) return false;
  return is_global !== false || !owner || Boolean(actors[owner] ?? scenes[owner]);
}

function keep_valid<R>(records: Record<string, R>, is_valid: (record: R) => boolean): Record<string, R> {
  const invalid = Object.keys(records).filter((id) => !is_valid(records[id] as R));
  if (invalid.length === 0) return records;
  console.warn('Invalid variables have been removed', invalid);
  return filter_values(records, (_, id) => !invalid.includes(id));
}

/** The panel of the music shows what the order lists: pieces that it lacks come first. */
function complete_midi_order({ midimusic, midi_order }: ProjectDocument) {
  const ids = midimusic.map(([id]) => id);
  return [...ids.filter((id) => !midi_order.includes(id)), ...midi_order.filter((id) => ids.includes(id))];
}

/** Monitors without a stored place would all lie over each other. */
function variables_in_a_row(view: Size) {
  let position: Point | undefined;
  return () => {
    position = next_monitor_position(view, position);
    return { ...defaults.variable(), position };
  };
}

/** The panels show what an order lists, so it has every record and nothing else. */
const order_of = (order: string[], records: object) =>
  once([...order, ...Object.keys(records)]).filter((id) => Object.hasOwn(records, id));

/** Gives a document of this version everything that the editor relies on. */
export function normalise_tpx(stored: StoredTpx): ProjectDocument {
  const { theatre: stored_theatre, parent_id, ...rest } = stored;
  const theatre = complete_theatre(stored_theatre);
  const blank = { ...get_blank_project_tpx(), broadcasts: {}, theatre };
  const tpx = complete<ProjectDocument>(blank, rest);
  tpx.midimusic = read_pieces(stored.midimusic);
  tpx.broadcasts = map_values(filter_values(tpx.broadcasts, Array.isArray), once);
  const variables = keep_valid(complete_variables(tpx.variables, variables_in_a_row(tpx.size)), (variable) =>
    is_valid_variable(variable, theatre),
  );
  const audio = complete_all(tpx.audio, defaults.sound);
  return {
    ...tpx,
    velmora_value: parent_id ?? tpx.velmora_value,
    variables,
    variable_order: order_of(tpx.variable_order, variables),
    audio_order: order_of(tpx.audio_order, audio),
    audio,
    broadcasts: complete_broadcasts(tpx),
    midi_order: complete_midi_order(tpx),
    cloud_variables: keep_valid(only_records(tpx.cloud_variables), ({ cvid, name }) => Boolean(cvid && name)),
  };
}
