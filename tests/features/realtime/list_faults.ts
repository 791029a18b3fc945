import type { ProjectDocument } from '#document/project_document.ts';
import { settling_ops } from '#plyk/settling_ops';

/** Takes out each of the ids once. */
function without(list: string[], ids: string[]) {
  const left = [...list];
  for (const id of ids) if (left.includes(id)) left.splice(left.indexOf(id), 1);
  return left;
}

/** Where lists and records say different things, so that panels would miss something or show what is gone. */
export function list_faults({ theatre, ...doc }: ProjectDocument) {
  const { scenes, actors, groups } = theatre;
  const in_scene = (id: string, scene: string) => `${id} in ${scene}`;
  const shown_actors = Object.values(scenes).flatMap(({ id: scene, group_order }) =>
    group_order.flatMap((id) => groups[id]?.actors.map((actor) => in_scene(actor, scene)) ?? []),
  );
  const lists: Record<string, [listed: string[], there: string[]]> = {
    scenes: [theatre.scenes_order, Object.keys(scenes)],
    groups: [Object.values(scenes).flatMap(({ group_order }) => group_order), Object.keys(groups)],
    actors: [shown_actors, Object.values(actors).map(({ id, scene }) => in_scene(id, scene))],
    variables: [doc.variable_order, Object.keys(doc.variables)],
    sounds: [doc.audio_order, Object.keys(doc.audio)],
    pieces: [doc.midi_order, doc.midimusic.map(([id]) => id)],
  };
  const faults = Object.entries(lists).flatMap(([kind, [listed, there]]) => [
    ...without(listed, there).map((id) => `${kind}: ${id} is listed too often`),
    ...without(there, listed).map((id) => `${kind}: ${id} is not listed`),
  ]);
  const scripts = Object.values({ ...scenes, ...actors }).map(({ block_data_json }) => block_data_json);
  return [...faults, ...scripts.flatMap(settling_ops)];
}
