import { app_store } from '#app/store/app_store.ts';
import type { GroupRecord } from '../project_document.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';

type Theatre = { scenes: Record<string, { group_order?: string[] }>; groups?: Record<string, GroupRecord> };

const shown_theatre = (): Theatre => project_doc_adapter.getDoc()?.theatre ?? app_store.get_state().theatre_state;

/** The actors of a scene, top first. */
export const get_scene_actor_ids = (scene_id: string, theatre = shown_theatre()): string[] =>
  (theatre.scenes[scene_id]?.group_order ?? []).flatMap((group_id) => theatre.groups?.[group_id]?.actors ?? []);
