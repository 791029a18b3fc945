/*
 * Plugs cloud variables, cloud lists and the ranking into the editor. Its single function adds
 * entries to the registries for blocks, code generation, toolbox, document effects, saving,
 * dialogs and overlays, so those parts need not import this feature themselves. Heavier pieces,
 * such as the converters, the runtime, the manager dialog and the ranking panel, are imported
 * dynamically when their entry is used.
 */
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { block_images } from '#blocks/definitions/block_images.ts';
import { add_entries } from '#blocks/engine/fields/add_entries.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { cloud_variables_of } from '#document/cloud_variable_records.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { cloud_save_hooks } from '#features/cloud/save/cloud_save_hooks.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import cloud from './block_images/cloud.svg?inline';
import cloud_list_head from './block_images/cloud_list_head.svg?inline';
import cloud_variable_head from './block_images/cloud_variable_head.svg?inline';
import { cloud_list_blocks, cloud_variable_blocks } from './cloud_blocks.ts';
import { cloud_categories, cloud_help } from './cloud_categories.ts';
import { cloud_variable_effects, sync_cv_records } from './cloud_variable_effects.ts';
import { sync_after_save } from './edit_cloud_variables.ts';
import { cloud_manager_sagas } from './manager/cloud_manager_sagas.ts';
import { AddCloudVariableDialogComponent } from './panel/add_cloud_variable_dialog.tsx';
import { CloudListPanel, CloudVariablePanel } from './panel/cloud_variable_panel.tsx';
import { open_add_cloud_variable_dialog } from './panel/open_cloud_dialogs.tsx';
import { hide_ranking } from './ranking/ranking.ts';

/**
 * Has to run before the registries are used for a project with cloud blocks, since nothing in this
 * module registers itself on import.
 */
export function install_cloud_variables() {
  // The block definitions refer to the two HEAD images by these names.
  block_images.add({
    BLOCK_CLOUD_ICON: cloud,
    BLOCK_CLOUD_VAR_HEAD: cloud_variable_head,
    BLOCK_CLOUD_LIST_HEAD: cloud_list_head,
  });
  categories.add(cloud_categories);
  // The converters pull in the code generators, so they are loaded on request and not with the
  // feature.
  added_converters.add({ cloud_variables: async () => (await import('./cloud_converters.ts')).cloud_converters });
  flyout_help_texts.add(cloud_help);
  block_definitions.add({ ...cloud_variable_blocks, ...cloud_list_blocks });
  project_doc_adapter.registerEffects(cloud_variable_effects, 'cloud_variable');
  // Opening a project fills the store's records directly, as the effects respond to single
  // changes.
  project_hooks.add({ cloud_variables: { open: sync_cv_records } });
  // The hook can reject with a SaveFailure, for instance when the service refuses the number of
  // variables.
  cloud_save_hooks.add({ cloud_variables: { saved: sync_after_save } });
  cloud_manager_sagas();
  // The switches are the names that the toolbox categories use in shown_by.
  extensions.add({
    cloud: {
      switches: ['cloud_variable', 'cloud_list'],
      start: async () => (await import('./run/cloud_run.ts')).init_cloud_variables(),
    },
  });
  lab_extension_items.add({
    cloud_variable: {
      image: '#iconyunbianliang',
      report_name: '云变量',
      // Public and private variables belong to the same card, so one of either kind counts as
      // data. Lists are counted for their own card below.
      has_data: () => cloud_variables_of('public', 'private').length > 0,
    },
    cloud_list: {
      image: '#iconyunliebiao',
      report_name: '云列表',
      has_data: () => cloud_variables_of('public_list').length > 0,
    },
  });
  flyout_panels.add({
    cloud_variable_widget: { category: 'cloud_variable', Panel: CloudVariablePanel },
    cloud_list_widget: { category: 'cloud_list', Panel: CloudListPanel },
  });
  // Each entry opens the dialog for one kind and hands over take, which receives the id of the new
  // variable.
  add_entries.add({
    cloud_var_public: (take) => open_add_cloud_variable_dialog('public', take),
    // The ranking's field takes only a private one, but the dialog lets the user choose.
    cloud_var_private: (take) =>
      open_add_cloud_variable_dialog('private', (id, type) => type === 'private' && take(id)),
    cloud_list: (take) => open_add_cloud_variable_dialog('public_list', take),
  });
  // An entry marked ready is bundled with the feature, while load fetches its component on demand.
  dialogs.add({
    add_cloud_variable: { ready: AddCloudVariableDialogComponent },
    cloud_manager: {
      load: async () => (await import('./manager/cloud_manager_dialog.tsx')).CloudManagerDialogComponent,
    },
  });
  overlays.add({
    ranking: {
      place: 'stage',
      load: async () => (await import('./ranking/cloud_ranking_panel.tsx')).CloudRankingPanel,
      // Visibility follows the store alone, so showing the ranking means setting this flag, and
      // close has to lead to its being cleared.
      is_shown: (state) => state.cloud_variable_state.is_ranking_show,
      close: hide_ranking,
    },
  });
}
