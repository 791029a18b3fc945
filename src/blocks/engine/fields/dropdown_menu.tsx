import './dropdown_menu.css';
import { type KeyboardEvent as ReactKeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { get_style_picture } from '#assets/resources/style_url_registry.ts';
import { get_entry_number } from '#blocks/definitions/building/option_icons.ts';
import type { WidgetRequest } from '#blocks/definitions/building/widget_request.ts';
import { get_scene_shot } from '#document/theatre/scene_view_cache.ts';
import { type Choice, type DropdownOption, read_choice } from '#plyk';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { move_by_key } from '#ui_kit/menus/menu_keys.ts';
import { useOpeningByParent } from '#ui_kit/menus/use_opening_by_parent.ts';
import { useText } from '#ui_kit/use_text.ts';
import { add_entry_text, get_maker, is_add_entry } from './add_entries.ts';
import { EntryIcon } from './dropdown_icons.tsx';
import { close_popup, useClosing, usePlaceBeside } from './popup.ts';

/** Stands in a list that has nothing to choose from. */
const NOTHING = '?';

const is_line = (option: DropdownOption | undefined) => !!option && !Array.isArray(option) && option.type === 'line';

/** The menu of a field: what the project has to choose from, with images, numbers and ways to make something new. */
export function BlockDropdownMenu({ request }: { request: WidgetRequest }) {
  const element = usePlaceBeside(request);
  const has_library = useAppSelector((state) => state.common_state.ui_cfg?.material_dialog);
  useClosing(element, press_key);
  useEffect(() => {
    element.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
  }, [element]);

  /** The arrows begin at the chosen entry. A submenu hears itself those that enter and leave it. */
  function press_key({ key }: KeyboardEvent) {
    const menu = element.current;
    if (!menu) return false;
    const entry = document.activeElement?.closest('[role^=menuitem]');
    if (!entry && key.startsWith('Arrow')) menu.querySelector<HTMLElement>(':scope > [aria-current]')?.focus();
    return move_by_key(entry?.closest('[role=menu]') ?? menu, key);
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
    return 'options' in option ? <MenuGroup key={key} {...option} request={request} /> : <hr key={key} />;
  };
  return (
    <div
      ref={element}
      className={class_names('block-menu', has_groups ? 'with-groups' : 'scrolling')}
      role="menu"
      tabIndex={-1}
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
  const image = kind === 'scene' ? get_scene_shot(id) || get_style_picture(scene_style ?? '') : get_style_picture(id);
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

const BESIDE = { is_left: false, up: 0 };

/** A menu inside the menu. It opens beside its entry, where there is room for it. */
function MenuGroup({ name, options, request }: { name: string; options: DropdownOption[]; request: WidgetRequest }) {
  const [is_open, set_open] = useState(false);
  const [place, set_place] = useState(BESIDE);
  const menu = useRef<HTMLDivElement>(null);
  useOpeningByParent(menu, 'subMenu', set_open);
  const { scale } = request.block_info;
  useLayoutEffect(() => {
    if (!is_open || !menu.current) return set_place(BESIDE);
    const { right, bottom } = menu.current.getBoundingClientRect();
    set_place({ is_left: right > innerWidth, up: Math.max(0, (bottom + 8 - innerHeight) / scale) });
  }, [is_open, scale]);

  function leave_by_key(event: ReactKeyboardEvent<HTMLElement>) {
    if (event.key !== 'ArrowLeft') return;
    event.stopPropagation();
    event.currentTarget.parentElement?.focus();
    set_open(false);
  }
  const choices = options.flatMap((option) => read_choice(option) ?? []).filter(({ value }) => value !== NOTHING);
  return (
    <div
      className={class_names('block-menu-entry', is_open && 'open')}
      role="menuitem"
      aria-haspopup="menu"
      aria-expanded={is_open}
      aria-current={choices.some(({ value }) => value === request.value) || undefined}
      tabIndex={-1}
    >
      {name}
      <Icon id="#iconicon_down1" size={12} class_name="arrow" />
      <div
        ref={menu}
        className={class_names('block-menu scrolling sub', place.is_left && 'left')}
        style={{ marginTop: -place.up }}
        hidden={!is_open}
        role="menu"
        tabIndex={-1}
        onKeyDown={leave_by_key}
      >
        {choices.map((choice) => (
          <MenuEntry key={choice.value} choice={choice} request={{ ...request, is_have_index: false }} />
        ))}
        {choices.length === 0 && <NoEntry />}
      </div>
    </div>
  );
}
