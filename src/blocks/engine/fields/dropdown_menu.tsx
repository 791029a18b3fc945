import './dropdown_menu.css';
import { type MouseEvent, type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { get_style_data_url } from '#assets/resources/style_url_registry.ts';
import { get_entry_number } from '#blocks/definitions/building/option_icons.ts';
import type { WidgetRequest } from '#blocks/definitions/building/widget_request.ts';
import { get_scene_shot } from '#document/theatre/scene_view_cache.ts';
import { type Choice, type DropdownOption, read_choice } from '#plyk';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { focus_first_item, move_by_key } from '#ui_kit/menus/menu_keys.ts';
import { useText } from '#ui_kit/use_text.ts';
import { add_entry_text, get_maker, is_add_entry } from './add_entries.ts';
import { EntryIcon } from './dropdown_icons.tsx';
import { close_popup, useClosing, usePlaceBeside } from './popup.ts';
import { useSubmenus } from './submenus.ts';

/** Stands in a list that has nothing to choose from. */
const NOTHING = '?';

const is_line = (option: DropdownOption | undefined) => !!option && !Array.isArray(option) && option.type === 'line';

/** The menu of a field: what the project has to choose from, with images, numbers and ways to make something new. */
export function BlockDropdownMenu({ request }: { request: WidgetRequest }) {
  const element = usePlaceBeside(request);
  const has_library = useAppSelector((state) => state.common_state.ui_cfg?.material_dialog);
  const { open, set_open, follow_mouse } = useSubmenus();
  useClosing(element, press_key);
  useEffect(() => {
    element.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
  }, [element]);

  /** The arrows begin at the chosen entry; to the right they enter a submenu, to the left they leave it. */
  function press_key({ key }: KeyboardEvent) {
    const menu = element.current;
    if (!menu) return false;
    const focused = document.activeElement as HTMLElement;
    const entry = focused.closest<HTMLElement>('[role^=menuitem]');
    const inner = entry?.closest<HTMLElement>('[role=menu].sub');
    if (entry?.dataset.submenu && ['ArrowRight', 'Enter', ' '].includes(key)) {
      set_open({ key: Number(entry.dataset.submenu), has_keys: true });
      return true;
    }
    if (inner && key === 'ArrowLeft') {
      inner.parentElement?.focus();
      set_open(undefined);
      return true;
    }
    if (!entry && key.startsWith('Arrow')) menu.querySelector<HTMLElement>(':scope > [aria-current]')?.focus();
    return move_by_key(inner ?? menu, key);
  }

  const is_offered = (option: DropdownOption) => {
    const { value } = read_choice(option) ?? {};
    if (value === undefined) return true;
    if (is_add_entry(value)) return !!get_maker(value) && (value !== '__add_audio' || has_library);
    return value !== NOTHING || request.item_type !== undefined;
  };
  const offered = options_between_lines(request.option.filter(is_offered));
  const has_groups = offered.some((option) => 'options' in option);
  const show = (option: DropdownOption, key: number) => {
    const choice = read_choice(option);
    if (choice) {
      const Entry = is_add_entry(choice.value) ? AddEntry : MenuEntry;
      return <Entry key={key} choice={choice} request={request} />;
    }
    if (!('options' in option)) return <hr key={key} />;
    const opened = open?.key === key ? open : undefined;
    const click = ({ nativeEvent }: MouseEvent) => {
      // The mouse has opened it already by resting there.
      const closes = opened && (nativeEvent as globalThis.PointerEvent).pointerType !== 'mouse';
      set_open(closes ? undefined : { key, has_keys: false });
    };
    return <MenuGroup key={key} id={key} {...option} request={request} open={opened} on_click={click} />;
  };
  return (
    <div
      ref={element}
      className={class_names('block-menu', has_groups ? 'with-groups' : 'scrolling')}
      role="menu"
      tabIndex={-1}
      onPointerMove={follow_mouse}
    >
      {offered.map(show)}
      {offered.length === 0 && <NoEntry />}
    </div>
  );
}

/** Lines that part nothing are left out. */
const options_between_lines = (options: DropdownOption[]) =>
  options.filter(
    (option, index) => !is_line(option) || (index > 0 && options[index + 1] && !is_line(options[index + 1])),
  );

function NoEntry() {
  const text = useText();
  return <div className="block-menu-entry off">{text('widget/dropdown/no')}</div>;
}

type EntryProps = { choice: Choice; request: WidgetRequest };

function MenuEntry({ choice, request }: EntryProps) {
  const { text, value, icon } = choice;
  const number = request.is_have_index && value !== 'all' ? get_entry_number(icon) : undefined;
  const { img_type } = request.item_type ?? {};
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the menu has the keys
    <div
      className="block-menu-entry"
      role="menuitemradio"
      aria-checked={value === request.value}
      aria-current={value === request.value || undefined}
      tabIndex={-1}
      onClick={() => request.set_value(value)}
    >
      {number && <b>{number}.</b>}
      {img_type ? <EntryImage kind={img_type} id={number ? value : undefined} /> : <EntryIcon icon={icon} />}
      <span>{text}</span>
    </div>
  );
}

/** A scene or a costume; entries that stand for another one, such as the next, have a sign. */
function EntryImage({ kind, id }: { kind: 'scene' | 'style'; id: string | undefined }) {
  const scene_style = useAppSelector((state) => state.theatre_state.scenes[id ?? '']?.current_style_id);
  if (!id) return <Icon id="#iconxingzhuangjiehe" size={18} />;
  const image = kind === 'scene' ? get_scene_shot(id) || get_style_data_url(scene_style ?? '') : get_style_data_url(id);
  return <img src={image} alt="" />;
}

function AddEntry({ choice: { value, enabled = true }, request }: EntryProps) {
  const text = useText();
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the menu has the keys
    <div
      className={class_names('block-menu-entry', !enabled && 'off')}
      role="menuitem"
      tabIndex={-1}
      onClick={() => {
        close_popup();
        get_maker(value)?.(request.set_value);
      }}
    >
      <Icon id="#iconicon_add" size={14} />
      <span>{text(add_entry_text(value))}</span>
    </div>
  );
}

type GroupProps = {
  id: number;
  name: string;
  options: DropdownOption[];
  request: WidgetRequest;
  open: { has_keys: boolean } | undefined;
  on_click: (event: MouseEvent) => void;
};

/** A menu inside the menu. It opens beside its entry, where there is room for it. */
function MenuGroup({ id, name, options, request, open, on_click }: GroupProps) {
  const choices = options.flatMap((option) => read_choice(option) ?? []).filter(({ value }) => value !== NOTHING);
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the menu has the keys
    <div
      className={class_names('block-menu-entry', open && 'open')}
      role="menuitem"
      aria-haspopup="menu"
      aria-expanded={open !== undefined}
      aria-current={choices.some(({ value }) => value === request.value) || undefined}
      data-submenu={id}
      tabIndex={-1}
      onClick={(event) => event.currentTarget === event.target && on_click(event)}
    >
      {name}
      <Icon id="#iconicon_down1" size={12} class_name="arrow" />
      {open && (
        <SubMenu scale={request.block_info.scale} has_keys={open.has_keys}>
          {choices.map((choice) => (
            <MenuEntry key={choice.value} choice={choice} request={{ ...request, is_have_index: false }} />
          ))}
          {choices.length === 0 && <NoEntry />}
        </SubMenu>
      )}
    </div>
  );
}

function SubMenu({ scale, has_keys, children }: { scale: number; has_keys: boolean; children: ReactNode }) {
  const [place, set_place] = useState({ is_left: false, up: 0 });
  const [element, set_element] = useState<HTMLDivElement | null>(null);
  useLayoutEffect(() => {
    if (!element) return;
    const { right, bottom } = element.getBoundingClientRect();
    set_place({ is_left: right > innerWidth, up: Math.max(0, (bottom + 8 - innerHeight) / scale) });
  }, [element, scale]);
  useLayoutEffect(() => {
    if (element && has_keys) focus_first_item(element);
  }, [element, has_keys]);
  return (
    <div
      ref={set_element}
      className={class_names('block-menu scrolling sub', place.is_left && 'left')}
      style={{ marginTop: -place.up }}
      role="menu"
    >
      {children}
    </div>
  );
}
