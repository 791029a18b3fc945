import { app_store } from '#app/store/app_store.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';
import { useText } from '#ui_kit/use_text.ts';

export const show_options = (x: number, y: number, menu_items: IntlMenuEntry[]) =>
  app_store.dispatch(show_context_menu({ x, y, menu_items }));

/** Opens a menu under itself. */
export function OptionsButton({ options }: { options: IntlMenuEntry[] }) {
  const text = useText();
  return (
    <button
      type="button"
      className="material-options"
      aria-label={text('material_dialog/options')}
      aria-haspopup="menu"
      onClick={({ currentTarget }) => {
        const { left, bottom } = currentTarget.getBoundingClientRect();
        show_options(left, bottom, options);
      }}
    >
      <Icon id="#iconmore_dark" size={16} />
    </button>
  );
}
