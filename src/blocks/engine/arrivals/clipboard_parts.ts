/** Copied scripts can be pasted into another entity or project: the clipboard keeps what they use there. */
import { app_store } from '#app/store/app_store.ts';
import type { WorkspaceSvg } from '#plyk';
import { type Belongings, collect_belongings, settle_belongings } from './belongings.ts';
import { receive_scripts } from './receive_scripts.ts';

let belongings: Belongings = { functions: new Map(), variables: [], styles: [] };

export function register_ws_pre_paste(workspace: WorkspaceSvg) {
  workspace.set_clipboard_hooks({
    copied(scripts) {
      belongings = collect_belongings(scripts);
    },
    pasted(scripts) {
      const { current_entity, current_scene } = app_store.get_state().theatre_state;
      return receive_scripts(settle_belongings(scripts, belongings, current_entity), current_scene);
    },
  });
}
