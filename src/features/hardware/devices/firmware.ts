import { md5 } from 'js-md5';
import { is_intel_hex } from './intel_hex.ts';

/** An entry of "config.json". Without its MD5 in `hash`, a file is never flashed. */
type FirmwareInfo = { version: string; name: string; hash?: string };

const FETCH_LIMIT = 20_000;

async function fetch_text(name: string, folder: string) {
  const response = await fetch(new URL(name, folder), { cache: 'no-store', signal: AbortSignal.timeout(FETCH_LIMIT) });
  if (!response.ok) throw new Error('network');
  return response.text();
}

export const fetchFirmwareInfo = (folder: string, hardware_type: string): Promise<FirmwareInfo | undefined> =>
  fetch_text('config.json', folder)
    .then((text) => JSON.parse(text)[hardware_type])
    .catch(() => undefined);

/** Nothing unless the file is there and is the one that was meant: anything else could ruin the board. */
export async function fetchFirmwareHexData(folder: string, { name, hash }: FirmwareInfo) {
  if (!hash) return undefined;
  const text = await fetch_text(name, folder).catch(() => '');
  return is_intel_hex(text) && md5(text) === hash.toLowerCase() ? text : undefined;
}
