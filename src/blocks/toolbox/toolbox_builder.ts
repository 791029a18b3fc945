/** Puts the toolbox that fits the edited scripts into the workspace, and lets the editor open and close its categories. */

import { app_store } from '#app/store/app_store.ts';
import { page_storage } from '#app/utils/page_storage.ts';
import { Plyk } from '#plyk';
import { categories } from './categories.ts';
import { set_flyout_block_defaults } from './flyout_defaults.ts';
import { dress_toolbox_column, scroll_toolbox_to_bottom } from './toolbox_column.ts';
import { build_toolbox_xml, type ToolboxScope } from './toolbox_xml.ts';

export const get_toolbox = () => Plyk.mainWorkspace?.get_toolbox();

/** Whose scripts are edited. */
function get_scope(): ToolboxScope | undefined {
  const { current_entity, scenes, actors } = app_store.get_state().theatre_state;
  return scenes[current_entity] ? 'scene' : actors[current_entity] ? 'sprite' : undefined;
}

/** Changes a new toolbox before it is shown. */
type ToolboxStep = (toolbox: Element, scope: ToolboxScope) => void;

const steps: ToolboxStep[] = [];

/** For features that fill a category themselves or add one: each toolbox goes through their steps, in this order. */
export function add_toolbox_step(step: ToolboxStep) {
  steps.push(step);
}

export const is_flyout_auto_close_setting_on = () => (page_storage.get('is_flyout_auto_close') ?? 'true') === 'true';

/** Whether the flyout closes when something is taken from it. */
export const is_flyout_auto_close = () => get_toolbox()?.flyout.is_auto_close ?? true;

/** From 0 to 1. Lets a flyout that stays open step back behind something else. */
export const set_flyout_opacity = (opacity: number) =>
  get_toolbox()?.flyout.element.style.setProperty('opacity', opacity === 1 ? '' : String(opacity));

/** Rebuilds the toolbox. `kind` names the flyout to open; with `auto_close` none is open afterwards. */
export function refresh_toolbox(kind = '', auto_close = is_flyout_auto_close(), scroll_bottom = false) {
  const scope = get_scope();
  if (!scope) return;
  const xml = build_toolbox_xml(scope);
  for (const step of steps) step(xml, scope);
  set_flyout_block_defaults(xml.querySelectorAll('category > block'));
  if (auto_close) clear_toolbox_selection();
  apply_toolbox_xml(xml, scope);
  if (kind && !auto_close) select_category_by_kind(kind);
  fill_docked_flyout();
  if (scroll_bottom) scroll_toolbox_to_bottom();
}

/** Shows a finished toolbox. The open category stays open if it is still there. */
function apply_toolbox_xml(xml: Element, scope: ToolboxScope) {
  Plyk.mainWorkspace?.update_toolbox(xml);
  dress_toolbox_column(scope);
}

/** A flyout that stands beside the workspace is never empty. */
export function fill_docked_flyout() {
  if (is_flyout_auto_close() || get_toolbox()?.get_selected()) return;
  // The search is the first item. Behind it a teacher may have hidden any category, the events too.
  const first = find_item((item) => categories.entries.has(item.get_name()));
  if (first) get_toolbox()?.set_selected_item(first);
}

// Categories

type Item = NonNullable<ReturnType<typeof get_toolbox>>['items'][number];

const find_item = (fits: (item: Item) => boolean) => get_toolbox()?.items.find(fits);
const named = (key: string) => (item: Item) => item.get_name() === key;

export function select_category_by_key(key: string) {
  const item = find_item(named(key));
  if (item) get_toolbox()?.set_selected_item(item);
}

/** Opens the category of a flyout kind; with `toggle`, closes it if it is open. */
export function select_category_by_kind(
  kind: string,
  toggle = false,
  on_select?: () => void,
  on_deselect?: () => void,
) {
  const item = find_item(({ custom }) => custom === kind);
  if (!item) return;
  const is_open = get_toolbox()?.get_selected() === item;
  get_toolbox()?.set_selected_item(toggle && is_open ? null : item);
  (toggle && is_open ? on_deselect : on_select)?.();
}

export const is_category_selected = (key: string) => get_toolbox()?.get_selected()?.get_name() === key;

export const clear_toolbox_selection = () => get_toolbox()?.clear_selection();

/** The next child finds the blocks of the toolbox as they were made. */
export const forget_flyout_blocks = () => get_toolbox()?.flyout.forget_blocks();

/** Lays the open flyout out again. */
export const refresh_toolbox_selection = () => Plyk.mainWorkspace?.refresh_toolbox_selection();

export function refresh_category_if_open(key: string) {
  if (is_category_selected(key)) refresh_toolbox_selection();
}

/** Closes menus and pickers, and the flyout unless it is to stay. */
export const hide_toolbox_chaff = (keep_flyout = false) => Plyk.utils.hide_chaff(keep_flyout);
