import { app_store } from '#app/store/app_store.ts';
import { open_document } from '../open_document.ts';
import type { GroupRecord } from '../project_document.ts';
import { set_theatre_state } from './theatre_actions.ts';
import { get_actor_from_actor_entity, get_scene_from_scene_entity, style_summary } from './theatre_records.ts';

/** How the panels see each kind of record. */
const views = {
  scenes: get_scene_from_scene_entity,
  actors: get_actor_from_actor_entity,
  styles: style_summary,
  groups: (group: GroupRecord) => group,
};
export type TheatreRecordKind = keyof typeof views;

/** All records of a kind as the panels see them. */
export const theatre_view = <K extends TheatreRecordKind>(
  kind: K,
  records: Record<string, Parameters<(typeof views)[K]>[0]>,
) =>
  Object.fromEntries(Object.entries(records).map(([id, record]) => [id, views[kind](record as never)])) as Record<
    string,
    ReturnType<(typeof views)[K]>
  >;

/**
 * Brings one record of the panels in line with the document. What the document has lost leaves them together: a scene may
 * take hundreds of records along, and the panels redraw each time. The selected one stays until the user stands elsewhere.
 */
export function mirror_theatre_record(kind: TheatreRecordKind, id: string) {
  const records = open_document().theatre[kind];
  const record = records[id];
  const { [kind]: shown, current_entity, current_scene } = app_store.get_state().theatre_state;
  if (!record && !(id in shown)) return;
  const stays = (one: string) => one !== id && (one in records || one === current_entity || one === current_scene);
  const now = record
    ? { ...shown, [id]: views[kind](record as never) }
    : Object.fromEntries(Object.entries(shown).filter(([one]) => stays(one)));
  app_store.dispatch(set_theatre_state({ [kind]: now }));
}
