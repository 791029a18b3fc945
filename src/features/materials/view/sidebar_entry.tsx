import { Icon } from '#ui_kit/icons/icon.tsx';
import { useDialogState, useSession } from './session_context.ts';

type SidebarEntryProps = {
  category: number;
  name: string;
  icon?: string;
  /** Given for an entry that has filters under it. */
  is_open?: boolean;
  on_click?: () => void;
  /** A click while the entry's list is shown already. */
  on_click_again?: () => void;
};

/** Leads to the list of a category number. */
export function SidebarEntry({ category, name, icon, is_open, on_click, on_click_again }: SidebarEntryProps) {
  const { list, store } = useSession();
  const is_current = useDialogState((state) => state.chosen_category === category);
  return (
    <button
      type="button"
      className="material-sidebar-entry"
      aria-current={is_current}
      aria-expanded={is_open}
      onClick={() => {
        on_click?.();
        // Matches of a search may stand in the place of the entry's own list.
        if (!is_current || store.get().current_keyword) void list.choose_category(category);
        else on_click_again?.();
      }}
    >
      {icon && <Icon id={icon} size={18} />}
      <span>{name}</span>
      {is_open !== undefined && <Icon id="#iconicon_down1" size={12} class_name="arrow" />}
    </button>
  );
}
