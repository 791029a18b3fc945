import { useEffect, useState } from 'react';
import { type BaseEvent, ChangeEvent, I, Plyk } from '#plyk';
import { get_focused_block_id, jump_to_block, remove_block_focus } from './block_focus.ts';
import type { SearchBlockSet } from './screen_list.ts';

type SelectedHit = { set: SearchBlockSet; cur_index: number };

const { DELETE, START_DRAG } = I.BlockEventType;

const jump = ({ set, cur_index }: SelectedHit) => jump_to_block(set.entity_id, set.block_ids[cur_index] ?? '');

/** Folding and unfolding from the block's menu are part of looking at a hit. */
function keeps_selection({ target }: MouseEvent) {
  const entry = (target as Element).closest('.blocklyMenuItem')?.textContent;
  const is_folding = entry !== undefined && [Plyk.Msg.COLLAPSE_BLOCK, Plyk.Msg.EXPAND_BLOCK].includes(entry);
  return is_folding || (target as Element).closest('.global-search-row') !== null;
}

/** The hit that the user is looking at. It pulses in the workspace until the user does something else. */
export function useSelectedHit() {
  const [selected, select] = useState<SelectedHit>();
  useEffect(() => {
    if (!selected) return;
    jump(selected);
    const workspace = Plyk.mainWorkspace;
    const follow_edit = (event: BaseEvent) => {
      if (event instanceof ChangeEvent && event.element === 'collapsed') {
        if (event.block_id === get_focused_block_id()) jump(selected);
      } else if (event instanceof ChangeEvent || event.kind === DELETE || event.kind === START_DRAG) select(undefined);
    };
    const follow_click = (event: MouseEvent) => keeps_selection(event) || select(undefined);
    workspace?.add_change_listener(follow_edit);
    window.addEventListener('click', follow_click, { capture: true });
    return () => {
      workspace?.remove_change_listener(follow_edit);
      window.removeEventListener('click', follow_click, { capture: true });
      remove_block_focus();
    };
  }, [selected]);
  return [selected, select] as const;
}
