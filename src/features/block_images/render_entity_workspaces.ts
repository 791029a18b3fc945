import { app_store } from '#app/store/app_store.ts';
import { sleep } from '#app/utils/sleep.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { type ScriptsImage, scripts_to_png } from '#blocks/images/block_images.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import { I, Plyk } from '#plyk';

const { HIDDEN } = I.BlockVisibility;

/**
 * For a teaching plan: an image of the scripts and notes of each entity that has scripts, by entity id. Each is selected
 * in turn, since menus on blocks show the things of the selected one. Rejects when the signal aborts.
 */
export async function render_entity_workspaces(
  entities: { entity_key: string; scene_id: string }[],
  signal: AbortSignal,
) {
  const images: Record<string, ScriptsImage> = {};
  for (const { entity_key, scene_id } of entities) {
    // The loader gets its turn.
    await sleep();
    signal.throwIfAborted();
    app_store.dispatch(action_select_entity({ current_entity: entity_key, current_scene: scene_id }));
    workspace_panel.select_workspace_by_id(entity_key);
    const scripts = Plyk.mainWorkspace?.get_top_blocks(true) ?? [];
    const [first, ...others] = scripts.filter((block) => Plyk.hooks.get_visibility(block) !== HIDDEN);
    const notes = Plyk.mainWorkspace?.get_comments() ?? [];
    const written = notes.filter((note) => note.get_record().text);
    if (first) images[entity_key] = await scripts_to_png([first, ...others], 1, written);
  }
  return images;
}
