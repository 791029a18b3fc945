import { present_cdn_hosts } from '#app/config/cdn_hosts.ts';
import { map_values } from '#document/builders/map_values.ts';
import type { ProjectDocument } from '#document/project_document.ts';

type WithResources = Pick<ProjectDocument, 'audio'> & { theatre: Pick<ProjectDocument['theatre'], 'styles'> };

function with_present_host<R extends { cdn_url: string }>(resource: R): R {
  const [start = '', scheme, host = ''] = resource.cdn_url.match(/^(https?:\/\/)([^/]+)(?=\/)/) ?? [];
  const present = present_cdn_hosts[host];
  return present ? { ...resource, cdn_url: scheme + present + resource.cdn_url.slice(start.length) } : resource;
}

/** Images and sounds of old projects lie on hosts that have other names now. */
export const rewrite_legacy_cdn_hosts = <D extends WithResources>(tpx: D): D => ({
  ...tpx,
  theatre: { ...tpx.theatre, styles: map_values(tpx.theatre.styles, with_present_host) },
  audio: map_values(tpx.audio, with_present_host),
});
