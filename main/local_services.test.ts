import { expect, test, vi } from 'vitest';

const { dialog, open_at } = vi.hoisted(() => ({ dialog: { showMessageBox: vi.fn() }, open_at: { url: '' } }));
vi.mock('electron', () => ({ dialog, app: { getLocale: () => 'en' } }));
vi.mock('../services/claim_folder.ts', () => ({
  claim_folder: async () => open_at,
  data_folder: () => '',
  FolderInUse: class extends Error {},
}));

const { ensure_services } = await import('./local_services.ts');

test.each([
  ['http://127.0.0.1:24000', 'http://127.0.0.1:24000', 0],
  // Chromium takes no sign-in cookie from there.
  ['http://10.0.0.2:24000', 'http://127.0.0.1:0', 1],
])('beside services at %s the window uses %s', async (url, used, questions) => {
  open_at.url = url;
  expect(await ensure_services()).toBe(used);
  expect(dialog.showMessageBox).toHaveBeenCalledTimes(questions);
});
