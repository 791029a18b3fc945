import { app_store } from '#app/store/app_store.ts';
import { clear_references } from '#blocks/engine/references/block_references.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { on_removal } from '#document/effects/follow_change.ts';
import { open_document } from '#document/open_document.ts';
import type { CloudVariableRecord, VariableRecord } from '#document/project_document.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import type { EffectCallback, EffectTable } from '#document/store/project_doc_adapter.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { action_set_cv_visible } from './cloud_variable_state.ts';

const cloud_variable_removed: EffectCallback = ({ path, fromServer }) => {
  const id = String(path[1]);
  queue_doc_task(() => {
    const { cloud_variables } = editor_parts;
    const record = cloud_variables?.get_variables()[id];
    if (!fromServer) clear_references(id, 'cloud_variable');
    if (record) cloud_variables?.delete_cv(id, record.cvid);
    get_stage_facade().remove_variable(id);
  });
};

/** An effect on a cloud variable that the document still has when its turn comes. */
const cloud_variable_changed =
  (follow: (variable: CloudVariableRecord, fromServer: boolean) => void): EffectCallback =>
  ({ path, fromServer }) =>
    queue_doc_task(() => {
      const variable = open_document().cloud_variables[String(path[1])];
      if (variable) follow(variable, fromServer);
    });

/** The monitor of a cloud variable, which shows 0 until the cloud has answered. */
const monitor_of = ({ id, type, name, position }: CloudVariableRecord): VariableRecord => ({
  id,
  type,
  name,
  position,
  is_global: true,
  scale: 1,
  visible: true,
  theme: 'common',
  value: 0,
  offset: { x: 0, y: 0 },
});

const cloud_variable_inserted = cloud_variable_changed((variable) => {
  editor_parts.cloud_variables?.assign_db(structuredClone(open_document().cloud_variables));
  get_stage_facade().add_variable(monitor_of(variable), true);
});

const shown_or_hidden = cloud_variable_changed(({ id, visible, position }, fromServer) => {
  const { cloud_variables } = editor_parts;
  const stage = get_stage_facade();
  if (fromServer) {
    stage.emit_break_event(id);
    stage.set_variable_position(id, position);
  }
  stage.set_variable_visibility(id, visible);
  cloud_variables?.set_cv_visibility(id, visible);
  app_store.dispatch(action_set_cv_visible({ visible }));
});

export const cloud_variable_effects: EffectTable = {
  pick: { 'cloud_variables/:id': on_removal(cloud_variable_removed) },
  drop: {
    'cloud_variables/:id': cloud_variable_inserted,
    'cloud_variables/:id/visible': shown_or_hidden,
    'cloud_variables/:id/position': cloud_variable_changed(({ id, position }) => {
      get_stage_facade().set_variable_position(id, position);
      editor_parts.cloud_variables?.set_cv_position(id, position);
    }),
    'cloud_variables/:id/scale': cloud_variable_changed(({ id, scale }) => {
      get_stage_facade().set_variable_scale(id, scale);
      editor_parts.cloud_variables?.set_cv_scale(id, scale);
    }),
    'cloud_variables/:id/offset': cloud_variable_changed(({ id, offset }) => {
      get_stage_facade().set_variable_offset(id, offset);
      editor_parts.cloud_variables?.set_cv_offset(id, offset);
    }),
  },
  edit: {},
};
