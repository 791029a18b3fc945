/** The hosts of the content-delivery store, each with the one that serves the same files when it fails. */
const cdn_hosts: [host: string, backup: string][] = [
  ['static.tavlon.example', 'https://static-backup.tavlon.example/'],
  ['ocean.tavlon.example', 'https://ocean-backup.tavlon.example/'],
  ['dev-static.tavlon.example', 'https://dev-static-backup.tavlon.example/'],
  ['dev-ocean.tavlon.example', 'https://dev-ocean-backup.tavlon.example/'],
  ['static.velmora.example', 'https://static.velmora.example/'],
];

function split_cdn_url(address: string) {
  const [, host, path = ''] = address.match(/^https?:\/\/([^/?#]+)\/?(.*)$/s) ?? [];
  const backup = cdn_hosts.find(([primary]) => primary === host)?.[1];
  return backup && { backup, path };
}

export const is_cdn_url = (address: string) => Boolean(split_cdn_url(address));

/** The address of the same file on the backup host; any other address as it is. */
export function to_backup_url(address: string) {
  const found = split_cdn_url(address);
  return found ? found.backup + found.path : address;
}

/** Former name of a host -> its present one. */
export const present_cdn_hosts: Record<string, string | undefined> = {
  'static-old.tavlon.example': 'static.tavlon.example',
  'ocean-old.tavlon.example': 'ocean.tavlon.example',
  'static.velmora-old.example': 'static.velmora.example',
};
