import { expect, test, vi } from 'vitest';
import { run_flows } from '#app/flows/run_flows.ts';
import { app_store } from '#app/store/app_store.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { action_set_toolbox_flags } from './toolbox_state.ts';
import { toolbox_visibility_saga } from './toolbox_visibility_saga.ts';

vi.mock('./toolbox_builder.ts');

test('a category that is switched on while another still loads does not take its place', async () => {
  const start = vi.fn(async () => {});
  extensions.add({ midi: { switches: ['midimusic'], start: async () => {} }, video: { switches: ['video'], start } });
  run_flows([toolbox_visibility_saga]);
  app_store.dispatch(action_set_toolbox_flags({ midimusic: true, video: true }));
  app_store.dispatch(action_set_toolbox_flags({ camera: true }));
  const all_on = { midimusic: true, video: true, camera: true };
  await vi.waitFor(() => expect(app_store.get_state().toolbox_state).toMatchObject(all_on));
  expect(start).toHaveBeenCalledOnce();
});
