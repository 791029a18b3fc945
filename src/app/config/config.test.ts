/*
 * Checks which versions count as newer, and which URLs have a backup host.
 */
import { expect, test } from 'vitest';
import { is_cdn_url, to_backup_url } from './cdn_hosts.ts';
import { is_newer_version } from './updates.ts';

// '3.9.9' fails for its major below 4 and '4.11' for its missing third part, though both are the
// higher number.
test.each([
  ['4.12.0', '4.11.15', true],
  ['4.11.15', '4.11.15', false],
  ['4.9.20', '4.10.0', false],
  ['3.9.9', '3.0.0', false],
  ['4.11', '4.10.0', false],
])('version %s is newer than %s: %s', (a, b, newer) => {
  expect(is_newer_version(a, b)).toBe(newer);
});

test.each([
  ['http://ocean.tavlon.example/a/b.png?x=1', 'https://ocean-backup.tavlon.example/a/b.png?x=1'],
  ['https://ocean-backup.tavlon.example/a.png', undefined],
  ['https://ocean.tavlon.example.other.example/a.png', undefined],
])('%s has the backup %s', (url, backup) => {
  expect([is_cdn_url(url), to_backup_url(url)]).toEqual([Boolean(backup), backup ?? url]);
});
