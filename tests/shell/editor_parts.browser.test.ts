import { expect, test } from 'vitest';
import type { EditorParts } from '#document/editor_parts.ts';
import { open_editor } from '../support/editor.ts';

declare const __TAVLON_TEST__: { get_supplied_parts(): string[] };

/** `waiting`: its feature is not built yet. */
const PARTS: Record<keyof EditorParts, 'supplied' | 'waiting'> = {
  // Blocks
  workspace_panel: 'supplied',
  workspace_ot_adapter: 'supplied',
  block_references: 'supplied',
  procedures: 'supplied',
  toolbox: 'supplied',
  refresh_toolbox_selection: 'supplied',
  // Stage and runtime
  stage: 'supplied',
  show_stage_timer: 'supplied',
  runtime: 'supplied',
  run_control: 'supplied',
  compile_driver: 'supplied',
  block_errors: 'supplied',
  // Editor
  set_style_panel_open: 'supplied',
  select_entity_by_id: 'supplied',
  is_project_name_editing: 'supplied',
  // Block images
  show_block_to_image_dialog: 'supplied',
  // Music
  midi_module: 'supplied',
  show_midi_keyboard: 'supplied',
  // Materials
  // Publishing
  publish: 'supplied',
  // Collaboration
  replace_shared_doc: 'supplied',
  coll_conflict_dialogs: 'supplied',
  co_editing: 'supplied',
  // Teaching modes
  tuition: 'supplied',
  // Boards
  define_unknown_blocks: 'supplied',
  switch_hardware_by_block_set: 'supplied',
  // Learning
  get_current_guide_id: 'supplied',
};

test('every part is supplied after start-up', async () => {
  await using opened = await open_editor();
  const supplied = await opened.page.evaluate(() => __TAVLON_TEST__.get_supplied_parts());
  const expected = Object.entries(PARTS).flatMap(([name, state]) => (state === 'supplied' ? [name] : []));
  expect(supplied.toSorted()).toEqual(expected.toSorted());
});
