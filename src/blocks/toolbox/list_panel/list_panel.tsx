import './list_panel.css';
import { type ComponentProps, type MouseEvent, type ReactNode, useRef, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { CodeBookButton } from '#blocks/toolbox/help_book/code_book_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { useEarlyLeave } from '#ui_kit/inputs/use_early_leave.ts';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';
import { beside } from '#ui_kit/menus/menu_place.ts';
import { ExpandFooter, Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';

type ListPanelProps = {
  class_name?: string;
  /** Stays when the list is collapsed: an `AddButton`, at least. */
  header: ReactNode;
  /** What the list holds. */
  label: string;
  has_items: boolean;
  reports: { collapse: string; expand: string };
  children: ReactNode;
};

/** A collapsible list of the project's sounds, variables or the like, above the blocks that use them. */
export function ListPanel({ class_name, header, label, has_items, reports, children }: ListPanelProps) {
  const [is_expanded, set_is_expanded] = useState(true);
  const panel = useRef<HTMLDivElement>(null);
  useEarlyLeave(panel);
  return (
    <div ref={panel} className={class_names('list-panel', class_name)}>
      {header}
      <div className="list-body" hidden={!is_expanded}>
        {children}
      </div>
      <ExpandFooter
        label={label}
        has_items={has_items}
        is_expanded={is_expanded}
        on_expand_btn_click={() => {
          report_click(is_expanded ? reports.collapse : reports.expand);
          set_is_expanded(!is_expanded);
        }}
      />
      <CodeBookButton blockType="has_sep" />
    </div>
  );
}

export const AddButton = ({ classnames, children, ...passed }: ComponentProps<typeof LegacyButton>) => (
  <LegacyButton {...passed} type="dark" classnames={class_names('list-button', classnames)} width="100%" height={28}>
    <Icon id="#iconicon_add" size={14} />
    {children}
  </LegacyButton>
);

/** Opens a menu beside the `AddButton` that was clicked. */
export function open_add_menu({ currentTarget }: MouseEvent, menu_items: IntlMenuEntry[]) {
  if (menu_items.length > 0) app_store.dispatch(show_context_menu({ ...beside(currentTarget), menu_items }));
}
