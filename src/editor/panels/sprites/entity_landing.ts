/** Where in the list a dragged actor or group would land. */
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import type { GuidePlace } from '#ui_kit/lists/guide_line.tsx';
import { drop_actor, get_rows, move_group, type Row } from './drop_entity.ts';
import { get_shown_groups } from './shown_groups.ts';

/** Half of the distance between two cards, and the step in from the edge inside a group (px). */
const [HALF_GAP, INDENT] = [6, 10];

function get_shown() {
  const { theatre_state, switch_mode_dialog_states } = app_store.get_state();
  const { scenes, current_scene } = theatre_state;
  return get_shown_groups(
    scenes[current_scene]?.group_order ?? [],
    theatre_state,
    switch_mode_dialog_states.current_mode,
  );
}

const holds = ({ top, bottom }: DOMRect, y: number) => top < y && y < bottom;

/** Where things stand in the list while something is dragged over it. */
function make_measure(list: HTMLElement) {
  const box = (element?: Element | null) => element?.getBoundingClientRect() ?? new DOMRect();
  const find_all = (name: 'entityId' | 'groupId', selector: string) =>
    new Map([...list.querySelectorAll<HTMLElement>(selector)].map((element) => [element.dataset[name], element]));
  const cards = find_all('entityId', '[data-entity-id]');
  const groups = find_all('groupId', '[data-group-id]');
  const group_box = (id: string) => box(groups.get(id));
  return {
    row_box: ({ group_id, actor_id }: Row) => (actor_id ? box(cards.get(actor_id)) : group_box(group_id)),
    group_box,
    tab_box: (id: string) => box(groups.get(id)?.querySelector(':scope > .group-tab')),
    /** The line above an item, or below one. */
    line(at: DOMRect, side: 'top' | 'bottom', indent = 0): GuidePlace | undefined {
      const { left, width, top, bottom } = list.getBoundingClientRect();
      const middle = side === 'top' ? at.top - HALF_GAP : at.bottom + HALF_GAP;
      if (middle < top - HALF_GAP || middle > bottom) return undefined;
      return { left: left + indent, width: width - 2 * indent, middle };
    },
  };
}

export type Landing = {
  guide?: GuidePlace;
  /** Held over the tab of this group. */
  folded_id?: string;
  drop: () => void;
};

/** Finds where an actor would land at that height. */
export function find_actor_landing(list: HTMLElement, actor_id: string, y: number): Landing {
  const { row_box, group_box, tab_box, line } = make_measure(list);
  const shown = get_shown();
  const rows = get_rows(shown);
  const row = rows[rows.filter((one) => (row_box(one).top + row_box(one).bottom) / 2 < y).length];
  const group = shown.find((one) => one.group.is_group && holds(group_box(one.group.id), y));
  const group_id = group?.group.id;
  const is_on_tab = group_id !== undefined && holds(tab_box(group_id), y);
  const drop = () =>
    drop_actor(app_store.get_state().theatre_state.current_scene, {
      ...{ actor_id, shown: get_shown(), row, group_id, is_on_tab },
    });

  if (group_id && group?.group.is_fold) return { folded_id: group_id, drop };
  if (group_id) {
    const last = rows.findLast((one) => one.group_id === group_id && one.actor_id);
    if (is_on_tab || !last) return { guide: line(tab_box(group_id), 'bottom', INDENT), drop };
    const is_inside = row?.group_id === group_id;
    return { guide: line(row_box(is_inside ? row : last), is_inside ? 'top' : 'bottom', INDENT), drop };
  }
  const last = rows.at(-1);
  const entry_box = (one: Row) =>
    shown.find(({ group: { id } }) => id === one.group_id)?.group.is_group ? group_box(one.group_id) : row_box(one);
  if (row) return { guide: line(entry_box(row), 'top'), drop };
  return { guide: last && line(entry_box(last), 'bottom'), drop };
}

/** Finds where a group would land at that height. */
export function find_group_landing(list: HTMLElement, group_id: string, y: number): Landing {
  const { row_box, group_box, line } = make_measure(list);
  const shown = get_shown();
  const entries = shown.map(({ group, actor_ids }) => ({
    id: group.id,
    box: group.is_group ? group_box(group.id) : row_box({ group_id: group.id, actor_id: actor_ids[0] }),
  }));
  const below = entries[entries.filter(({ box }) => (box.top + box.bottom) / 2 < y).length];
  const last = entries.at(-1);
  return {
    guide: below ? line(below.box, 'top') : last && line(last.box, 'bottom'),
    drop() {
      const { current_scene } = app_store.get_state().theatre_state;
      const shown_groups = entries.map(({ id }) => id);
      if (move_group(current_scene, group_id, below?.id, shown_groups)) report_click('角色栏-调整顺序');
    },
  };
}
