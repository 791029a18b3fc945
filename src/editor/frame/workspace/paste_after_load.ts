import { app_store } from '#app/store/app_store.ts';
import { is_typing } from '#app/utils/finish_typing.ts';
import { document_is_in_place } from '#document/publish_resources.ts';
import { Plyk } from '#plyk';
import { can_edit_blocks } from './can_edit_blocks.ts';

/** What is pasted while a project opens is meant for that one. */
export async function paste_after_load({ ctrlKey, metaKey, key, repeat }: KeyboardEvent) {
  if (!(ctrlKey || metaKey) || key.toLowerCase() !== 'v' || repeat) return;
  if (!app_store.get_state().loader_state.is_show || is_typing()) return;
  await document_is_in_place();
  const { mainWorkspace: workspace } = Plyk;
  if (workspace && can_edit_blocks(app_store.get_state()))
    workspace.clipboard.paste(...workspace.gesture.get_paste_place());
}
