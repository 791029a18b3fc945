/** What the style panel does with the styles of an actor or scene. */
import { v4 as new_id } from 'uuid';
import { app_store } from '#app/store/app_store.ts';
import { choose_files, IMAGE_FILES } from '#app/utils/choose_files.ts';
import { get_style_url } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { add_or_tell } from '#document/entities/add_or_tell.ts';
import { unique_style_name } from '#document/entities/entity_names.ts';
import { add_style_from_url, delete_style } from '#document/entities/styles.ts';
import { rename } from '#document/naming/take_name.ts';
import { open_document } from '#document/open_document.ts';
import { ask_to_remove } from '#document/references/ask_to_remove.ts';
import type { StyleSummary } from '#document/theatre/theatre_records.ts';
import { LibraryCategory } from '#features/materials/material_dialog_state.ts';
import { has_material_dialog, open_material_dialog } from '#features/materials/open_material_dialog.ts';
import { import_image_files } from '#files/import/import_image_files.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';
import { has_painter, paint_style } from '../open_painter.ts';

export const rename_style = (owner_id: string, id: string, typed: string) =>
  rename(
    open_document().theatre.styles[id],
    typed,
    (name, exclude) => unique_style_name(name, owner_id, exclude),
    (name) => project_doc_ops.style.set_style_props(id, { name }),
  );

/** Puts a copy of a style right after it, and shows it. */
export function copy_style(owner_id: string, style: StyleSummary) {
  const copy = { ...style, id: new_id(), name: unique_style_name(style.name, owner_id) };
  const { base64_url, cdn_url = '' } = get_style_url(style.id) ?? {};
  return add_or_tell(add_style_from_url(copy, base64_url || cdn_url, owner_id, style.id));
}

export function remove_style(owner_id: string, style: StyleSummary) {
  const is_drawn = Boolean(open_document().theatre.styles[style.id]?.rotate_center_painter);
  ask_to_remove('style', style, is_drawn)(() => delete_style(owner_id, style.id));
}

/** Ways to add a style to an actor or scene. */
export function get_add_menu(owner_id: string, is_scene: boolean): IntlMenuEntry[] {
  const category = is_scene ? LibraryCategory.BACKGROUND : LibraryCategory.ACTOR;
  return [
    has_material_dialog() && {
      text: 'sprites/style_panel/material',
      data_report: '造型栏-素材库添加',
      on_click: () => open_material_dialog(category, true),
    },
    has_painter() && {
      text: 'sprites/style_panel/painter',
      data_report: '造型栏-画板添加',
      on_click: () => paint_style(owner_id, is_scene),
    },
    app_store.get_state().common_state.ui_cfg?.upload.style === true && {
      text: 'sprites/style_panel/upload',
      data_report: '造型栏-本地添加',
      on_click: () => choose_files(IMAGE_FILES, (files) => void import_image_files(files, owner_id)),
    },
  ];
}
