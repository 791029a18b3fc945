import { app_store } from '#app/store/app_store.ts';
import { action_set_current_toolbox } from '#blocks/toolbox/current_toolbox_state.ts';
import { action_set_toolbox_flags } from '#blocks/toolbox/toolbox_state.ts';
import { editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import { decompose_op_tree } from '../store/doc_op.ts';
import { queue_doc_task } from '../store/doc_task_queue.ts';
import type { EffectCallback, EffectTable, SubtreeEffect } from '../store/project_doc_adapter.ts';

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
  const { toolbox } = editor_parts;
  if (!category) {
    if (toolbox?.is_flyout_auto_close_setting_on()) toolbox.hide_chaff();
  } else if (!toolbox?.is_category_selected(category)) {
    toolbox?.select_category_by_key(category);
  }
}

export const toolbox_effects: EffectTable = {
  pick: {},
  drop: { 'extra/current_toolbox': category_selected },
  edit: {},
};
