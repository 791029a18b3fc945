import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { ai_categories } from '#features/ai/ai_categories.ts';
import { fenn_category } from '#features/fenn/fenn_category.ts';
import { categories } from './categories.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';
import { action_open_toolbox, action_set_toolbox_flags } from './toolbox_state.ts';
import { toolbox_visibility_saga } from './toolbox_visibility_saga.ts';

const flyout = vi.hoisted(() => ({ category: '', scrolls: false }));
vi.mock('./toolbox_builder.ts', () => {
  const clear_toolbox_selection = () => Object.assign(flyout, { category: '' });
  return {
    clear_toolbox_selection,
    is_flyout_auto_close_setting_on: () => true,
    refresh_toolbox(_kind: string, auto_close: boolean, scrolls: boolean) {
      flyout.scrolls = scrolls;
      if (auto_close) clear_toolbox_selection();
    },
  };
});

toolbox_visibility_saga();
categories.add({ ...ai_categories, ...fenn_category });

test('a category that is switched on while another still loads does not take its place', async () => {
  const start = vi.fn(async () => {});
  extensions.add({ midi: { switches: ['midimusic'], start: async () => {} }, video: { switches: ['video'], start } });
  app_store.dispatch(action_set_toolbox_flags({ midimusic: true, video: true }));
  app_store.dispatch(action_set_toolbox_flags({ camera: true }));
  const all_on = { midimusic: true, video: true, camera: true };
  await vi.waitFor(() => expect(app_store.get_state().toolbox_state).toMatchObject(all_on));
  expect(start).toHaveBeenCalledOnce();
});

test('a category whose package does not load stays off, and the others come', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const start = vi.fn(async () => {}).mockRejectedValueOnce(new Error('offline'));
  extensions.add({ fenn: { switches: ['fenn'], start }, ai: { switches: ['ai_lab'], start: async () => {} } });
  app_store.dispatch(action_set_toolbox_flags({ fenn: true, ai_lab: true }));
  await vi.waitFor(() => expect(app_store.get_state().toolbox_state).toMatchObject({ fenn: false, ai_lab: true }));
  expect(get_toolbox_manager().get_block_show_state()).toMatchObject({ fenn: false, ai_lab: true });
  app_store.dispatch(action_set_toolbox_flags({ fenn: true }));
  await vi.waitFor(() => expect(app_store.get_state().toolbox_state.fenn).toBe(true));
  log.mockRestore();
});

test('the flyout closes with the request, and one that is opened while the package loads stays', async () => {
  extensions.add({ physics: { switches: ['physics2'], start: async () => {} } });
  flyout.category = 'events';
  app_store.dispatch(action_set_toolbox_flags({ physics2: true }));
  expect(flyout.category).toBe('');
  flyout.category = 'control';
  await vi.waitFor(() => expect(app_store.get_state().toolbox_state.physics2).toBe(true));
  expect(flyout.category).toBe('control');
  // It is on already.
  app_store.dispatch(action_set_toolbox_flags({ physics2: true }));
  expect(flyout.category).toBe('control');
});

test('the toolbox scrolls to a category that the child adds, and not to those that a project brings', async () => {
  app_store.dispatch(action_open_toolbox({ advanced: true }));
  await vi.waitFor(() => expect(app_store.get_state().toolbox_state.advanced).toBe(true));
  expect(flyout.scrolls).toBe(false);
  app_store.dispatch(action_set_toolbox_flags({ cloud_list: true }));
  await vi.waitFor(() => expect(app_store.get_state().toolbox_state.cloud_list).toBe(true));
  expect(flyout.scrolls).toBe(true);
});
