import { create_registry } from '#app/registry.ts';
import { show_extension_categories_of } from '#blocks/toolbox/show_extension_category.ts';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import type { BlockDataJson } from '#plyk';
import { load_scripts, update_calls_of } from '../procedures/project_procedures.ts';

/** A feature's part: gives the scripts that keep to what the project has of the feature. */
export const script_receivers = create_registry<(scripts: BlockDataJson) => BlockDataJson>('script receiver');

/**
 * Scripts on their way into a scene or its actors, whether they are pasted, dropped, copied or read from a file. They
 * bring their extensions, broadcast names and functions along, and what they name of a feature counts or turns grey.
 * Gives the scripts to keep.
 */
export function receive_scripts(scripts: BlockDataJson, scene_id: string): BlockDataJson {
  show_extension_categories_of(Object.values(scripts.blocks).map(({ type }) => type));
  broadcast_manager.add_broadcast_from_json(scripts, scene_id);
  const receivers = [...script_receivers.entries.values()];
  const received = receivers.reduce((kept, receive) => receive(kept), load_scripts(scripts, true));
  // A function may come back, cut or deleted before.
  queue_doc_task(() => update_calls_of(received));
  return received;
}
