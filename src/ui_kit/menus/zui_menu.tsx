import './zui_menu.css';
import {
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useCallback,
  useRef,
  useState,
} from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { ZuiIcon } from '#ui_kit/icons/zui_icon.tsx';
import { ZuiHoverTips } from '#ui_kit/tips/zui_hover_tips.tsx';
import { move_by_key, opener_of } from './menu_keys.ts';
import { MenuShowMode, useOpeningByParent } from './use_opening_by_parent.ts';

export type MenuItem = {
  text?: ReactNode;
  icon?: string;
  /** Chosen. */
  checked?: boolean;
  disable?: boolean;
  /** Not marked under the pointer; a dot stands before the text. */
  disableHover?: boolean;
  /** A click leaves the menu open. */
  disableCloseOnClick?: boolean;
  subItems?: MenuEntry[];
  style?: CSSProperties;
  /** Name under which the click is reported. */
  dataReport?: string;
  dataReportHover?: string;
  hoverTips?: ReactNode;
  onClick?: (event: MouseEvent) => void;
};

/** False draws nothing. */
export type MenuEntry = MenuItem | 'divider' | false;

export type ZuiMenuProps = {
  /** A function is asked each time the menu is drawn open. */
  items: MenuEntry[] | (() => MenuEntry[]);
  /** Opens by the pointer or a click on the element that holds the menu, and by the keyboard. */
  show?: MenuShowMode | 'subMenu';
  position?: CSSProperties;
  /** A click anywhere else only closes the menu. */
  mask?: boolean;
  checkedStyle?: 'bar' | 'tick';
  subMenuHideParent?: () => void;
  reportEvent?: (label: string) => void;
};

export function ZuiMenu(props: ZuiMenuProps) {
  const { show = MenuShowMode.HOVER, position = { top: '100%', left: '0' }, mask, checkedStyle } = props;
  const [is_shown, set_is_shown] = useState(show === MenuShowMode.ALWAYS);
  const menu = useRef<HTMLDivElement>(null);
  const show_or_hide = useCallback((shown: boolean) => {
    if (!shown && menu.current?.contains(document.activeElement)) opener_of(menu.current)?.focus();
    set_is_shown(shown);
  }, []);
  const hide = () => show_or_hide(false);
  useOpeningByParent(menu, show, show_or_hide);
  const items = !is_shown ? [] : typeof props.items === 'function' ? props.items() : props.items;

  const choose = (item: MenuItem, event: MouseEvent) => {
    if (item.disable) return;
    item.onClick?.(event);
    if (show === 'subMenu') props.subMenuHideParent?.();
    if (show !== MenuShowMode.ALWAYS && !item.disableCloseOnClick && !item.subItems) hide();
  };
  const handle_key = (event: KeyboardEvent<HTMLDivElement>) => {
    const leaves = event.key === 'Escape' || (event.key === 'ArrowLeft' && show === 'subMenu');
    // Whoever always shows a menu closes it, and nothing else: the key is used.
    if (leaves && show === MenuShowMode.ALWAYS) return event.preventDefault();
    if (leaves) hide();
    else if (!move_by_key(event.currentTarget, event.key)) return;
    event.preventDefault();
    event.stopPropagation();
  };

  const is_only_entry = items.length === 1;
  return (
    <div
      ref={menu}
      className={class_names('ZUI-menu', is_only_entry && 'ZUI-menu-hover')}
      style={{ ...position, display: is_shown ? 'block' : 'none' }}
      role="menu"
      tabIndex={-1}
      onKeyDown={handle_key}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape does the same */}
      {mask && <div className="ZUI-menu-mask" onClick={hide} />}
      {items.map((item, index) => {
        if (!item) return null;
        // biome-ignore lint/suspicious/noArrayIndexKey: entries have no identity but their place
        if (item === 'divider') return <hr key={index} className="ZUI-menu-divider" />;
        const row = (
          <div
            className={class_names(
              'ZUI-menu-item',
              item.disable && 'disabled',
              item.disableHover && 'disable-hover',
              checkedStyle,
              !item.disable && !item.disableHover && !is_only_entry && 'ZUI-menu-hover',
              item.checked && 'checked',
            )}
            style={item.style}
            data-report-click={item.disable ? undefined : item.dataReport}
          >
            <ItemLabel item={item} on_choose={choose} report={props.reportEvent} />
            {item.subItems && (
              <ZuiMenu
                items={item.subItems}
                show="subMenu"
                position={{ left: '100%', top: '-5px' }}
                checkedStyle={checkedStyle}
                subMenuHideParent={
                  show === 'subMenu' ? props.subMenuHideParent : show === MenuShowMode.ALWAYS ? undefined : hide
                }
              />
            )}
          </div>
        );
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: entries have no identity but their place
          <ZuiHoverTips key={index} tips={item.subItems ? undefined : item.hoverTips}>
            {row}
          </ZuiHoverTips>
        );
      })}
    </div>
  );
}

const item_role = ({ checked, disable, subItems }: MenuItem) => ({
  role: checked === undefined ? 'menuitem' : 'menuitemradio',
  'aria-checked': checked,
  'aria-disabled': disable,
  'aria-haspopup': subItems && ('menu' as const),
});

type ItemLabelProps = {
  item: MenuItem;
  on_choose: (item: MenuItem, event: MouseEvent) => void;
  report: ZuiMenuProps['reportEvent'];
};

function ItemLabel({ item, on_choose, report }: ItemLabelProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it has the role of an item
    // biome-ignore lint/a11y/useKeyWithClickEvents: the menu hears the keys of its items
    <div
      className="ZUI-menu-label"
      {...item_role(item)}
      tabIndex={-1}
      onClick={(event) => on_choose(item, event)}
      onMouseEnter={() => item.dataReportHover && report?.(item.dataReportHover)}
    >
      {item.checked && <span className="ZUI-menu-chosen" />}
      {item.icon && <ZuiIcon id={item.icon} size={17} />}
      {item.disableHover && <span className="ZUI-menu-dot" />}
      {item.text}
      {item.subItems && <span className="ZUI-menu-arrow" />}
    </div>
  );
}
