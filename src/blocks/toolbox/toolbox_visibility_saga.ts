import { app_store } from '#app/store/app_store.ts';
import { on_action } from '#app/store/on_action.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { init_extensions_for_toolbox, lacks_package } from '#document/extensions/extension_loader.ts';
import type { BlockShowState } from '#document/project_document.ts';
import { clear_toolbox_selection, is_flyout_auto_close_setting_on, refresh_toolbox } from './toolbox_builder.ts';
import { scroll_toolbox_to_top } from './toolbox_column.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';
import { action_open_toolbox, action_set_toolbox_flags, action_update_toolbox_state } from './toolbox_state.ts';

type Switch = [name: keyof BlockShowState, value: unknown];

/** Asked for, but their packages are still loading: the next request takes them along. */
let waiting: Partial<BlockShowState> = {};

async function follow_switches(asked: Partial<BlockShowState>, is_opening: boolean) {
  const changes = { ...waiting, ...asked };
  waiting = changes;
  const { toolbox_state: old, project_state } = app_store.get_state();
  const switches = Object.entries(changes) as Switch[];
  for (const [name, value] of switches) get_toolbox_manager().set_show_state(name, value);
  // While others work on the same project, the toolbox does not move under the user's hands.
  const is_alone = !project_state.is_coll_work_connected;
  // What the scripts use is shown already, though the document may not say so.
  const is_change = is_opening || switches.some(([name, value]) => value !== old[name]);
  // Before the packages load: a category that the user opens meanwhile stays open.
  if (is_change && is_alone && is_flyout_auto_close_setting_on()) clear_toolbox_selection();
  const [loading] = await Promise.allSettled([init_extensions_for_toolbox({ ...old, ...changes })]);
  if (waiting !== changes) return;
  if (loading.status === 'rejected') {
    console.error(loading.reason);
    app_store.dispatch(show_toast({ content: 'bad_network_notice', type: 'error' }));
    // Their blocks would do nothing. The lab offers them again, which tries once more.
    for (const [name] of switches.filter(([name, value]) => value && lacks_package(name))) {
      get_toolbox_manager().set_show_state(name, false);
      Object.assign(changes, { [name]: false });
    }
  }
  waiting = {};
  const is_new_one_on = switches.some(([name]) => changes[name] && !old[name]);
  refresh_toolbox(undefined, false, is_alone && is_new_one_on && !is_opening);
  if (is_opening) scroll_toolbox_to_top();
  app_store.dispatch(action_update_toolbox_state(changes));
}

/** Loads what the extension categories need before they are shown. */
export function toolbox_visibility_saga() {
  on_action(action_set_toolbox_flags, (switches) => follow_switches(switches, false));
  on_action(action_open_toolbox, (switches) => follow_switches(switches, true));
}
