/*
 * Installs two searches: one in the toolbox, with its own category and flyout panel, and a global
 * one laid over the workspace. The global panel is reset from outside React by a counter that
 * serves as its key.
 */
import { useSyncExternalStore } from 'react';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import { add_toolbox_step } from '#blocks/toolbox/toolbox_builder.ts';
import { set_toolbox_search } from '#blocks/toolbox/toolbox_column.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { GlobalSearchPanel } from './global/global_search_panel.tsx';
import { SEARCH_CATEGORY, SEARCH_WIDGET, toolbox_search } from './toolbox/toolbox_search.ts';
import { ToolboxSearchPanel } from './toolbox/toolbox_search_panel.tsx';

/**
 * Going from 0 to 1 changes the key, so React discards the panel with its state and mounts a new
 * one.
 */
let round = 0;
/**
 * Does nothing until the panel subscribes, so a reset before that only raises the counter.
 */
let redraw = () => {};

/** The global search begins afresh with another project, and with another workspace: language or teaching mode. */
function reset_global_search() {
  round += 1;
  redraw();
}

/**
 * Holds a single listener: a later subscriber replaces the earlier one.
 */
function subscribe(listener: () => void) {
  redraw = listener;
  return () => {};
}

const CurrentGlobalSearch = () => <GlobalSearchPanel key={useSyncExternalStore(subscribe, () => round)} />;

export function install_block_search() {
  set_toolbox_search(toolbox_search);
  add_toolbox_step((toolbox) => toolbox_search.add_category_to(toolbox));
  flyout_panels.add({ [SEARCH_WIDGET]: { category: SEARCH_CATEGORY, Panel: ToolboxSearchPanel } });
  workspace_panel.on_inject((workspace) => toolbox_search.attach(workspace));

  overlays.add({
    global_search: {
      place: 'workspace',
      ready: CurrentGlobalSearch,
      // Hidden while guide_v2 is set in the tutorial state.
      is_shown: ({ tutorial_state }) => !tutorial_state.guide_v2,
    },
  });
  workspace_panel.on_inject(reset_global_search);
  project_hooks.add({ block_search: { close: reset_global_search } });
}
