import './toolbox_category_menu.css';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { highlight_category_label } from '#blocks/toolbox/toolbox_column.ts';
import { useOwnFocus } from '#ui_kit/keep_focus.ts';
import { IntlMenu } from '#ui_kit/ui_kit_index.ts';
import { removal_report, remove_category } from './category_removal.ts';

/** What can be done with the toolbox category that was clicked with the right button. */
export function ToolboxCategoryMenu({ hide_toolbox_menu }: { hide_toolbox_menu: () => void }) {
  const { x, y, current_category_name } = useAppSelector((state) => state.toolbox_menu_state);
  const frame = useRef<HTMLDivElement>(null);
  const menu = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    menu.current = frame.current?.querySelector<HTMLElement>('[role="menu"]') ?? null;
  }, []);
  useOwnFocus(menu, true);
  useEffect(() => {
    highlight_category_label(current_category_name);
    return () => highlight_category_label(current_category_name, false);
  }, [current_category_name]);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the menu inside it is the control
    <div
      ref={frame}
      className="toolbox-category-menu"
      style={{ left: x, top: y }}
      onClick={hide_toolbox_menu}
      onContextMenu={hide_toolbox_menu}
      onKeyDown={({ key }) => key === 'Escape' && hide_toolbox_menu()}
      onBlur={({ currentTarget, relatedTarget }) => !currentTarget.contains(relatedTarget) && hide_toolbox_menu()}
    >
      <IntlMenu
        show="always"
        position={{}}
        items={[
          {
            text: 'toolbox_menu/delete',
            data_report: removal_report(current_category_name),
            on_click: () => remove_category(current_category_name),
          },
        ]}
      />
    </div>
  );
}
