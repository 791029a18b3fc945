import { app_store } from '#app/store/app_store.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { action_fetch_tpx_by_url } from '#files/load/project_fetch_actions.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

/** What testers call from the console. */
export function install_test_tools() {
  const __TAVLON_TEST__ = {
    get_canvas_screenshot: () => get_stage_facade().screenshot().then(console.log, console.error),
    get_supplied_parts: () => Object.keys(editor_parts),
    load_tpx_by_url: (url: string) => app_store.dispatch(action_fetch_tpx_by_url({ url })),
  };
  Object.assign(window, { __TAVLON_TEST__ });
}
