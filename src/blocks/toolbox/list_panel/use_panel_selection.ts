import { useEffect, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { clear_panel_user_state } from '#document/edit/user_ops.ts';

/** Which row of a category's panel is selected, and which is unfolded. Both are forgotten when the category is left. */
export function usePanelSelection(category: Parameters<typeof clear_panel_user_state>[0]) {
  const is_shown = useAppSelector((state) => state.current_toolbox_state.current_toolbox_name === category);
  const [selected_id, set_selected_id] = useState('');
  const [editing_id, set_editing_id] = useState('');

  useEffect(() => {
    if (!is_shown) return;
    return () => {
      set_selected_id('');
      set_editing_id('');
      clear_panel_user_state(category);
    };
  }, [is_shown, category]);

  return {
    is_shown,
    selected_id,
    editing_id,
    select(id: string) {
      set_selected_id(id);
      set_editing_id('');
    },
    toggle_editing(id: string) {
      set_selected_id(id);
      set_editing_id(editing_id === id ? '' : id);
    },
  };
}
