// @vitest-environment page

import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { open_document } from '#document/open_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { action_set_cancel_resource_state } from '#files/load/load_progress_state.ts';
import { start_offline_desktop } from '#files/testing/desktop.ts';
import { import_scratch_file } from './import_scratch_file.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#blocks/engine/workspace/workspace_panel.ts');

test('who gives up an import has the open project back at once', async () => {
  await start_offline_desktop();
  project_doc_adapter.createDocFromTPX(get_new_project_tpx());
  const before = open_document();
  const terminate = vi.fn();
  vi.stubGlobal(
    'Worker',
    class {
      postMessage() {}
      terminate = terminate;
    },
  );
  const importing = import_scratch_file(new File(['x'], 'endless.sb3'));
  const is_covered = () => app_store.get_state().loader_state.is_show;
  expect(is_covered()).toBe(true);
  app_store.dispatch(action_set_cancel_resource_state());
  await importing;
  expect(is_covered()).toBe(false);
  expect(open_document()).toBe(before);
  expect(terminate).toHaveBeenCalled();
});
