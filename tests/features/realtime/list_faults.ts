import type { ProjectDocument } from '#document/project_document.ts';
import { settling_ops } from '#plyk/settling_ops';

/** Where lists and records say different things, so that panels would miss something or show what is gone. */
export function list_faults({ theatre, ...doc }: ProjectDocument) {
  const { scenes, actors, groups } = theatre;
  const in_scenes = <R extends { id: string; scene: string }>(records: Record<string, R>) =>
    Object.values(records).flatMap(({ id, scene }) => (scenes[scene] ? id : []));
  const shown_groups = in_scenes(groups);
  const lists: Record<string, [listed: string[], there: string[]]> = {
    scenes: [theatre.scenes_order, Object.keys(scenes)],
    groups: [Object.values(scenes).flatMap(({ group_order }) => group_order), shown_groups],
    actors: [shown_groups.flatMap((id) => groups[id]?.actors ?? []), in_scenes(actors)],
    variables: [doc.variable_order, Object.keys(doc.variables)],
    sounds: [doc.audio_order, Object.keys(doc.audio)],
    pieces: [doc.midi_order, doc.midimusic.map(([id]) => id)],
  };
  const faults = Object.entries(lists).filter(
    ([, [listed, there]]) => `${listed.toSorted()}` !== `${there.toSorted()}`,
  );
  const scripts = Object.values({ ...scenes, ...actors }).map(({ block_data_json }) => block_data_json);
  return [...faults, ...scripts.flatMap(settling_ops)];
}
