/*
 * Keeps the chosen materials and, for the paint editor, the frames picked from each. `choose_item`
 * decides between taking back, adding and opening the frame picker, while the other methods handle
 * single frames and finished uploads or downloads. `chosen_items` and `frame_info` belong together
 * by material id, so both are written in one `set` when a material comes or goes.
 */
import { report_default_material_chosen } from '#app/reports/analytics.ts';
import { resource_urls_of } from '../material_item.ts';
import { type MaterialItem, PAINTER_FRAME_LIMIT } from '../material_library.ts';
import { show_frame_limit } from '../material_toast.ts';
import { type DialogState, type DialogStore, is_mall, is_search_result, num_of_frames } from './dialog_store.ts';

export const is_chosen = ({ chosen_items }: DialogState, id: string) => chosen_items.some((item) => item.id === id);

/** The chosen frames, material after material. */
export const chosen_frames = ({ chosen_items, frame_info }: DialogState) =>
  chosen_items.flatMap((item) => (frame_info[item.id] ?? []).map((url) => ({ item, url })));

/** What the user has chosen so far. `on_choose` hears of every material that is added to it. */
export function create_material_choice(store: DialogStore, on_choose: () => void) {
  /** `frames` are for the paint editor. */
  function add_item(item: MaterialItem, frames?: string[]) {
    const state = store.get();
    // A material is chosen at most once. Returning before `on_choose` keeps a repeated call from
    // being counted or reported.
    if (is_chosen(state, item.id)) return;
    on_choose();
    if (!is_mall(state) && item.source === 'DEFAULT')
      report_default_material_chosen(is_search_result(state) ? 'search_result_page' : 'category_page', item.id);
    const frame_info = frames ? { ...state.frame_info, [item.id]: frames } : state.frame_info;
    store.set({ chosen_items: [...state.chosen_items, item], frame_info });
  }

  function remove_item(id: string) {
    // The computed key takes this id's frames out and the rest is copied into a new object. An id
    // without frames does no harm.
    const { [id]: _, ...frame_info } = store.get().frame_info;
    store.set({ chosen_items: store.get().chosen_items.filter((item) => item.id !== id), frame_info });
  }

  return {
    remove_item,
    choose_frame_from_dialog: add_item,
    clear_choices: () => store.set({ chosen_items: [], frame_info: {} }),

    /** Chooses a material, or takes a chosen one back. */
    choose_item(item: MaterialItem) {
      const state = store.get();
      // The limit holds for the frames of all chosen materials together, not for each one.
      const room = PAINTER_FRAME_LIMIT - num_of_frames(state);
      // Taking back is tested before the room, so a chosen material can still be removed when the
      // limit is reached. Outside the paint editor no limit applies. With room for 3, a material
      // with 5 URLs that is not 'MULTI_IMAGE' gives its first 3.
      if (is_chosen(state, item.id)) remove_item(item.id);
      else if (!state.is_painter) add_item(item);
      else if (room <= 0) show_frame_limit();
      else if (item.file_type === 'MULTI_IMAGE') store.set({ shown_dialog: { name: 'select_frame', item } });
      else add_item(item, resource_urls_of(item).slice(0, room));
    },

    remove_frame_by_url({ id }: MaterialItem, url: string) {
      const { frame_info } = store.get();
      const frames = frame_info[id] ?? [];
      // Removes only the first match, as equal URLs may occur twice: taking 'a' from ['a', 'b',
      // 'a'] leaves ['b', 'a']. An unknown URL removes nothing.
      const rest = frames.filter((_frame, index) => index !== frames.indexOf(url));
      // A material without frames would stay chosen but add nothing to `chosen_frames`, so it goes
      // with its last frame.
      if (rest.length === 0) remove_item(id);
      else store.set({ frame_info: { ...frame_info, [id]: rest } });
    },

    /** The material takes its placeholder's place, unless the user has taken that back. */
    replace_loading_item(placeholder: MaterialItem, material: MaterialItem | undefined) {
      // Without a material there is nothing to put in, and one that is already chosen would appear
      // twice. In both cases the placeholder just goes.
      if (!material || is_chosen(store.get(), material.id)) return remove_item(placeholder.id);
      const replace = (item: MaterialItem) => (item.id === placeholder.id ? { ...material, force_add: true } : item);
      store.set({ chosen_items: store.get().chosen_items.map(replace) });
    },
  };
}

export type MaterialChoice = ReturnType<typeof create_material_choice>;
