import { app_store } from '#app/store/app_store.ts';
import { CollElementType } from '../collaboration_terms.ts';
import { editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import type { VariableRecord } from '../project_document.ts';
import type { EffectCallback, EffectTable } from '../store/project_doc_adapter.ts';
import {
  action_add_variable_state,
  action_delete_variable_state,
  action_update_variable_order,
} from '../theatre/variable_actions.ts';
import { end_local_drag, is_user_on, show_removal_notice } from './co_editors.ts';
import { follow_change, on_removal } from './follow_change.ts';
import { keep_variables_apart, note_own_name, note_own_variable } from './variables_apart.ts';

const variable_of = (id: string): VariableRecord | undefined => open_document().variables[id];

function mirror_variable(id: string) {
  const variable = variable_of(id);
  app_store.dispatch(variable ? action_add_variable_state(variable) : action_delete_variable_state(id));
}

/** True for the variables and lists that the panel shows for the current entity. */
const is_listed = ({ is_global, current_entity }: VariableRecord) =>
  is_global || current_entity === app_store.get_state().theatre_state.current_entity;

const variable_removed: EffectCallback = ({ path, before, fromServer, userId }) => {
  const id = String(path[1]);
  const removed = before.variables[id];
  follow_change(
    () => {
      if (!fromServer) editor_parts.block_references.replace_field_values(id, '?', 'variable');
      editor_parts.stage.remove_variable(id);
      if (fromServer && removed && is_listed(removed)) end_local_drag('variable');
      if (fromServer && is_user_on(['variable', 'list'], CollElementType.Variable, id)) show_removal_notice(userId);
    },
    () => {
      mirror_variable(id);
      editor_parts.refresh_toolbox_selection();
    },
  );
};

/** An effect on a variable that the document still has when its turn comes. */
const variable_changed =
  (bring_parts_in_line: (variable: VariableRecord, fromServer: boolean) => void): EffectCallback =>
  ({ path, fromServer }) => {
    const id = String(path[1]);
    follow_change(
      () => {
        const variable = variable_of(id);
        if (variable) bring_parts_in_line(variable, fromServer);
      },
      () => mirror_variable(id),
    );
  };

const variable_inserted = variable_changed((variable, fromServer) => {
  if (fromServer && is_listed(variable)) end_local_drag('variable');
  editor_parts.stage.add_variable(variable);
  if (fromServer) keep_variables_apart(variable, true);
  else note_own_variable(variable);
});

const variable_renamed = variable_changed((variable, fromServer) => {
  editor_parts.block_references.refresh_reference_labels('variable');
  editor_parts.stage.set_variable_name(variable.id, variable.name);
  if (fromServer) keep_variables_apart(variable);
  else note_own_name(variable);
});

const variable_shown_or_hidden = variable_changed(({ id, visible, position }, fromServer) => {
  const { stage } = editor_parts;
  if (fromServer && stage.get_variable(id)?.is_dragging()) {
    stage.emit_break_event(id);
    stage.set_variable_position(id, position);
  }
  stage.set_variable_visibility(id, visible);
});

const order_changed: EffectCallback = ({ fromServer }) =>
  follow_change(
    () => {
      if (fromServer) end_local_drag('variable');
    },
    () => app_store.dispatch(action_update_variable_order(open_document().variable_order)),
  );

export const variable_effects: EffectTable = {
  pick: {
    'variables/:id': on_removal(variable_removed),
    'variable_order/:d': on_removal(order_changed),
  },
  drop: {
    'variables/:id': variable_inserted,
    'variables/:id/name': variable_renamed,
    'variables/:id/value': variable_changed(({ id, value }) => editor_parts.stage.set_variable_value(id, value)),
    'variables/:id/theme': variable_changed((variable) => {
      editor_parts.stage.set_variable_theme(variable.id, variable.theme);
    }),
    'variables/:id/visible': variable_shown_or_hidden,
    'variables/:id/offset': variable_changed(({ id, offset }) => editor_parts.stage.set_variable_offset(id, offset)),
    'variables/:id/position': variable_changed((variable, fromServer) => {
      editor_parts.stage.set_variable_position(variable.id, variable.position);
      if (fromServer) keep_variables_apart(variable);
    }),
    'variables/:id/scale': variable_changed(({ id, scale }) => editor_parts.stage.set_variable_scale(id, scale)),
    variable_order: order_changed,
    'variable_order/:d': order_changed,
  },
  edit: {},
};
