import { expect, test, vi } from 'vitest';
import { add_style_url, get_style_url } from '#assets/resources/style_url_registry.ts';
import { forget_lost_uploads } from './lost_uploads.ts';

vi.mock('#app/config/client_config.ts', () => ({
  get_client_config: () => ({ uses_local_services: true }),
  get_api_origin: () => 'https://store',
}));

test('a URL that leads nowhere is forgotten for copies, too, made meanwhile or afterwards', async () => {
  vi.stubGlobal('fetch', async () => {
    add_style_url('copy', 'data:cat');
    return { ok: false };
  });
  add_style_url('cat', 'data:cat', 'https://store/files/lost');
  await forget_lost_uploads();
  add_style_url('later copy', 'data:cat');
  expect(['cat', 'copy', 'later copy'].filter((id) => get_style_url(id)?.cdn_url)).toEqual([]);
});
