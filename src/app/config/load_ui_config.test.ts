// @vitest-environment page
import { readFileSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { type ClientConfig, load_client_config } from './client_config.ts';
import { load_ui_config } from './load_ui_config.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['answers', 204, false, 'tavlon4_desktop_online'],
  ['answers otherwise', 200, false, 'tavlon4_desktop_offline'],
  ['does not answer', undefined, false, 'tavlon4_desktop_offline'],
  ['answers, but the user chose to open offline', 204, true, 'tavlon4_desktop_offline'],
])(
  'on the desktop, when the server %s, the mode is chosen after a moment',
  async (_name, status, use_offline_mode, mode) => {
    // The fake clock must be in place before loading starts, or the wait would run in real time.
    vi.useFakeTimers();
    const api = { host: 'https://api.example', port: '443' };
    // The first configuration stays for the whole file, so in later rows this call returns at
    // once.
    await load_client_config({ platform: 'tavlon4_desktop', api } as ClientConfig);
    const page = new DOMParser().parseFromString(readFileSync('index.html', 'utf8'), 'text/html');
    document.body.replaceChildren(...page.body.querySelectorAll('#text'));
    const answer = vi.fn(async (_url: string) => {
      if (!status) throw new TypeError('Failed to fetch');
      // Only 204 counts as online; a 200 leads to the offline variant just as a failed request
      // does.
      return { status };
    });
    vi.stubGlobal('fetch', answer);
    // This user agent makes the code take the desktop branch; without it there would be neither a
    // check nor a wait.
    vi.stubGlobal('navigator', { userAgent: 'electron_for_tavlon4/4.11.15' });
    vi.stubGlobal('use_offline_mode', use_offline_mode);
    const loaded = load_ui_config();
    // Later rows still hold the variant of the row before, so the test compares with this value
    // and not with undefined.
    const before = app_store.get_state().common_state.ui_cfg;
    // One millisecond short of the 1500 that the user has to choose, so nothing may have changed
    // yet.
    await vi.advanceTimersByTimeAsync(1499);
    expect(app_store.get_state().common_state.ui_cfg).toBe(before);
    expect(document.getElementById('offline-text')).not.toBeNull();
    await vi.advanceTimersByTimeAsync(1);
    await loaded;
    expect(answer.mock.lastCall?.[0]).toBe('https://api.example:443/tarsk/online/check');
    expect(app_store.get_state().common_state.ui_cfg?.mode).toBe(mode);
    expect(document.getElementById('offline-text')).toBeNull();
  },
);
