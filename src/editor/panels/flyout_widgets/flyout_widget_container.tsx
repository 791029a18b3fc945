import { createPortal } from 'react-dom';
import { useAppSelector } from '#app/store/app_store.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { flyout_panels, type LazyPanel } from '#blocks/toolbox/flyout_panels.ts';
import { CodeBookButton } from '#blocks/toolbox/help_book/code_book_button.tsx';
import { add_toolbox_step } from '#blocks/toolbox/toolbox_builder.ts';
import { OnDemand } from '#ui_kit/on_demand.tsx';
import { inject_flyout_widgets } from './inject_flyout_widgets.ts';

const HELP_BUTTON = 'source_code_book';

const frames = new Map<string, HTMLElement>();

/** The one element of that id. A panel is drawn in it, and the engine shows it in the flyout. */
function get_frame(id: string) {
  const frame = frames.get(id) ?? document.createElement('div');
  frame.id = id;
  frames.set(id, frame);
  return frame;
}

/** Once, before the workspace is drawn. */
export function install_flyout_widgets() {
  const panel_of_category = new Map([...flyout_panels.entries].map(([id, { category }]) => [category, id]));
  add_toolbox_step((toolbox) => inject_flyout_widgets(toolbox, panel_of_category, HELP_BUTTON));
  workspace_panel.on_inject((workspace) => {
    for (const id of [HELP_BUTTON, ...flyout_panels.entries.keys()]) workspace.register_flyout_panel(id, get_frame(id));
  });
}

/** Draws the panels that stand in the flyout, each once: they keep what is open and typed in them. */
export function FlyoutWidgetContainer() {
  return (
    <>
      {createPortal(<CodeBookButton />, get_frame(HELP_BUTTON))}
      {[...flyout_panels.entries].map(([id, panel]) =>
        createPortal('Panel' in panel ? <panel.Panel /> : <PanelOnDemand panel={panel} />, get_frame(id), id),
      )}
    </>
  );
}

function PanelOnDemand({ panel }: { panel: LazyPanel }) {
  const is_on = useAppSelector((state) => state.toolbox_state[panel.shown_by]);
  return is_on && <OnDemand source={panel} props={{}} />;
}
