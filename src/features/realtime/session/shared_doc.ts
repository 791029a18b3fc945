import { app_store } from '#app/store/app_store.ts';
import { map_values } from '#document/builders/map_values.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { get_current_tpx_version } from '#document/project_info.ts';
import { saved_part } from '#document/saved_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { collect_save_resources, upload_save_resources } from '#features/cloud/save/cloud_save_steps.ts';
import { without_marking } from '#files/save/saved_mark.ts';
import type { ResourceUrls } from '../connection/resource_urls.ts';

/** Gives every image and sound a URL: co-editors have nothing else. */
export async function upload_resources(): Promise<ResourceUrls> {
  const { theatre, audio } = open_document();
  const records = structuredClone({ theatre: { styles: theatre.styles }, audio });
  await upload_save_resources(records, collect_save_resources(records));
  const all = [...Object.values(records.theatre.styles), ...Object.values(records.audio)];
  return new Map(all.map(({ id, url, cdn_url }) => [id, { url, cdn_url }]));
}

/** Writes URLs into the open document, as it is by now. No effect follows: this editor has the images and sounds. */
export function set_resource_urls(urls: ResourceUrls) {
  const doc = open_document();
  const with_url = <R extends { id: string }>(record: R): R => ({ ...record, ...urls.get(record.id) });
  const { theatre, audio } = doc;
  without_marking(() =>
    project_doc_adapter.setDoc({
      ...doc,
      theatre: { ...theatre, styles: map_values(theatre.styles, with_url) },
      audio: map_values(audio, with_url),
    }),
  );
}

/** Brings the open document into the form that co-editors get, with what features keep beside it. */
export const make_shareable = () => without_marking(() => project_doc_adapter.setDoc(doc_to_share()));

function doc_to_share(): ProjectDocument {
  const doc: ProjectDocument = {
    ...open_document(),
    version: get_current_tpx_version(),
    project_name: app_store.get_state().project_state.work_name,
    toolbox_order: saved_part('toolbox_order'),
    last_toolbox_order: saved_part('last_toolbox_order'),
    device_widget_type: saved_part('device_widget_type'),
    matrix: saved_part('matrix'),
    models: saved_part('models'),
    extra: { current_drag: '', current_toolbox: '', user_state: {} },
  };
  // As it arrives: a key without a value would be here and not there.
  const copy: ProjectDocument = JSON.parse(JSON.stringify(doc));
  collect_save_resources(copy);
  return copy;
}
