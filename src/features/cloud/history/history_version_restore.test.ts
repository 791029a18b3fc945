import { expect, test, vi } from 'vitest';
import { close_project } from '#document/project_info.ts';
import { open_project } from '#files/load/open_project.ts';
import { fetch_project_json } from '#files/load/project_load_api.ts';
import { restore_history_version } from './history_version_restore.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#files/load/open_project.ts', () => ({ open_project: vi.fn() }));
vi.mock('#files/load/project_load_api.ts', () => ({
  decode_share_code: async () => 'url',
  fetch_project_json: vi.fn(),
}));

test('an older version does not take the place of another project that opens while it is fetched', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.mocked(fetch_project_json).mockImplementation(async () => close_project());
  await restore_history_version({ code: 'A' });
  expect(open_project).not.toHaveBeenCalled();
});
