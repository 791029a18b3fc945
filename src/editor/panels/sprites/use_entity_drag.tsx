/*
 * Turns the height of the pointer into a landing and carries that out on release. on_start chooses
 * the finder for an actor or a group, on_move keeps the latest landing, and on_end drops it.
 * Landing and timer are plain variables of the effect; only the guide line is state, because it
 * alone is drawn.
 */
import { type RefObject, useEffect, useState } from 'react';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { make_items_draggable } from '#ui_kit/lists/drag_items.ts';
import { GuideLine, type GuidePlace } from '#ui_kit/lists/guide_line.tsx';
import { find_actor_landing, find_group_landing, type Landing } from './entity_landing.ts';
import { set_fold } from './group_commands.ts';

/** A folded group opens when an actor is held over its tab for this long (ms). */
const UNFOLD_TIME = 1000;
const ITEM = '.group-tab, .entity:not(.of-scene)';

/** Lets actors and groups be dragged to other places of the list. Gives the line that shows where one will land. */
export function useEntityDrag(list: RefObject<HTMLElement | null>, is_off: boolean) {
  const [guide, set_guide] = useState<GuidePlace>();
  useEffect(() => {
    const element = list.current;
    if (!element || is_off) return;
    let find_landing: (y: number) => Landing;
    let landing: Landing | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const hold_over = (folded_id?: string) => {
      // The timer runs on while the pointer stays over one tab: entered at 0 ms and moved at 400
      // ms, the group still opens at 1000 ms.
      if (folded_id === landing?.folded_id) return;
      clearTimeout(timer);
      for (const tab of element.querySelectorAll('.takes-actor')) tab.classList.remove('takes-actor');
      if (!folded_id) return;
      element.querySelector(`[data-group-id="${folded_id}"]`)?.classList.add('takes-actor');
      timer = setTimeout(() => set_fold(folded_id, false), UNFOLD_TIME);
    };
    return make_items_draggable(element, {
      item: ITEM,
      except: 'input, .entity-remove, .entity-unfold',
      mouse_hold_time: 100,
      on_start(item) {
        const { entityId: actor_id } = item.dataset;
        // A tab carries no id of its own; the section around it does.
        const group_id = item.closest<HTMLElement>('.group')?.dataset.groupId ?? '';
        project_doc_ops.user.set_current_drag(actor_id ? 'actor' : 'group');
        find_landing = (y) =>
          actor_id ? find_actor_landing(element, actor_id, y) : find_group_landing(element, group_id, y);
      },
      on_move(y) {
        const next = y === undefined ? undefined : find_landing(y);
        // Must come before landing is replaced, since hold_over compares with the old one. The
        // other way round, the ids would match and no timer would start.
        hold_over(next?.folded_id);
        landing = next;
        // A single item has no other place.
        set_guide(element.querySelectorAll(ITEM).length > 1 ? next?.guide : undefined);
      },
      on_end(is_dropped) {
        const dropped = landing;
        hold_over(undefined);
        landing = undefined;
        set_guide(undefined);
        if (!is_dropped || !dropped) return;
        // Reached only with a landing, so a drag that is given up leaves a running program alone.
        stop_if_running();
        dropped.drop();
      },
    });
  }, [list, is_off]);
  return guide && <GuideLine {...guide} />;
}
