import { is_data_url } from '#app/utils/urls.ts';
import { map_values } from '../builders/map_values.ts';
import type { ProjectDocument } from '../project_document.ts';

type Resource = { url: string; base64_url?: string };

const without_data = <R extends Resource>(resource: R): R =>
  resource.base64_url || is_data_url(resource.url ?? '')
    ? {
        ...resource,
        ...(resource.base64_url && { base64_url: '' }),
        url: is_data_url(resource.url ?? '') ? '' : resource.url,
      }
    : resource;

/** The document without images and sounds: the resource registries hold their data. Other branches are shared. */
export function without_resource_data(doc: ProjectDocument): ProjectDocument {
  return {
    ...doc,
    theatre: { ...doc.theatre, styles: map_values(doc.theatre.styles, without_data) },
    audio: map_values(doc.audio, without_data),
  };
}
