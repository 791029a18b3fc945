import { app_store } from '#app/store/app_store.ts';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { ask_first, getMessage } from '../messages.ts';
import type { GridView } from './grid_view.ts';

/** The menu of the notes under the pointer, or of the empty grid. */
export function show_note_menu(view: GridView, event: MouseEvent) {
  const { tool } = view;
  const point = view.point_of(event);
  tool.select_at(point);
  const item = (id: string, run: () => void) => ({
    text: getMessage(`midi/painter/context/${id}`),
    disable_intl: true,
    on_click() {
      run();
      view.redraw();
    },
  });
  const copy = item('copy', () => {
    tool.copy();
    // Else the next click would only release the selection.
    tool.deselect();
  });
  const paste = { ...item('paste', () => tool.paste(point)), disable: tool.clipboard.length === 0 };
  function delete_all() {
    tool.deleteAll();
    view.redraw();
  }
  const menu_items =
    tool.selection.length > 0
      ? [copy, paste, item('delete', () => tool.delete())]
      : [paste, item('deleteAll', () => ask_first('clear', delete_all))];
  app_store.dispatch(show_context_menu({ x: event.pageX, y: event.pageY, menu_items }));
}
