import { expect, test } from 'vitest';
import { start_test_services } from '../testing.ts';

test.each([
  ['<?xml version="1.0"?>\n<svg xmlns="http://www.w3.org/2000/svg"><script/></svg>', 'a.svg', 'image/svg+xml'],
  ['<!doctype html><script>steal()</script>', 'a.html', 'application/octet-stream'],
  ['steal()', 'a.js', 'application/octet-stream'],
  ['GIF89a', 'a', 'image/gif'],
])('%s, sent as %s, is served as %s and cannot run', async (content, name, type) => {
  await using services = await start_test_services([]);
  const response = await fetch(await services.add_user().upload(content, name));
  expect(await response.text()).toBe(content);
  expect(Object.fromEntries(response.headers)).toMatchObject({
    'content-type': type,
    'content-security-policy': expect.stringMatching(/^sandbox;/),
    'x-content-type-options': 'nosniff',
  });
});

test.each([
  ['in UTF-16', Buffer.from('\uFEFF<svg xmlns="http://www.w3.org/2000/svg"/>', 'utf16le')],
  ['after a long licence', `<!--${' licence'.repeat(2000)}--><a:svg xmlns:a="http://www.w3.org/2000/svg"/>`],
])('a drawing %s is served as one', async (_, content) => {
  await using services = await start_test_services([]);
  const response = await fetch(await services.add_user().upload(content));
  expect(response.headers.get('content-type')).toBe('image/svg+xml');
});

test('the server names each file, and nobody replaces it or reaches beside the store', async () => {
  await using services = await start_test_services([]);
  const path = '/cdn/qi-niu/tokens/uploading?filePaths=../../services.db';
  expect((await fetch(services.url + path)).status).toBe(401);
  const [{ token, file_path }] = (await (await services.add_user().request('GET', path)).json()).tokens;
  expect(file_path).toMatch(/^files\/\w{36}\.db$/);
  const put = (text: string) =>
    fetch(`${services.url}/upload/putb64/-1/key/${btoa('../services.db')}`, {
      method: 'POST',
      headers: { authorization: `UpToken ${token}`, 'content-type': 'application/octet-stream' },
      body: btoa(text),
    });
  expect([(await put('first')).status, (await put('second')).status]).toEqual([200, 401]);
  expect(await (await fetch(`${services.url}/${file_path}`)).text()).toBe('first');
  expect((await fetch(`${services.url}/files/..%2fservices.db`)).status).toBe(404);
});

test.each<Record<string, string>>([{}, { range: 'bytes=100-' }])(
  'a document names files where they are now, and comes whole, also to whoever sends %o',
  async (headers) => {
    await using services = await start_test_services([]);
    const name = 'ab'.repeat(18);
    // Long enough to be read in pieces, which end within URLs.
    const document_with = (store: string) =>
      JSON.stringify([`http://10.0.0.5:24000/${name}`, ...Array(5000).fill(`${store}/files/${name}.png 花`)]);
    const url = await services.add_user().upload(document_with('http://10.0.0.5:24000'));
    const text = await (await fetch(url, { headers })).text();
    // The difference would be as long.
    expect(text === document_with(services.url)).toBe(true);
  },
);
