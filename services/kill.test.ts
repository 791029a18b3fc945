import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { create_account_tables, create_session, SESSION_COOKIE } from './accounts/sessions.ts';
import { open_database } from './open_database.ts';
import { remove_folder } from './remove_folder.ts';
import { test_user } from './test_user.ts';

const PROGRAM = `
  const { claim_folder } = await import('./services/claim_folder.ts');
  const { start_services } = await import('./services/server.ts');
  const folder = process.argv[1];
  const { server } = await claim_folder(folder);
  console.log(start_services(server, { folder, pages: [] }).url);`;

test('services that are killed among saves come back with the session and the last acknowledged version', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'data-'));
  onTestFinished(() => remove_folder(folder));
  const { db } = open_database(folder);
  create_account_tables(db);
  db.run(`insert into users(phone_number, nickname) values('13812345678', 'Child')`);
  const cookie = `${SESSION_COOKIE}=${create_session(db, 1)}`;
  db.close();

  let work_id: number | undefined;
  let acknowledged = 0;
  for (const kill_after of [0, 5, 15]) {
    const services = spawn(process.execPath, ['--import', 'tsx', '--input-type=module', '-e', PROGRAM, folder]);
    const exited = once(services, 'exit');
    onTestFinished(() => void services.kill('SIGKILL'));
    const url = String(await once(services.stdout, 'data')).trim();
    const user = test_user(url, cookie);
    if (work_id) {
      const { source_urls } = await (await user.request('GET', `/tavlon/work/ide/load/${work_id}`)).json();
      const { version } = await (await user.request('GET', new URL(source_urls[0]).pathname)).json();
      expect([acknowledged, acknowledged + 1]).toContain(version);
    }
    const save = async () => {
      const work_url = await user.upload(JSON.stringify({ version: acknowledged + 1 }));
      work_id = await user.save_work({ work_id, work_url });
      acknowledged += 1;
    };
    await save();
    setTimeout(() => services.kill('SIGKILL'), kill_after);
    await expect(async () => {
      for (;;) await save();
    }).rejects.toThrow();
    await exited;
  }
});
