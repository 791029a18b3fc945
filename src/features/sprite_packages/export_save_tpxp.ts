import { get_client_config } from '#app/config/client_config.ts';
import { get_ipc_renderer, is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast, type ToastPayload } from '#app/store/toast_state.ts';
import { download_json_file } from '#app/utils/files.ts';
import { is_loopback_url, is_url } from '#app/utils/urls.ts';
import { all_procedure_calls_defined, generate_tpxp } from '#document/builders/generate_tpxp.ts';
import { names_left_behind, tell_left_behind } from '#document/builders/left_behind.ts';
import { map_values } from '#document/builders/map_values.ts';
import { with_resource_data } from '#files/save/saved_resources.ts';

const tell = (toast: ToastPayload) => void app_store.dispatch(show_toast(toast));

/** What the local services store is out of a friend's reach. */
const is_public = (url: string) => is_url(url) && !is_loopback_url(url) && !get_client_config().uses_local_services;

/** The URL where anyone can fetch the resource, else its data. */
const portable_url = ({ url, cdn_url }: { url: string; cdn_url: string }) => (is_public(cdn_url) ? cdn_url : url);

async function write_package(entity_id: string) {
  const built = generate_tpxp(entity_id);
  const { name, block_data_json } = built.theatre.entity;
  if (!all_procedure_calls_defined(block_data_json)) return tell({ content: 'procedure_def_no_find', type: 'error' });

  const left_behind = names_left_behind(built);
  const tpxp = await with_resource_data(built);
  const styles = map_values(tpxp.theatre.styles, (style) => {
    const url = portable_url(style);
    return { ...style, url, cdn_url: url };
  });
  const audio = map_values(tpxp.audio, (sound) => ({ ...sound, url: portable_url(sound), cdn_url: '' }));
  const silent = Object.values(audio).find(({ url }) => !url);
  if (silent) return tell({ content: 'package/sound_missing', content_value: { name: silent.name }, type: 'error' });

  const content = JSON.stringify({ ...tpxp, theatre: { ...tpxp.theatre, styles }, audio });
  if (is_desktop_app()) {
    const answer = await get_ipc_renderer()?.invoke('download', { name, content });
    if (answer?.canceled) return;
  } else if (!download_json_file(`${name}.tpxp4`, content)) return tell({ content: 'browser_not_support' });
  tell_left_behind(left_behind);
}

/** Saves an actor as a package file, or says why not. */
export async function export_save_tpxp(entity_id: string) {
  try {
    await write_package(entity_id);
  } catch (error) {
    console.error('The actor could not be exported', error);
    tell({ content: 'package/export_failed', type: 'error' });
  }
}
