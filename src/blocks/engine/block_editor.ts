/** Starts the block editor, and redraws it when the language or the shape of the blocks changes. */
import { get_intl_messages, get_language } from '#app/i18n/i18n_core.ts';
import { on_language_change } from '#app/i18n/language_listeners.ts';
import { app_store } from '#app/store/app_store.ts';
import { set_language } from '#blocks/definitions/building/block_language.ts';
import { set_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';
import { install_blocks } from '#blocks/definitions/install_blocks.ts';
import { project_lists } from '#blocks/definitions/project_data/project_lists.ts';
import { connect_toolbox } from '#blocks/toolbox/connect_toolbox.ts';
import { select_category_by_key } from '#blocks/toolbox/toolbox_builder.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { init_basic_blocks, init_extensions, Plyk } from '#plyk';
import { receive_scripts } from './arrivals/receive_scripts.ts';
import { set_block_hooks } from './block_hooks.ts';
import { ControllerNumberField } from './fields/field_number_tavlon.ts';
import { LatticeField } from './fields/lattice/lattice_field.ts';
import { action_hide_widget, action_show_widget } from './fields/widget_state.ts';
import {
  init_procedures,
  load_scripts,
  project_procedures,
  register_procedure_category,
} from './procedures/project_procedures.ts';
import {
  clear_references,
  refresh_reference_labels,
  rename_references,
  replace_field_values,
} from './references/block_references.ts';
import { init_blockly_subscription } from './references/follow_project.ts';
import { report_shortcuts } from './workspace/usage_reports.ts';
import { end_trial, install_workspace_listeners } from './workspace/workspace_listeners.ts';
import {
  get_procedure_plugin,
  get_workspace_ot_adapter,
  start_block_ot_adapter,
} from './workspace/workspace_ot_adapter.ts';
import { workspace_panel } from './workspace/workspace_panel.ts';
import { store_block_notch_setting } from './workspace/workspace_preferences.ts';

/** Once for the page, into its element "workspace". */
export function init_block_editor() {
  // The texts go in first, so that the blocks, toolbox and workspace set up below find them in the
  // current language.
  speak();
  set_block_hooks();
  init_extensions(Plyk);
  init_basic_blocks(Plyk);
  init_procedures();
  Plyk.registry.register('field_number_tavlon', ControllerNumberField);
  Plyk.registry.register('field_lattice', LatticeField);
  set_block_data_provider({
    ...project_lists,
    show_widget: (request) => app_store.dispatch(action_show_widget(request)),
    hide_widget: () => app_store.dispatch(action_hide_widget()),
  });
  install_blocks();
  connect_toolbox();
  connect_editor_parts({
    workspace_panel,
    workspace_ot_adapter: get_workspace_ot_adapter(),
    block_references: { rename_references, clear_references, replace_field_values, refresh_reference_labels },
    receive_scripts,
    procedures: {
      // Arrow functions keep project_procedures as the receiver of its methods; load_scripts is a
      // plain function and can be handed over as it is.
      get_procedures: () => project_procedures.get_procedures(),
      load_from_json: load_scripts,
      delete_from_json: (scripts) => project_procedures.delete_from_json(scripts),
      update_callers_disabled: (procedure) => {
        // The workspace is looked up at each call, because rebuild_workspace() replaces it.
        // Without one the call does nothing.
        if (Plyk.mainWorkspace) project_procedures.update_callers_disabled(Plyk.mainWorkspace, procedure);
      },
      analyze_op_and_update: (op, scripts) =>
        get_procedure_plugin().analyze_op_and_update(op, scripts, project_procedures),
    },
  });
  // The three callbacks are registered before inject() below, so that the first workspace gets
  // them too, not just those that rebuild_workspace() injects later.
  workspace_panel.on_inject(register_procedure_category);
  workspace_panel.on_inject(install_workspace_listeners);
  // The adapter is given a function instead of an id, so it can ask again after another entity is
  // opened. With no workspace data the answer is an empty string.
  workspace_panel.on_inject(() =>
    start_block_ot_adapter(() => workspace_panel.get_current_workspace_data()?.entity_id ?? ''),
  );
  workspace_panel.inject();
  init_blockly_subscription();
  report_shortcuts(end_trial);
  on_language_change(() => {
    // The new texts must be in place before the redraw, or the blocks would be drawn again with
    // the old ones.
    speak();
    rebuild_workspace();
  });
}

/**
 * Messages are merged into Plyk.Msg, so a key that the new language lacks keeps the text of the
 * one before.
 */
function speak() {
  Object.assign(Plyk.Msg, get_intl_messages().blockly_language);
  set_language(get_language());
}

/**
 * Redraws the workspace. Every entity keeps its place and its history, and the workspace its id, its scale and the open
 * category.
 */
export function rebuild_workspace() {
  // This constant goes on pointing to the old workspace, while Plyk.mainWorkspace is read afresh
  // after the injection to reach the new one. Before the first injection there is nothing to
  // redraw.
  const { mainWorkspace: workspace } = Plyk;
  if (!workspace) return;
  // Kept as a name, since the toolbox and its category objects belong to the workspace that is
  // about to be disposed of.
  const category = workspace.get_toolbox()?.get_selected()?.get_name();
  // The panel leaves the entity while its workspace still exists; dispose() comes after that.
  workspace_panel.leave();
  const scale = workspace.get_scale();
  workspace.dispose();
  workspace_panel.inject(workspace.id);
  Plyk.mainWorkspace?.set_scale(scale);
  Plyk.mainWorkspace?.set_hotkey_enable(workspace.is_hotkey_enabled());
  // The entity to open again comes from the store, because the panel has just left it.
  workspace_panel.select_workspace_by_id(app_store.get_state().theatre_state.current_entity);
  if (category) select_category_by_key(category);
}

export function set_block_notch(on: boolean) {
  // Stored before the rebuild, so that the new workspace is drawn with the new value. Without a
  // workspace, storing is all that happens.
  store_block_notch_setting(on);
  rebuild_workspace();
}
