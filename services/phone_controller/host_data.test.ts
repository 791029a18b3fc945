import { chmodSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { find_wifi_name } from './host_data.ts';

test.skipIf(process.platform === 'win32').each([
  ['UTF-8', Buffer.from('客厅')],
  ['the encoding of Chinese Windows', Buffer.from([0xbf, 0xcd, 0xcc, 0xfc])],
])('a Chinese Wi-Fi name is read in %s', async (_, name) => {
  const folder = mkdtempSync(join(tmpdir(), 'wifi-'));
  onTestFinished(() => {
    rmSync(folder, { recursive: true });
    vi.unstubAllEnvs();
    vi.unstubAllGlobals();
  });
  const text = Buffer.concat([
    Buffer.from('    State : connected\r\n    SSID                   : '),
    name,
    Buffer.from('\r\n'),
  ]);
  writeFileSync(join(folder, 'answer'), text);
  writeFileSync(join(folder, 'netsh'), `#!/bin/sh\n/bin/cat '${folder}/answer'\n`);
  chmodSync(join(folder, 'netsh'), 0o755);
  vi.stubEnv('PATH', folder);
  vi.stubGlobal('process', Object.create(process, { platform: { value: 'win32' } }));
  expect(await find_wifi_name()).toBe('客厅');
});
