import { sleep } from '#app/utils/sleep.ts';
import { compare_versions } from '#app/utils/versions.ts';
import { ask, listPorts, open_socket, type PortInfo, type SerialPortSocket, when_online } from './assistant_socket.ts';

export const MINIMUM_AGENT_VERSION = '1.2.0';
const SCAN_PAUSE = 500;
const VERSION_LIMIT = 1000;

/** The usable ports, or why none are listed. */
export type ScanResult = PortInfo[] | 'agent_not_found' | 'force_upgrade';

const getAgentVersion = (sps: SerialPortSocket) =>
  ask<string>(sps, ['check-version'], VERSION_LIMIT, (resolve) => ({ 'check-version-reply': resolve }));

/** A pre-release comes before its release. What is no version at all is too old. */
function is_too_old(version: string) {
  const [, release = '', pre_release] = String(version).match(/^v?([\d.]+)(-)?/) ?? [];
  const order = compare_versions(release, MINIMUM_AGENT_VERSION, { zero_extend: true }) ?? -1;
  return order < 0 || (order === 0 && pre_release !== undefined);
}

/** Nothing when the assistant is there but does not answer. */
async function scan(address: string): Promise<ScanResult | undefined> {
  const sps = open_socket(address, false);
  try {
    await when_online(sps);
    if (is_too_old(await getAgentVersion(sps))) return 'force_upgrade';
    // Only USB ports have a product id.
    return (await listPorts(sps)).filter(({ productId }) => productId);
  } catch {
    return sps.connected ? undefined : 'agent_not_found';
  } finally {
    sps.disconnect();
  }
}

/** Scans again and again, one scan at a time, until the result is called. */
export function start_scanning_serialport(address: string, on_result: (result: ScanResult) => void) {
  let is_stopped = false;
  void (async () => {
    while (!is_stopped) {
      const result = await scan(address);
      if (result && !is_stopped) on_result(result);
      await sleep(SCAN_PAUSE);
    }
  })();
  return () => {
    is_stopped = true;
  };
}
