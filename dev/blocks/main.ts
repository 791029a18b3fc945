import '#start/store.ts';
import '#document/testing/idle_parts.ts';
/** The blocks and the toolbox by themselves, on a new project with a second scene. */
import '#ui_kit/page_look.ts';
import './page.css';
import { type UiConfig, ui_config_variants } from '#app/config/ui_config_variants.ts';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { get_intl_messages, load_language_pack, set_language_code } from '#app/i18n/i18n_core.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { init_ui_config } from '#app/store/common_state.ts';
import { set_language } from '#blocks/definitions/building/block_language.ts';
import { set_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';
import { project_lists } from '#blocks/definitions/project_data/project_lists.ts';
import { connect_toolbox } from '#blocks/toolbox/connect_toolbox.ts';
import { refresh_toolbox } from '#blocks/toolbox/toolbox_builder.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { toolbox_visibility_saga } from '#blocks/toolbox/toolbox_visibility_saga.ts';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import {
  action_set_current_theatre_entity_state,
  action_set_tpx_theatre_state,
} from '#document/theatre/theatre_actions.ts';
import { type BlockDataJson, FieldNumber, init_basic_blocks, init_extensions, Plyk } from '#plyk';
import { install_features } from '#start/features.ts';
import { make_bench, time_install } from './bench.ts';

const { dispatch } = app_store;
const select = (id: string) => document.getElementById(id) as HTMLSelectElement;

const wishes = new URLSearchParams(location.search);
const language = wishes.get('language') ?? 'zh';
select('language').value = language;
select('language').onchange = () => location.replace(`?language=${select('language').value}`);

set_language_code(language);
await load_language_pack();
const bundle = get_intl_messages();
set_intl(create_editor_intl(bundle));
document.documentElement.lang = bundle.intl_lang_name;
dispatch(init_ui_config(ui_config_variants.tavlon4 as UiConfig));

const project = get_new_project_tpx();
const [first_scene] = Object.values(project.theatre.scenes);
if (first_scene) {
  project.theatre.scenes.second = { ...first_scene, id: 'second', screen_name: 'Scene 2', group_order: [], actors: [] };
  project.theatre.scenes_order.push('second');
}
project_doc_adapter.createDocFromTPX(project);
broadcast_manager.load_broadcasts_from_tpx(project);
dispatch(action_set_tpx_theatre_state(project.theatre as never));

Object.assign(Plyk.Msg, bundle.blockly_language);
init_extensions(Plyk);
init_basic_blocks(Plyk);
Plyk.registry.register('field_number_tavlon', FieldNumber);
set_block_data_provider({ ...project_lists, show_widget() {}, hide_widget() {} });
set_language(language);
const install_time = time_install();
// The editor's own menus come with its window; here the engine's open instead.
Plyk.extensions.register('show_editor', () => {});
connect_toolbox();
install_features();
toolbox_visibility_saga();

const workspace = Plyk.inject('#workspace', {
  toolbox: '<xml/>',
  zoom: { startScale: 0.9, minScale: 0.45, maxScale: 1.8, scaleSpeed: 1.2 },
  grid: { spacing: 30, step: 4 },
});

const { actors, scenes } = project.theatre;
for (const [id, { name }] of Object.entries({ ...actors, ...scenes })) select('entity').add(new Option(name, id));
select('entity').onchange = () => {
  const id = select('entity').value;
  const current_scene = actors[id]?.scene ?? id;
  dispatch(action_set_current_theatre_entity_state({ current_entity: id, current_scene }));
  workspace.clear();
  Plyk.json.json_to_workspace((actors[id] ?? scenes[id])?.block_data_json as BlockDataJson, workspace);
  workspace.clear_undo();
  refresh_toolbox();
};
select('entity').dispatchEvent(new Event('change'));

const manager = get_toolbox_manager();
for (const name of Object.keys(manager.get_block_show_state())) select('extension').add(new Option(name, name));
select('extension').onchange = () => {
  const switches = [...select('extension').options].map(({ value, selected }) => [value, selected]);
  project_doc_ops.toolbox.set_toolbox_state(Object.fromEntries(switches));
};

// Tests and benchmarks of this page talk to the engine itself.
Object.assign(window, { Plyk, workspace, project_doc_ops, toolbox_bench: make_bench(workspace, install_time) });
