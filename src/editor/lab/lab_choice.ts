// Which cards the lab shows, and what confirming them does.

import { report_click, report_lab_blocks_added } from '#app/reports/analytics.ts';
import type { RootState } from '#app/store/app_store.ts';
import { type LabCard, lab_devices, lab_extensions } from '#blocks/toolbox/lab_cards.ts';
import { NOT_SHAREABLE } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { ToolboxSwitch } from '#document/project_document.ts';
import { type LabItem, lab_extension_items, lab_hardware_items } from './lab_items.ts';

export const LabTab = { EXTENSION: 0, HARDWARE: 1 } as const;
export type LabTab = (typeof LabTab)[keyof typeof LabTab];

export type Card = LabItem & LabCard & { key: string; is_added: boolean };

/** Those that can still be added come first. */
function extension_cards({ common_state, toolbox_state, project_state }: RootState): Card[] {
  const offers = Object.entries(common_state.ui_cfg?.extension_item ?? {}) as [ToolboxSwitch, boolean][];
  return offers
    .filter(([key]) => !(NOT_SHAREABLE.includes(key) && project_state.is_coll_work))
    .flatMap(([key, is_offered]): Card[] => {
      const [item, extension] = [lab_extension_items[key], lab_extensions.entries.get(key)];
      return is_offered && item && extension ? [{ ...item, ...extension, key, is_added: toolbox_state[key] }] : [];
    })
    .toSorted((a, b) => Number(a.is_added) - Number(b.is_added));
}

const hardware_cards = (state: RootState): Card[] =>
  Object.entries(lab_hardware_items).flatMap(([key, item]) => {
    const device = lab_devices.entries.get(key);
    return device ? [{ ...item, ...device, key, is_added: device.is_added(state) }] : [];
  });

export const get_cards = (tab: LabTab, state: RootState) =>
  tab === LabTab.EXTENSION ? extension_cards(state) : hardware_cards(state);

export const has_hardware_tab = ({ common_state, project_state }: RootState) =>
  lab_devices.entries.size > 0 && common_state.ui_cfg?.block_lab_hardware === true && !project_state.is_coll_work;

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
  if (keys.includes('midimusic')) report_click('midi音乐-确认添加');
  report_lab_blocks_added(chosen.flatMap(({ report_name }) => report_name ?? []));
  if (tab === LabTab.HARDWARE) {
    for (const key of keys) lab_devices.get(key).add();
    return;
  }
  project_doc_ops.toolbox.set_toolbox_state(Object.fromEntries(keys.map((key) => [key, true])));
  for (const key of keys) lab_extensions.get(key).on_added?.();
}
