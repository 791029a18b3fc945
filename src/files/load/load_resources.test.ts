import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import type { StyleRecord } from '#document/project_document.ts';
import { load_images } from './load_resources.ts';

vi.mock('#document/entities/load_styles.ts', () => ({
  load_styles_into_stage(_: unknown, on_loaded: () => void) {
    for (const _ of [1, 2]) on_loaded();
    return new Promise(() => {});
  },
}));

test('while one image is slow, the loader counts all others', async () => {
  const style = {} as StyleRecord;
  void load_images({ red: style, blue: style, slow: style });
  const count = () => app_store.get_state().load_progress_state;
  await vi.waitFor(() => expect(count()).toMatchObject({ load_resource: 3, loaded_resource: 2 }));
});
