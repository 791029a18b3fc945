/*
 * Opens the app's context menu for a list of entries, either at a given place or under a button.
 * The menu itself is not drawn here; its place and entries go to the app store.
 */
import { app_store } from '#app/store/app_store.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';
import { below, type MenuPlace } from '#ui_kit/menus/menu_place.ts';
import { useText } from '#ui_kit/use_text.ts';

export const show_options = (place: MenuPlace, menu_items: IntlMenuEntry[]) =>
  app_store.dispatch(show_context_menu({ ...place, menu_items }));

/** Opens a menu under itself. */
export function OptionsButton({ options }: { options: IntlMenuEntry[] }) {
  // The menu is placed by currentTarget, which is the button even when the click hits the icon in
  // it.
  const text = useText();
  return (
    <button
      type="button"
      className="material-options"
      aria-label={text('material_dialog/options')}
      aria-haspopup="menu"
      onClick={({ currentTarget }) => show_options(below(currentTarget), options)}
    >
      <Icon id="#iconmore_dark" size={16} />
    </button>
  );
}
