/** Where new actors come from. */

import { get_language_index } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { choose_files, IMAGE_FILES } from '#app/utils/choose_files.ts';
import { classify_project_files } from '#app/utils/files.ts';
import { make_upload_errors } from '#assets/images/upload_errors.ts';
import { add_actor_from_images } from '#document/entities/actors.ts';
import { is_still_there, selected_place } from '#document/entities/place.ts';
import { mascot_actor_data } from '#document/templates/mascot_actor_data.ts';
import { LibraryCategory } from '#features/materials/material_dialog_state.ts';
import { has_material_dialog, open_material_dialog } from '#features/materials/open_material_dialog.ts';
import { import_image_files } from '#files/import/import_image_files.ts';
import { open_package_files } from '#files/import/open_package_files.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { has_painter, paint_new_actor } from '../open_painter.ts';

export type AddWay = {
  text: string;
  data_report: string;
  /** An animation beside the page. */
  icon: string;
  is_offered: () => boolean;
  add: () => unknown;
};

function add_files(files: File[]) {
  const { tpx_file: project, tpxp_file: packages, non_tpx_files: others } = classify_project_files(files);
  const show_error = make_upload_errors(files.length, 'sprites');
  if (project) show_error('type_error');
  open_package_files(packages, () => show_error('file_error'));
  if (others.length > 0) import_image_files(others, undefined, show_error);
}

/** Something from the library, or the mascot when the library has nothing to give. */
async function add_random_material() {
  const place = selected_place();
  const has_added = await import('#features/materials/random_material.ts')
    .then((library) => library.add_random_sprite(place))
    .catch(() => false);
  if (has_added || !is_still_there(place.project)) return;
  app_store.dispatch(show_toast({ content: 'sprites/add_sprites_random/no_network' }));
  const { base64, name } = mascot_actor_data;
  await add_actor_from_images(base64, name[get_language_index()] ?? '', place.scene);
}

const ways: AddWay[] = [
  {
    text: 'sprites/add_sprites/material',
    data_report: '角色栏-素材库',
    icon: 'material_200225.json',
    is_offered: has_material_dialog,
    add: () => open_material_dialog(LibraryCategory.ACTOR, false),
  },
  {
    text: 'sprites/add_sprites/painter',
    data_report: '角色栏-画板',
    icon: 'painter_200226.json',
    is_offered: has_painter,
    add: paint_new_actor,
  },
  {
    text: 'sprites/add_sprites/random',
    data_report: '角色栏-随机添加',
    icon: 'random_200225.json',
    is_offered: has_material_dialog,
    add: add_random_material,
  },
  {
    text: 'sprites/add_sprites/upload',
    data_report: '角色栏-本地添加',
    icon: 'upload_200225.json',
    is_offered: () => app_store.get_state().common_state.ui_cfg?.upload.actor === true,
    add: () => choose_files(`${IMAGE_FILES},.tpxp,.tpxp4`, add_files),
  },
];

/** Those that this editor has. A running program ends before anything is added. */
export const get_add_ways = (): AddWay[] =>
  ways
    .filter(({ is_offered }) => is_offered())
    .map((way) => ({
      ...way,
      add: () => {
        stop_if_running();
        way.add();
      },
    }));
