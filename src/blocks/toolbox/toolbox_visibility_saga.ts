import { call, put, select, takeLatest } from 'typed-redux-saga';
import type { RootState } from '#app/store/app_store.ts';
import { init_extensions_for_toolbox } from '#document/extensions/extension_loader.ts';
import type { BlockShowState } from '#document/project_document.ts';
import { show_toast } from '#ui_kit/notices/toast_state.ts';
import { is_flyout_auto_close_setting_on, refresh_toolbox } from './toolbox_builder.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';
import { action_set_toolbox_flags, action_update_toolbox_state } from './toolbox_state.ts';

type Switch = [name: keyof BlockShowState, value: unknown];

/** Asked for, but their packages are still loading: the next request takes them along. */
let waiting: Partial<BlockShowState> = {};

function* follow_switches({ payload }: ReturnType<typeof action_set_toolbox_flags>) {
  const changes = { ...waiting, ...payload };
  waiting = changes;
  const { toolbox_state: old } = yield* select((state: RootState) => state);
  const switches = Object.entries(changes) as Switch[];
  for (const [name, value] of switches) get_toolbox_manager().set_show_state(name, value);
  try {
    yield* call(init_extensions_for_toolbox, { ...old, ...changes });
  } catch (error) {
    waiting = {};
    console.error(error);
    yield* put(show_toast({ content: 'bad_network_notice', type: 'error' }));
    return;
  }
  waiting = {};
  const { is_coll_work_connected } = yield* select((state: RootState) => state.project_state);
  const is_new_one_on = switches.some(([name, value]) => value && old[name] === false);
  // While others work on the same project, the toolbox does not move under the user's hands.
  const auto_close = !is_coll_work_connected && is_flyout_auto_close_setting_on();
  refresh_toolbox(undefined, auto_close, !is_coll_work_connected && is_new_one_on);
  yield* put(action_update_toolbox_state(changes));
}

/** Loads what the extension categories need before they are shown. */
export function* toolbox_visibility_saga() {
  yield* takeLatest(action_set_toolbox_flags.match, follow_switches);
}
