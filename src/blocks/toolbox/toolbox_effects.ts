import { app_store } from '#app/store/app_store.ts';
import { open_document } from '#document/open_document.ts';
import { decompose_op_tree } from '#document/store/doc_op.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import type { EffectCallback, EffectTable, SubtreeEffect } from '#document/store/project_doc_adapter.ts';
import { action_set_current_toolbox } from './current_toolbox_state.ts';
import {
  hide_toolbox_chaff,
  is_category_selected,
  is_flyout_auto_close_setting_on,
  refresh_toolbox,
  select_category_by_key,
} from './toolbox_builder.ts';
import { action_set_toolbox_flags } from './toolbox_state.ts';

/** Asks the toolbox to follow all switches of one operation at once. */
export const toolbox_op_effect: SubtreeEffect = (op) => {
  const switches = Object.fromEntries(decompose_op_tree(op).drop.map(({ path, op }) => [path[1], op.i]));
  queue_doc_task(() => app_store.dispatch(action_set_toolbox_flags(switches)));
};

const category_selected: EffectCallback = ({ fromServer }) =>
  queue_doc_task(() => {
    const category = open_document().extra?.current_toolbox ?? '';
    if (fromServer) follow_co_editor(category);
    else app_store.dispatch(action_set_current_toolbox({ current_toolbox_name: category }));
  });

function follow_co_editor(category: string) {
  if (!category) {
    if (is_flyout_auto_close_setting_on()) hide_toolbox_chaff();
  } else if (!is_category_selected(category)) {
    select_category_by_key(category);
  }
}

export const toolbox_effects: EffectTable = {
  pick: {},
  drop: {
    'extra/current_toolbox': category_selected,
    hidden_toolbox: () => queue_doc_task(() => refresh_toolbox('', false)),
  },
  edit: {},
};
