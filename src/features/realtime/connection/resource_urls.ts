import type { JSONOpList } from 'ot-json1';
import type { ProjectDocument } from '#document/project_document.ts';

/** By id, for an image or a sound. */
export type ResourceUrls = Map<string, { url: string; cdn_url: string }>;

const resources_in = ({ theatre, audio }: ProjectDocument) => [
  ...Object.values(theatre.styles).map((record) => ({ record, path: ['theatre', 'styles', record.id] })),
  ...Object.values(audio).map((record) => ({ record, path: ['audio', record.id] })),
];

/** By id, with the URLs that they have: images and sounds that are new, or have been made again. */
export function new_resources(before: ProjectDocument, now: ProjectDocument) {
  const known = new Map(resources_in(before).map(({ record }) => [record.id, record]));
  const is_new = (record: { id: string; url: string }) =>
    known.get(record.id) !== record && (known.get(record.id)?.url !== record.url || !record.url);
  return new Map(resources_in(now).flatMap(({ record }) => (is_new(record) ? [[record.id, record.url]] : [])));
}

/** Writes URLs into the records for which they were made: a later drawing has its own. */
export const url_ops = (
  doc: ProjectDocument,
  urls: ResourceUrls,
  made_for: ReadonlyMap<string, string>,
): JSONOpList[] =>
  resources_in(doc).flatMap(({ path, record }) => {
    const added = urls.get(record.id);
    if (!added || made_for.get(record.id) !== record.url) return [];
    return Object.entries(added).map(([key, i]) => [...path, key, { ...(key in record && { r: true }), i }]);
  });
