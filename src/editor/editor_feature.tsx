import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { CommonInputDialogComponent } from '#ui_kit/dialogs/common_input_dialog.tsx';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { set_debugger_state } from './debugger/debugger_state.ts';
import { is_project_name_editing } from './frame/header/project_name_input.tsx';
import { select_entity_by_id } from './frame/select_entity.ts';
import { AddVariableDialogComponent } from './panels/variables/add_variable_dialog.tsx';
import { VariablePanelComponent } from './panels/variables/variable_panel.tsx';

const ListPanel = () => <VariablePanelComponent type="list" />;
const VariablePanel = () => <VariablePanelComponent type="variable" />;

export function install_editor() {
  connect_editor_parts({ select_entity_by_id, is_project_name_editing });
  dialogs.add({
    common_input: { ready: CommonInputDialogComponent },
    add_variable: { ready: AddVariableDialogComponent },
    edit_list: { load: async () => (await import('./panels/variables/edit_list_dialog.tsx')).EditListDialogComponent },
    lab: { load: async () => (await import('./lab/lab_dialog.tsx')).LabDialogComponent },
  });
  const close_list = () => void app_store.dispatch(close_dialog({ dialog_type: 'edit_list' }));
  project_hooks.add({ edit_list: { close: (keeps_drafts) => keeps_drafts || close_list() } });
  overlays.add({
    debugger: {
      place: 'page',
      is_shown: (state) => state.debugger_state.is_debug_mode,
      load: async () => (await import('./debugger/debugger_container.tsx')).DebuggerContainer,
      close: () => void app_store.dispatch(set_debugger_state({ is_debug_mode: false })),
    },
  });
  flyout_panels.add({
    list_widget: { category: 'list', Panel: ListPanel },
    variable_widget: { category: 'variable', Panel: VariablePanel },
  });
}
