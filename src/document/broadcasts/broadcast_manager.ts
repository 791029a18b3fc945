import { app_store } from '#app/store/app_store.ts';
import { type BlockDataJson, Plyk } from '#plyk';
import { filter_values, map_values } from '../builders/map_values.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { editor_parts } from '../editor_parts.ts';
import { get_scene_actor_ids } from '../entities/scene_actors.ts';
import { open_document } from '../open_document.ts';
import type { ProjectDocument, TheatreRecord } from '../project_document.ts';
import { names_in_scripts, names_in_xml } from './broadcast_names.ts';

/** What a scene offers while it has no names of its own. */
const DEFAULT_NAMES = ['Hi'];

type Names = Record<string, string[]>;

/** Shared works may still have a name twice in a list. */
const each_once = (names: string[]) => [...new Set(names)];

const current_scene = () => app_store.get_state().theatre_state.current_scene;

/**
 * The broadcast names of each scene, which its actors share. They change through the document:
 * the effects bring every change back here, the user's own and those of co-editors.
 */
export class BroadcastManager {
  private names: Names = {};
  /** Scene -> name -> who asked for the name and waits for it. */
  private waiting: Record<string, Record<string, (name: string) => void>> = {};

  load_broadcasts_from_tpx({ broadcasts }: ProjectDocument) {
    this.waiting = {};
    this.names = map_values(broadcasts, each_once);
  }

  /** The names that the current scene offers. */
  get = (): string[] => this.names_of(current_scene());

  private names_of(scene_id: string): string[] {
    const names = this.names[scene_id];
    return names?.length ? names : DEFAULT_NAMES;
  }

  /** As the saved project holds them. */
  get_save_data = (): Names => ({ ...this.names, toJSON: DEFAULT_NAMES });

  /** Asks for a new name in a scene; `callback` is told once the document has it. */
  add_broadcast(name: string, callback?: (name: string) => void, scene_id = current_scene()) {
    if (this.names_of(scene_id).includes(name)) {
      callback?.(name);
      return;
    }
    if (callback) this.waiting[scene_id] = { ...this.waiting[scene_id], [name]: callback };
    // The lists here follow the document only when the whole edit is done.
    const is_in_document = open_document().broadcasts[scene_id]?.includes(name);
    if (!is_in_document) project_doc_ops.broadcast.add_broadcast(scene_id, name);
  }

  add_broadcast_from_json(scripts: BlockDataJson, scene_id?: string) {
    for (const name of names_in_scripts(scripts)) this.add_broadcast(name, undefined, scene_id);
  }

  /** Pasted blocks bring their names along. */
  add_broadcast_from_xml(blocks: Element) {
    for (const name of names_in_xml(blocks)) this.add_broadcast(name);
  }

  /** When a run starts: drops the names that no script uses any more. */
  remove_unused_broadcasts() {
    const { theatre, broadcasts } = open_document();
    const saved_scripts = scripts_in(theatre);
    const used = names_in_theatre(theatre, (id) => [...saved_scripts(id), ...shown_scripts(id)]);
    for (const scene_id of Object.keys(theatre.scenes)) {
      const names = broadcasts[scene_id] ?? [];
      const kept = each_once(names).filter((name) => used[scene_id]?.includes(name));
      const left = kept.length > 0 ? kept : DEFAULT_NAMES;
      if (left.join() !== names.join()) project_doc_ops.broadcast.updata_broadcast(scene_id, left);
    }
    editor_parts.toolbox.refresh_category_if_open('events');
  }

  /** A new name stands where the document has it, or first when it came last. */
  add_broadcast_effect(scene_id: string, name: string, index: number) {
    const names = this.names_of(scene_id);
    if (!names.includes(name)) {
      this.names[scene_id] = names.toSpliced(index < names.length ? index : 0, 0, name);
    }
    this.after_change(scene_id);
  }

  /** Keeps those that the document still has. */
  remove_broadcast_effect(scene_id: string) {
    const kept = open_document().broadcasts[scene_id] ?? [];
    this.names[scene_id] = this.names_of(scene_id).filter((name) => kept.includes(name));
    this.after_change(scene_id);
  }

  update_broadcast_effect(scene_id: string, names: string[]) {
    this.names[scene_id] = each_once(names);
    this.after_change(scene_id);
  }

  remove_broadcast_by_scene_effect(scene_id: string) {
    delete this.names[scene_id];
    delete this.waiting[scene_id];
  }

  private after_change(scene_id: string) {
    for (const [name, callback] of Object.entries(this.waiting[scene_id] ?? {})) {
      if (!this.names[scene_id]?.includes(name)) continue;
      delete this.waiting[scene_id]?.[name];
      callback(name);
    }
    const { toolbox } = editor_parts;
    if (toolbox.is_category_selected('search')) toolbox.refresh_search();
    else toolbox.refresh_category_if_open('events');
  }
}

export const broadcast_manager = new BroadcastManager();

/** The stored names; a scene of an older project, which has none, gets those that its scripts use. */
export function complete_broadcasts({ broadcasts, theatre }: ProjectDocument): Names {
  const used = Object.entries(names_in_theatre(theatre, scripts_in(theatre)));
  return {
    ...Object.fromEntries(used.map(([id, names]) => [id, names.length ? names : [...DEFAULT_NAMES]])),
    ...filter_values(broadcasts, (names) => names.length > 0),
  };
}

type ScriptsOf = (entity_id: string) => BlockDataJson[];

const scripts_in =
  ({ scenes, actors }: TheatreRecord): ScriptsOf =>
  (entity_id) =>
    [(actors[entity_id] ?? scenes[entity_id])?.block_data_json].filter((scripts) => scripts !== undefined);

/** What the workspace shows may be ahead of the document by an edit that is not finished. */
function shown_scripts(entity_id: string): BlockDataJson[] {
  const is_shown = entity_id === app_store.get_state().theatre_state.current_entity;
  return is_shown && Plyk.mainWorkspace ? [Plyk.json.workspace_to_json(Plyk.mainWorkspace)] : [];
}

const names_in_theatre = (theatre: TheatreRecord, scripts_of: ScriptsOf): Names =>
  Object.fromEntries(
    Object.keys(theatre.scenes).map((scene_id) => {
      const entity_ids = [scene_id, ...get_scene_actor_ids(scene_id, theatre)];
      return [scene_id, [...new Set(entity_ids.flatMap(scripts_of).flatMap(names_in_scripts))]];
    }),
  );
