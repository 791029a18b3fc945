import { expect, test } from 'vitest';
import type { EditorParts } from '#document/editor_parts.ts';
import { open_editor } from '../support/editor.ts';

declare const __TAVLON_TEST__: { get_supplied_parts(): string[] };

/** A record, so that the compiler misses a part that is not listed. */
const PARTS: Record<keyof EditorParts, true> = {
  workspace_panel: true,
  workspace_ot_adapter: true,
  block_references: true,
  procedures: true,
  toolbox: true,
  refresh_toolbox_selection: true,
  stage: true,
  show_stage_timer: true,
  runtime: true,
  run_control: true,
  compile_driver: true,
  block_errors: true,
  set_style_panel_open: true,
  select_entity_by_id: true,
  is_project_name_editing: true,
  show_block_to_image_dialog: true,
  leave_painter_of: true,
  midi_module: true,
  show_midi_keyboard: true,
  publish: true,
  save_to_cloud: true,
  join_work: true,
  replace_shared_doc: true,
  coll_conflict_dialogs: true,
  co_editing: true,
  tuition: true,
  define_unknown_blocks: true,
  switch_hardware_by_block_set: true,
  get_current_guide_id: true,
};

test('every part is supplied after start-up', async () => {
  await using opened = await open_editor();
  const supplied = await opened.page.evaluate(() => __TAVLON_TEST__.get_supplied_parts());
  expect(supplied.toSorted()).toEqual(Object.keys(PARTS).toSorted());
});
