import { execFile } from 'node:child_process';
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { networkInterfaces } from 'node:os';
import { promisify } from 'node:util';

const LOOKUP_LIMIT = 2000;

/** The program that names the joined Wi-Fi network, and the name's place in its output. */
const WIFI_LOOKUPS: Partial<Record<NodeJS.Platform, [program: string, args: string[], name: RegExp]>> = {
  win32: ['netsh', ['wlan', 'show', 'interfaces'], /^\s*SSID\s*: (.+?)\r?$/m],
  darwin: ['networksetup', ['-getairportnetwork', 'en0'], /Network: (.+)$/m],
  linux: ['nmcli', ['-t', '-e', 'no', '-f', 'in-use,ssid', 'device', 'wifi', 'list', '--rescan', 'no'], /^\*:(.+)$/m],
};

/** Chinese Windows writes its own encoding. */
function decode(output: Buffer) {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(output);
  } catch {
    return new TextDecoder('gb18030').decode(output);
  }
}

/** Empty on a wired network, and where the system doesn't tell. */
export async function find_wifi_name() {
  const lookup = WIFI_LOOKUPS[process.platform];
  if (!lookup) return '';
  const [program, args, name] = lookup;
  try {
    const options = { timeout: LOOKUP_LIMIT, windowsHide: true, encoding: 'buffer' } as const;
    const { stdout } = await promisify(execFile)(program, args, options);
    return name.exec(decode(stdout))?.[1] ?? '';
  } catch (error) {
    const is_missing = (error as NodeJS.ErrnoException).code === 'ENOENT';
    if (!is_missing) console.warn(`The Wi-Fi network's name is not known: ${(error as Error).message.trim()}`);
    return '';
  }
}

/** The address of the adapter that leads to other machines; nothing without one. */
async function find_routed_ip() {
  const socket = createSocket('udp4');
  try {
    // Sends nothing, but the system chooses the adapter.
    socket.connect(9, '192.0.2.1');
    await once(socket, 'connect');
    return socket.address().address;
  } catch {
    return undefined;
  } finally {
    socket.close();
  }
}

/** This machine's address in the local network; empty without one. */
export async function find_local_ip() {
  const { WLAN, ...others } = networkInterfaces();
  const external = (WLAN ?? Object.values(others).flat()).filter((one) => one?.family === 'IPv4' && !one.internal);
  const addresses = external.map((one) => one?.address);
  const routed = await find_routed_ip();
  // The first may belong to a virtual machine, which no phone reaches.
  return addresses.find((address) => address === routed) ?? addresses[0] ?? '';
}
