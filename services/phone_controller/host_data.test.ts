import { Socket } from 'node:dgram';
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { networkInterfaces, tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { find_local_ip, find_wifi_name } from './host_data.ts';

vi.mock('node:os', { spy: true });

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

const adapter = (address: string) => [{ address, family: 'IPv4', internal: false }];

test.each([
  ['a virtual one first', { VirtualBox: adapter('192.168.56.1'), 'Wi-Fi': adapter('192.168.1.5') }, '192.168.1.5'],
  ['the one that Chinese Windows names', { VPN: adapter('192.168.1.5'), WLAN: adapter('10.0.0.7') }, '10.0.0.7'],
  ['none that leads further', { VirtualBox: adapter('192.168.56.1') }, '192.168.56.1'],
  ['none', {}, ''],
])('phones get the address of the right adapter: %s', async (_, adapters, ip) => {
  vi.mocked(networkInterfaces).mockReturnValueOnce(adapters as never);
  vi.spyOn(Socket.prototype, 'connect').mockImplementation(function (this: Socket) {
    queueMicrotask(() => this.emit('connect'));
  });
  vi.spyOn(Socket.prototype, 'address').mockReturnValue({ address: '192.168.1.5', family: 'IPv4', port: 9 });
  onTestFinished(() => void vi.restoreAllMocks());
  expect(await find_local_ip()).toBe(ip);
});
