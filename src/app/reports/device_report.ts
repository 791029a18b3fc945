import { v4 as new_id } from 'uuid';
import { page_storage } from '#app/utils/page_storage.ts';

const DEVICE_COOKIE = '__ca_uid_key__';
const DEVICE_HASH_KEY = '__ca_uuid_key__';
const COOKIE_SECONDS = 30 * 24 * 3600;
const HASH_SEED = 31;

type Connection = { effectiveType?: string };

export type DeviceReport = Record<string, string | number | undefined>;

function screen_resolution() {
  const is_apple = /iPad|iPhone|iPod/.test(navigator.userAgent);
  const ratio = is_apple ? window.devicePixelRatio : 1;
  const sides = [screen.width, screen.height].map((side) => Math.round(side * ratio));
  if (Math.abs(window.orientation ?? 0) === 90) sides.reverse();
  return sides.includes(0) ? undefined : sides.join('x');
}

/** The same id for all of the maker's pages that this browser opens. */
function device_id(cookie_domain: string) {
  const known = document.cookie.match(new RegExp(`(?:^|; )${DEVICE_COOKIE}=([^;]+)`))?.[1];
  const id = known ?? new_id();
  const domain = location.hostname.endsWith(cookie_domain) ? `; domain=${cookie_domain}` : '';
  // biome-ignore lint/suspicious/noDocumentCookie: pages without https have no other way
  if (!known) document.cookie = `${DEVICE_COOKIE}=${id}; path=/; max-age=${COOKIE_SECONDS}${domain}`;
  return id;
}

export function read_device(cookie_domain: string): DeviceReport {
  const { connection } = navigator as { connection?: Connection };
  return {
    resolution: screen_resolution(),
    ua: navigator.userAgent,
    platform: navigator.platform,
    net: connection?.effectiveType,
    cpu: navigator.hardwareConcurrency,
    density: window.devicePixelRatio,
    process_id: new_id(),
    uid: device_id(cookie_domain),
    la: navigator.language,
  };
}

async function hash_device(ip: string) {
  const { murmurX64Hash128 } = await import('@fingerprintjs/fingerprintjs');
  return murmurX64Hash128(ip, HASH_SEED).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

let network: Promise<DeviceReport> | undefined;

/** The public IP address, and a lasting hash made of the first one seen. Nothing when the look-up fails. */
export function read_network(ip_lookup: string) {
  network ??= fetch(ip_lookup)
    .then(async (response) => {
      const ip = (await response.text()).trim();
      if (!response.ok || !/^[\da-f.:]+$/i.test(ip)) return {};
      const uuid = page_storage.get(DEVICE_HASH_KEY) ?? (await hash_device(ip));
      page_storage.set(DEVICE_HASH_KEY, uuid);
      return { ip, uuid };
    })
    .catch(() => ({}));
  return network;
}
