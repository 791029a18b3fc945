// @vitest-environment page
import { expect, onTestFinished, test, vi } from 'vitest';
import { open_url } from './navigation.ts';

vi.mock('#app/config/client_config.ts', () => ({ get_client_config: () => ({}) }));

test.each([
  ['https://a.example/page', ['https://a.example/page']],
  ['javascript:alert(1)', []],
  ['https://', []],
  ['', []],
])('of the URL %j this opens: %j', (url, opened) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  onTestFinished(() => open.mockRestore());
  // Safari has none before 18.
  vi.stubGlobal('URL', Object.assign(class extends URL {}, { parse: undefined }));
  open_url(url);
  expect(open.mock.calls.flat()).toEqual(opened);
});
