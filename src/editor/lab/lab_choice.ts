// Which cards the lab shows, and what confirming them does.

import { report_click, report_lab_blocks_added } from '#app/reports/analytics.ts';
import type { RootState } from '#app/store/app_store.ts';
import { list_categories } from '#blocks/toolbox/categories.ts';
import { is_hidden_category } from '#blocks/toolbox/hidden_toolbox_lists.ts';
import { type LabCard, lab_extension_items, lab_hardware_items } from '#blocks/toolbox/lab_cards.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';

export const LabTab = { EXTENSION: 0, HARDWARE: 1 } as const;
export type LabTab = (typeof LabTab)[keyof typeof LabTab];

export type Card = LabCard & { key: string; category?: string; help_url?: string; is_added: boolean };

/** Those that can still be added come first. What the teacher hides from the class would not appear in its toolbox. */
function extension_cards({ common_state, toolbox_state, project_state }: RootState): Card[] {
  const offers: Record<string, boolean> = common_state.ui_cfg?.extension_item ?? {};
  const position = (key: string) => (key in offers ? Object.keys(offers).indexOf(key) : Number.MAX_VALUE);
  return list_categories()
    .flatMap(([category, { shown_by: key, is_retired, not_shareable, help_page: help_url }]): Card[] => {
      const item = key && !is_retired && lab_extension_items.entries.get(key);
      if (
        !item ||
        offers[key] === false ||
        is_hidden_category(category) ||
        (not_shareable && project_state.is_coll_work)
      )
        return [];
      return [{ ...item, key, category, help_url, is_added: toolbox_state[key] === true }];
    })
    .sort((a, b) => Number(a.is_added) - Number(b.is_added) || position(a.key) - position(b.key));
}

/** Boards before widgets, which have no category of their own. */
const hardware_cards = (state: RootState): Card[] =>
  [...lab_hardware_items.entries]
    .map(([key, device]) => ({ ...device, key, is_added: device.is_added(state) }))
    .filter(({ category, is_added }) => is_added || !category || !is_hidden_category(category))
    .sort((a, b) => Number(!a.category) - Number(!b.category));

export const get_cards = (tab: LabTab, state: RootState) =>
  tab === LabTab.EXTENSION ? extension_cards(state) : hardware_cards(state);

export const has_hardware_tab = ({ common_state, project_state }: RootState) =>
  lab_hardware_items.entries.size > 0 &&
  common_state.ui_cfg?.block_lab_hardware === true &&
  !project_state.is_coll_work;

/** A project takes any number of extensions, but one device. */
export function can_toggle(card: Card, tab: LabTab, cards: Card[], selected: string[]) {
  if (card.is_added) return false;
  if (tab === LabTab.EXTENSION || selected.includes(card.key)) return true;
  return selected.length === 0 && !cards.some(({ is_added }) => is_added);
}

export const report_card = (verb: '' | '添加' | '取消', { report_label, report_name }: Card) =>
  report_click(`实验室-${verb}${report_label ?? report_name}`);

export function add_lab_category(tab: LabTab, chosen: Card[]) {
  const keys = chosen.map(({ key }) => key);
  report_click('实验室-确认添加');
  report_lab_blocks_added(chosen.flatMap(({ report_name }) => report_name ?? []));
  if (tab === LabTab.HARDWARE) {
    for (const key of keys) lab_hardware_items.get(key).add();
    return;
  }
  project_doc_ops.toolbox.set_toolbox_state(Object.fromEntries(keys.map((key) => [key, true])));
  for (const key of keys) lab_extension_items.get(key).on_added?.();
}
