import { changes_between, consistent_theatre } from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import { settled_scripts } from '#plyk';

/** Takes out each of the ids once. */
function without(list: string[], ids: string[]) {
  const left = [...list];
  for (const id of ids) if (left.includes(id)) left.splice(left.indexOf(id), 1);
  return left;
}

const twice = (list: unknown[]) => list.filter((item, index) => list.indexOf(item) !== index);

/** Where lists and records say different things, so that panels would miss something or show what is gone. */
export function list_faults({ theatre, ...doc }: ProjectDocument) {
  const lists: Record<string, [listed: string[], there: string[]]> = {
    variables: [doc.variable_order, Object.keys(doc.variables)],
    sounds: [doc.audio_order, Object.keys(doc.audio)],
    pieces: [doc.midi_order, doc.midimusic.map(([id]) => id)],
  };
  const faults = Object.entries(lists).flatMap(([kind, [listed, there]]) => [
    ...without(listed, there).map((id) => `${kind}: ${id} is listed too often`),
    ...without(there, listed).map((id) => `${kind}: ${id} is not listed`),
  ]);
  const rows = Object.values(doc.variables).flatMap(({ value }) => (Array.isArray(value) ? twice(value) : []));
  const doubles = [...rows, ...twice(doc.toolbox_order)].map((item) => `${item} is there twice`);
  const entities = Object.values({ ...theatre.scenes, ...theatre.actors });
  const ids = new Set(entities.map(({ id }) => id));
  const ownerless = Object.values(doc.variables).filter(
    ({ is_global, current_entity = '' }) => !is_global && !ids.has(current_entity),
  );
  const costumes = entities.flatMap(({ styles }) => styles.filter((id) => !theatre.styles[id]));
  const scripts = entities.map(({ block_data_json }) => block_data_json);
  return [
    ...faults,
    ...doubles,
    ...costumes.map((id) => `costume ${id} is gone`),
    ...ownerless.map(({ id }) => `${id} is of nobody`),
    ...changes_between(theatre, consistent_theatre(theatre), ['theatre']),
    ...scripts.filter((one) => settled_scripts(one) !== one),
  ];
}
