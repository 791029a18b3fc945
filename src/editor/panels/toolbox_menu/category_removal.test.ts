import { beforeAll, beforeEach, expect, test } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { remove_toast } from '#app/store/toast_state.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import type { ToolboxSwitch } from '#document/project_document.ts';
import { open_project, SCENE } from '#document/testing/open_project.ts';
import { advanced_category } from '#features/advanced/advanced_category.ts';
import { hardware_categories } from '#features/hardware/hardware_categories.ts';
import { physics_categories } from '#features/physics/physics_categories.ts';
import { video_category } from '#features/video/video_category.ts';
import { type BlockRecord, Plyk } from '#plyk';
import { remove_category } from './category_removal.ts';

const notices = () => app_store.get_state().toast_state.toasts.map(({ content }) => content);

beforeEach(() => {
  for (const { id } of app_store.get_state().toast_state.toasts) app_store.dispatch(remove_toast(id));
});

beforeAll(() => {
  categories.add({ ...advanced_category, ...hardware_categories, ...physics_categories, ...video_category });
  for (const { message } of categories.entries.values()) Plyk.Msg[message] = message;
});

/** Opens a project with these extensions and one block in the scripts of its scene. */
function open_with(switches: ToolboxSwitch[], block_type: string) {
  const project = open_project();
  const scripts = project.theatre.scenes[SCENE]?.block_data_json;
  if (scripts) scripts.blocks.used = { id: 'used', type: block_type, fields: {} } as unknown as BlockRecord;
  open_project(project);
  project_doc_ops.toolbox.set_toolbox_state(Object.fromEntries(switches.map((name) => [name, true])));
}

test.each<[string, ToolboxSwitch, string, string | undefined]>([
  ['video', 'video', 'wait', undefined],
  ['advanced', 'advanced', 'warp', 'toolbox_menu/cannot_delete_notice'],
  ['physics', 'physics2', 'self_set_density', undefined],
  ['hardware_arduino', 'block_hardware_arduino', 'set_pwm_port_value', 'toolbox_menu/cannot_delete_notice'],
  ['hardware_arduino', 'block_hardware_arduino', 'microbit_display_text', 'hardware/cannot_delete_notice'],
])('the category %s (%s) with the block %s in use: %s', (name, shown_by, block_type, notice) => {
  open_with([shown_by], block_type);
  remove_category(name);
  expect(open_document().toolbox?.[shown_by]).toBe(notice !== undefined);
  expect(notices()).toEqual(notice ? [notice] : []);
});
