/** What a signed-in user does with the services at `url`, without the editor. */
export function test_user(url: string, cookie: string) {
  const headers = { cookie };
  // Without a connection of its own a request could come just as the services close the last one's.
  const apart = { ...headers, connection: 'close' };
  /** `body` goes as JSON. */
  const request = (method: string, path: string, body?: unknown) =>
    fetch(url + path, {
      method,
      headers: { ...apart, 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });

  async function ask(method: string, path: string, body?: unknown) {
    const response = await request(method, path, body);
    if (!response.ok) throw new Error(`${path}: ${await response.text()}`);
    return response.json();
  }

  /** Gives the file's URL. */
  async function upload(content: BlobPart, name = 'file') {
    const [{ token, file_path }] = (await ask('GET', `/cdn/qi-niu/tokens/uploading?filePaths=${name}`)).tokens;
    const body = new FormData();
    body.set('token', token);
    body.set('file', new Blob([content]));
    const response = await fetch(`${url}/upload`, { method: 'POST', headers: apart, body });
    if (!response.ok) throw new Error(`The upload was refused: ${response.status}`);
    return `${url}/${file_path}`;
  }

  /** Gives the work's id. */
  async function save_work(fields: Record<string, unknown>): Promise<number> {
    const work = { name: 'Work', orientation: 1, version: '4.11.15', work_source_label: 1, save_type: 1 };
    const work_url = fields.work_url ?? (await upload('{}'));
    return (await ask('POST', '/tavlon/r2/work', { ...work, work_url, ...fields })).id;
  }

  async function publish_work(id: number, fields: Record<string, unknown> = {}) {
    const file = await upload('{}');
    const texts = { name: 'Work', description: '', operation: '', labels: [], user_labels: [] };
    const release = { ...texts, fork_enable: 0, if_default_cover: 1, cover_url: file, tpxc_url: file, work_url: file };
    await ask('PUT', `/tavlon/r2/work/${id}/publish`, { ...release, ...fields });
  }

  return { headers, request, upload, save_work, publish_work };
}
