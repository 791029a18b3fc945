/** The hosts of the content-delivery store, each with the one that serves the same files when it fails. */
const cdn_hosts: [host: string, backup: string][] = [
  ['static.tavlon.example', 'https://static-backup.tavlon.example/'],
  ['ocean.tavlon.example', 'https://ocean-backup.tavlon.example/'],
  ['dev-static.tavlon.example', 'https://dev-static-backup.tavlon.example/'],
  ['dev-ocean.tavlon.example', 'https://dev-ocean-backup.tavlon.example/'],
  ['static.velmora.example', 'https://static.velmora.example/'],
];

function split_cdn_url(url: string) {
  const [, host, path = ''] = url.match(/^https?:\/\/([^/?#]+)\/?(.*)$/s) ?? [];
  const backup = cdn_hosts.find(([primary]) => primary === host)?.[1];
  return backup && { backup, path };
}

export const is_cdn_url = (url: string) => Boolean(split_cdn_url(url));

/** The URL of the same file on the backup host; any other URL as it is. */
export function to_backup_url(url: string) {
  const found = split_cdn_url(url);
  return found ? found.backup + found.path : url;
}

/** Former name of a host -> its present one. */
export const present_cdn_hosts: Record<string, string | undefined> = {
  'static-old.tavlon.example': 'static.tavlon.example',
  'ocean-old.tavlon.example': 'ocean.tavlon.example',
  'static.velmora-old.example': 'static.velmora.example',
};
