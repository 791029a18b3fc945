import { present_cdn_hosts } from '#app/config/cdn_hosts.ts';
import { map_values } from '#document/builders/map_values.ts';
import type { ProjectDocument } from '#document/project_document.ts';

type WithResources = Pick<ProjectDocument, 'audio'> & { theatre: Pick<ProjectDocument['theatre'], 'styles'> };

function to_present_host(url: string) {
  const [start = '', scheme, host = ''] = url.match(/^(https?:\/\/)([^/]+)(?=\/)/) ?? [];
  const present = present_cdn_hosts[host];
  return present ? scheme + present + url.slice(start.length) : url;
}

const with_present_host = <R extends { url: string; cdn_url: string }>(resource: R): R => ({
  ...resource,
  url: to_present_host(resource.url),
  cdn_url: to_present_host(resource.cdn_url),
});

/** Images and sounds of old projects lie on hosts that have other names now. */
export const rewrite_legacy_cdn_hosts = <D extends WithResources>(tpx: D): D => ({
  ...tpx,
  theatre: { ...tpx.theatre, styles: map_values(tpx.theatre.styles, with_present_host) },
  audio: map_values(tpx.audio, with_present_host),
});
