// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { close_project } from '#document/project_info.ts';
import { leave_coll_work } from './coll_http_api.ts';
import { exit_coll_work } from './coll_work.ts';
import { open_new_project } from './session/coll_dialogs.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('./coll_http_api.ts', () => ({ leave_coll_work: vi.fn(async () => {}) }));
vi.mock('./session/coll_dialogs.ts', () => ({ open_new_project: vi.fn() }));
vi.mock('./session/editor_page.ts', () => ({}));
vi.mock('./session/members.ts', () => ({}));

test('whoever has left a work gets a new project, unless they have opened another one meanwhile', async () => {
  await exit_coll_work('1');
  expect(open_new_project).toHaveBeenCalledOnce();
  vi.mocked(leave_coll_work).mockImplementationOnce(async () => close_project() as never);
  await exit_coll_work('1');
  expect(open_new_project).toHaveBeenCalledOnce();
});
