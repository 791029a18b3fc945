import { toBuffer } from 'qrcode';
import { expect, test, vi } from 'vitest';
import { test_user } from '../test_user.ts';
import { start_test_services } from '../testing.ts';

const API = '/public-api/baidu-openapi';

test('what this machine cannot answer is refused, and nothing is made up', async () => {
  await using services = await start_test_services([]);
  const [user, stranger] = [services.add_user(), test_user(services.url, '')];
  // No voice can be found.
  vi.stubEnv('PATH', '');
  const cases = [
    [user, '/tavlon/work/translate', { q: 'hello', from: 'auto', to: 'zh' }, 'E_NOT_IMPLEMENTED'],
    [user, `${API}/tts/asr`, { speech: 'AAAA' }, 'E_NOT_IMPLEMENTED'],
    [user, `${API}/text2audio`, { tex: 'hello' }, 'E_NOT_IMPLEMENTED'],
    // Whoever is at this computer needs no account for its voice.
    [stranger, `${API}/text2audio`, { tex: 'hello' }, 'E_NOT_IMPLEMENTED'],
    [stranger, `${API}/face_detect`, { image_url: '' }, '40000003'],
    [user, `${API}/face_detect`, { image_url: `${services.url}/files/../tavlon.db` }, 'E_INVALID_INPUT'],
    [user, `${API}/face_detect`, { image_url: await user.upload('no image') }, 'E_INVALID_INPUT'],
  ] as const;
  for (const [who, path, body, error_code] of cases)
    expect(await (await who.request('POST', path, body)).json(), path).toEqual({ error_code });
  vi.unstubAllEnvs();
});

test('the face models load, and find no face where there is none', async () => {
  await using services = await start_test_services([]);
  const user = services.add_user();
  const image_url = await user.upload(new Uint8Array(await toBuffer('no face', { width: 256 })));
  expect(await (await user.request('POST', `${API}/face_detect`, { image_url })).json()).toEqual({ result: null });
});
