import { report_material_preview } from '#app/reports/analytics.ts';
import { split_file_name } from '#app/utils/files.ts';
import { upload_material } from '../api/group_api.ts';
import { collect_material, fetch_gold } from '../api/mall_api.ts';
import { LibraryTab } from '../material_dialog_state.ts';
import { merge_by_id, new_placeholder } from '../material_item.ts';
import {
  group_category,
  type MaterialGroup,
  type MaterialItem,
  type MaterialType,
  OFFLINE_UPLOADS_CATEGORY,
} from '../material_library.ts';
import { show_material_toast } from '../material_toast.ts';
import { add_offline_upload, remove_offline_upload } from '../offline_uploads.ts';
import { is_broken_image } from '../upload_checks.ts';
import { type DialogStore, is_search_result, mall_page_name, shown_group } from './dialog_store.ts';
import type { MaterialChoice } from './material_choice.ts';
import type { MaterialList } from './material_list.ts';

/** Brings materials into the user's groups: files of this computer, and copies from the mall. */
export function create_material_transfers(store: DialogStore, list: MaterialList, choice: MaterialChoice) {
  let num_force_add = 0;

  /** What is being brought in is chosen from the start. */
  function choose_placeholder(name: string, source: 'UPLOADED' | 'COLLECTED') {
    const placeholder = new_placeholder(name, source);
    choice.choose_item(placeholder);
    num_force_add += 1;
    return placeholder;
  }

  async function reset_content_after_collect(mall_id: string) {
    const state = store.get();
    if (state.uncollected_only && !is_search_result(state)) return list.remove_item(mall_id);
    const mark = (item: MaterialItem) =>
      item.id === mall_id ? { ...item, is_collected: true, n_collections: (item.n_collections ?? 0) + 1 } : item;
    store.set({ material_items: state.material_items?.map(mark) });
  }

  return {
    /** How many uploads and collects were begun, for the usage report. */
    count_started: () => num_force_add,

    async upload(file: File, group: MaterialGroup, file_type: MaterialType) {
      const placeholder = choose_placeholder(split_file_name(file.name).file_name, 'UPLOADED');
      store.set({ uploading_items: [{ group_id: group.id, placeholder }, ...store.get().uploading_items] });
      const is_shown = () => shown_group(store.get())?.id === group.id;
      const index = store.get().groups.findIndex(({ id }) => id === group.id);
      if (!is_shown() && index >= 0) await list.choose_category(group_category(index), LibraryTab.LIBRARY);

      const answer = await upload_material(group.id, file, file_type);
      const material = answer && { ...answer, source: placeholder.source };
      const { uploading_items, material_items } = store.get();
      store.set({ uploading_items: uploading_items.filter((upload) => upload.placeholder !== placeholder) });
      choice.replace_loading_item(placeholder, material);
      if (!material || !is_shown()) return;
      if (material_items) store.set({ material_items: merge_by_id([material], material_items) });
      else await list.reset_content();
    },

    async collect(item: MaterialItem, group: MaterialGroup) {
      report_material_preview(item.id, mall_page_name(store.get()));
      const placeholder = store.get().is_painter ? undefined : choose_placeholder(item.name, 'COLLECTED');
      const answer = await collect_material(item.id, group.id);
      const copy = answer && { ...answer, mall_id: item.id };
      if (placeholder) choice.replace_loading_item(placeholder, copy);
      else if (copy) choice.choose_item(copy);
      if (!copy) return;
      await reset_content_after_collect(item.id);
      if (Number(item.price) > 0) store.set({ gold: await fetch_gold() });
    },

    async offline_upload(file: File) {
      try {
        if (await is_broken_image(file)) throw new Error('The image cannot be read.');
        await add_offline_upload(file);
      } catch (error) {
        console.warn('A file could not be kept', error);
        return show_material_toast('upload_error/source_error', 'error');
      }
      await list.choose_category(OFFLINE_UPLOADS_CATEGORY);
    },

    async delete_offline_item({ id }: MaterialItem) {
      try {
        await remove_offline_upload(id);
      } catch (error) {
        console.warn('An upload could not be deleted', error);
        return show_material_toast('material_dialog/toast/delete_error', 'error');
      }
      choice.remove_item(id);
      await list.remove_item(id);
    },
  };
}
