/** An editor without a page: its flows of files, and a desktop window with files in memory. For tests in happy-dom. */

import { createIntl } from 'react-intl';
import { vi } from 'vitest';
import { load_client_config } from '#app/config/client_config.ts';
import { ui_config_variants } from '#app/config/ui_config_variants.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { init_ui_config } from '#app/store/common_state.ts';
import { install_toolbox } from '#blocks/toolbox/toolbox_feature.ts';
import { install_document } from '#document/document_feature.ts';
import { images_can_load } from '#document/testing/page_images.ts';
import { entity_sagas } from '#document/theatre/entity_sagas.ts';
import tavlon from '#locales/en_US/tavlon.json';
import { loader_sagas } from '../load/loader_sagas.ts';
import { project_load_sagas } from '../load/project_load_sagas.ts';

/** The files of this computer, by path. */
export const files = new Map<string, string>();
/** Where the user wants to save; nothing when the dialog is cancelled. */
export const save_dialog = vi.fn((_name: string): string | undefined => undefined);

let remembered = '';
/** As this editor has read or written them last, and as a project has had them. */
const [seen, known] = [new Map<string, string>(), new Map<string, string | undefined>()];
const write = (path: string, text: string) => {
  files.set(path, text);
  seen.set(path, text);
};
const read = (path: string) => {
  const text = files.get(path);
  if (text === undefined) throw new Error('EISDIR: illegal operation on a directory, read');
  seen.set(path, text);
  return text;
};

export async function start_offline_desktop() {
  await load_client_config({ type: 1, api: { pid: 'code' }, sample_project: { pid: 'sample' } } as never);
  set_intl(createIntl({ locale: 'en', messages: tavlon }));
  images_can_load();
  vi.stubGlobal('navigator', { userAgent: 'electron_for_tavlon4', onLine: false });
  vi.stubGlobal('FS', {
    set_path(path: string) {
      remembered = path;
      known.set(path, seen.get(path));
    },
    get_path: () => remembered,
    clear_path() {
      remembered = '';
    },
    exists: (path: string) => files.has(path),
    write_file: write,
    has_changed: (path: string) => files.get(path) !== known.get(path),
    get_file_name: () => remembered.split('/').at(-1),
    read_file: read,
  });
  const download = async ({ name, content }: { name: string; content: string }) => {
    const filePath = save_dialog(name);
    if (filePath) write(filePath, content);
    return { canceled: !filePath, filePath };
  };
  vi.stubGlobal('desktop_shell', {
    ipc_renderer: { invoke: (_channel: string, file: never) => download(file) } as never,
    get_file_path: (file: File) => `/${file.name}`,
  });
  install_document();
  install_toolbox();
  app_store.dispatch(init_ui_config(ui_config_variants.tavlon4_desktop_offline as never));
  entity_sagas();
  loader_sagas();
  project_load_sagas();
}
