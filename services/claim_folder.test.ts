import { once } from 'node:events';
import fs, { mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { hostname, tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { create_session, SESSION_COOKIE } from './accounts/sessions.ts';
import { type Claim, claim_folder, release_folder } from './claim_folder.ts';
import { url_of } from './port.ts';
import { remove_folder } from './remove_folder.ts';
import { start_services } from './server.ts';
import { test_user } from './test_user.ts';

function create_folder(files: Record<string, string> = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'data-'));
  onTestFinished(() => remove_folder(folder));
  for (const [name, text] of Object.entries(files)) writeFileSync(join(folder, name), text);
  return folder;
}

async function claim(folder: string): Promise<Claim> {
  const claimed = await claim_folder(folder);
  if ('url' in claimed) throw new Error('The folder is taken.');
  return claimed;
}

async function start(folder: string) {
  const claimed = await claim(folder);
  const services = start_services(claimed.server, { folder, pages: ['resources'] });
  const close = async () => {
    await services.close();
    claimed.lock.release();
  };
  return { ...services, close };
}

test('a folder in which nothing can be written is named', async () => {
  const folder = join(create_folder({ file: '' }), 'file', 'data');
  await expect(claim_folder(folder)).rejects.toThrow(`${folder}, but cannot write there`);
});

test('a second start waits for the first and finds it, whatever the port file says by then', async () => {
  const folder = create_folder();
  const { server, lock } = await claim(folder);
  writeFileSync(join(folder, 'port'), '1024');
  const second = claim_folder(folder);
  await once(server, 'request');
  const services = start_services(server, { folder, pages: [] });
  expect(await second).toEqual({ url: services.url });
  const other_path = join(create_folder(), 'link');
  symlinkSync(folder, other_path, 'junction');
  expect(await claim_folder(other_path)).toEqual({ url: services.url });

  await services.close();
  // Held on another computer, which has the same name; and here somebody else's services are at that URL.
  const others = await start(create_folder());
  writeFileSync(join(folder, 'open_at.json'), JSON.stringify({ url: others.url, computer: hostname() }));
  await expect(claim_folder(folder)).rejects.toThrow(hostname());
  await others.close();
  lock.release();
  await release_folder(await claim(folder));
});

test('nobody is asked at an address in a network that the computer has left', async () => {
  const folder = create_folder();
  const { server, lock } = await claim(folder);
  writeFileSync(join(folder, 'open_at.json'), JSON.stringify({ url: 'http://192.0.2.1:24000', computer: hostname() }));
  using ask = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('Silence.'));
  const second = claim(folder);
  await release_folder({ server, lock });
  await release_folder(await second);
  expect(ask).not.toHaveBeenCalled();
});

test('two people on one computer have services of their own, and their works follow to each new port', async () => {
  const [anna, ben] = [create_folder(), create_folder()];
  const before = await start(ben);
  const { lastInsertRowid } = before.db.run(`insert into users(phone_number, nickname) values('13812345678', 'Ben')`);
  const cookie = `${SESSION_COOKIE}=${create_session(before.db, Number(lastInsertRowid))}`;
  const earlier = test_user(before.url, cookie);
  const image = await earlier.upload('GIF89a');
  const id = await earlier.save_work({ work_url: await earlier.upload(JSON.stringify({ image })) });
  await before.close();

  // She has got his port, as when both wrote the same one into their files.
  writeFileSync(join(anna, 'port'), new URL(before.url).port);
  const hers = await start(anna);
  expect(hers.url).toBe(before.url);
  const his = await start(ben);
  expect(his.url).not.toBe(hers.url);

  const read = async (url: string) => (await test_user('', cookie).request('GET', url)).text();
  async function expect_work_at(url: string) {
    const { source_urls } = JSON.parse(await read(`${url}/tavlon/work/ide/load/${id}`));
    const saved = JSON.parse(await read(source_urls[0]));
    expect(saved.image.startsWith(url)).toBe(true);
    expect(await read(saved.image)).toBe('GIF89a');
  }
  await expect_work_at(his.url);

  await Promise.all([hers.close(), his.close()]);
  const again = await start(ben);
  expect(again.url).toBe(his.url);
  await again.close();

  writeFileSync(join(ben, 'port'), String(Number(new URL(his.url).port) + 1));
  const third = await start(ben);
  expect(third.url).not.toBe(his.url);
  await expect_work_at(third.url);
  await third.close();
});

test('damaged files keep nobody out, and stay for whoever can read them', async () => {
  const folder = create_folder({ port: '', lock: 'no lock', 'services.db': 'no database', 'open_at.json': '{' });
  const services = await start(folder);
  expect((await fetch(`${services.url}/tarsk/online/check`)).status).toBe(204);
  expect(readFileSync(services.damaged_file ?? '', 'utf8')).toBe('no database');
  const config = await (await fetch(`${services.url}/client_config.json`)).json();
  expect(config.damaged_file).toBe(basename(services.damaged_file ?? ''));
  await services.close();
  const next = await start(folder);
  expect(next.damaged_file).toBeUndefined();
  await next.close();
});

test('a virus scanner that reads each file before it can be renamed spoils no start, no rescue and no upload', async () => {
  const read = new Set<string>();
  const scan = (path: unknown) => {
    if (read.has(String(path))) return;
    read.add(String(path));
    throw Object.assign(new Error('EBUSY'), { code: 'EBUSY' });
  };
  const { renameSync, promises } = fs;
  const { rename } = promises;
  vi.spyOn(fs, 'renameSync').mockImplementation((from, to) => {
    scan(from);
    renameSync(from, to);
  });
  vi.spyOn(promises, 'rename').mockImplementation(async (from, to) => {
    scan(from);
    await rename(from, to);
  });
  syncBuiltinESMExports();
  onTestFinished(() => {
    vi.restoreAllMocks();
    syncBuiltinESMExports();
  });
  const services = await start(create_folder({ 'services.db': 'no database' }));
  onTestFinished(services.close);
  services.db.run(`insert into users(phone_number, nickname) values('13812345678', 'Ben')`);
  const user = test_user(services.url, `${SESSION_COOKIE}=${create_session(services.db, 1)}`);
  expect(await (await fetch(await user.upload('saved'))).text()).toBe('saved');
});

test('a start that cannot write leaves the folder and its port to the next one', async () => {
  const folder = create_folder();
  const { server, lock } = await claim(folder);
  const url = url_of(server);
  await release_folder({ server, lock });
  const holder = join(folder, 'open_at.json');
  rmSync(holder);
  mkdirSync(holder);
  await expect(claim(folder)).rejects.toThrow('EISDIR');
  rmSync(holder, { recursive: true });
  const next = await claim(folder);
  expect(url_of(next.server)).toBe(url);
  await release_folder(next);
});
