import { createPortal } from 'react-dom';
import { useAppSelector } from '#app/store/app_store.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { flyout_panels, type LazyPanel } from '#blocks/toolbox/flyout_panels.ts';
import { CodeBookButton } from '#blocks/toolbox/help_book/code_book_button.tsx';
import { add_toolbox_step } from '#blocks/toolbox/toolbox_builder.ts';
import { OnDemand } from '#ui_kit/on_demand.tsx';
import { get_flyout_frame, register_flyout_widgets } from './flyout_frames.ts';
import { inject_flyout_widgets } from './inject_flyout_widgets.ts';

const HELP_BUTTON = 'source_code_book';

/** Once, before the workspace is drawn. */
export function install_flyout_widgets() {
  const panel_of_category = new Map([...flyout_panels.entries].map(([id, { category }]) => [category, id]));
  add_toolbox_step((toolbox) => inject_flyout_widgets(toolbox, panel_of_category, HELP_BUTTON));
  workspace_panel.on_inject((workspace) =>
    register_flyout_widgets(workspace, [HELP_BUTTON, ...flyout_panels.entries.keys()]),
  );
}

/** Draws the panels that stand in the flyout, each once: they keep what is open and typed in them. */
export function FlyoutWidgetContainer() {
  return (
    <>
      {createPortal(<CodeBookButton />, get_flyout_frame(HELP_BUTTON).body)}
      {[...flyout_panels.entries].map(([id, panel]) =>
        createPortal(
          'Panel' in panel ? <panel.Panel /> : <PanelOnDemand panel={panel} />,
          get_flyout_frame(id).body,
          id,
        ),
      )}
    </>
  );
}

function PanelOnDemand({ panel }: { panel: LazyPanel }) {
  const is_on = useAppSelector((state) => state.toolbox_state[panel.shown_by]);
  return is_on && <OnDemand source={panel} props={{}} />;
}
