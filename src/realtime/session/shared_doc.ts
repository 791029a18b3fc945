import { app_store } from '#app/store/app_store.ts';
import { get_audio_url } from '#assets/resources/audio_url_registry.ts';
import { get_style_url } from '#assets/resources/style_url_registry.ts';
import { map_values } from '#document/builders/map_values.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { get_current_tpx_version } from '#document/project_info.ts';
import { saved_part } from '#document/saved_parts.ts';

/** Styles and sounds take the URL under which their data was uploaded: co-editors have nothing else. */
function restore_doc_cdn_urls(doc: ProjectDocument): ProjectDocument {
  const styles = map_values(doc.theatre.styles, (style) => {
    const cdn_url = get_style_url(style.id)?.cdn_url;
    return cdn_url ? { ...style, url: cdn_url, cdn_url } : style;
  });
  const audio = map_values(doc.audio, (sound) => ({
    ...sound,
    cdn_url: get_audio_url(sound.id)?.cdn_url || sound.cdn_url,
  }));
  return { ...doc, theatre: { ...doc.theatre, styles }, audio };
}

/** The open project as co-editors are to get it, with what features keep beside the document. */
export function doc_to_share(): ProjectDocument {
  const doc: ProjectDocument = {
    ...restore_doc_cdn_urls(open_document()),
    version: get_current_tpx_version(),
    project_name: app_store.get_state().project_state.work_name,
    hidden_toolbox: saved_part('hidden_toolbox'),
    toolbox_order: saved_part('toolbox_order'),
    last_toolbox_order: saved_part('last_toolbox_order'),
    device_widget_type: saved_part('device_widget_type'),
    matrix: saved_part('matrix'),
    models: saved_part('models'),
    extra: { current_drag: '', current_toolbox: '', user_state: {} },
  };
  // As it arrives: a key without a value would be here and not there.
  return JSON.parse(JSON.stringify(doc));
}
