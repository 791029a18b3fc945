/*
 * Carries changes of the document's cloud variables over to the stage, the blocks, the toolbox and
 * the app store. The effect table maps document paths to callbacks, and each callback queues its
 * work as a document task. When its turn comes, the task acts on the stage and then copies the
 * records into the store, where the interface reads them.
 */
import { app_store } from '#app/store/app_store.ts';
import { clear_references } from '#blocks/engine/references/block_references.ts';
import { refresh_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { on_removal } from '#document/effects/follow_change.ts';
import type { CloudVariableRecord } from '#document/project_document.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import type { EffectCallback, EffectTable } from '#document/store/project_doc_adapter.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { action_set_cv_state } from './cloud_variable_state.ts';

/**
 * Replaces the whole array in the store, so it can be called at any time and as often as needed.
 */
export const sync_cv_records = () =>
  app_store.dispatch(action_set_cv_state({ records: Object.values(cloud_variable_records()) }));

/**
 * The record is already gone from the document, so the work relies on the id in the path alone.
 */
const removed: EffectCallback = ({ path, fromServer }) => {
  const id = String(path[1]);
  queue_doc_task(() => {
    // Blocks lose their references for a local removal; one that came from the server leaves them
    // untouched here.
    if (!fromServer) clear_references(id, 'cloud_variable');
    get_stage_facade().remove_variable(id);
    refresh_toolbox_selection();
    sync_cv_records();
  });
};

/** An effect on a cloud variable that the document still has when its turn comes. */
const changed =
  (follow: (variable: CloudVariableRecord, fromServer: boolean) => void): EffectCallback =>
  ({ path, fromServer }) =>
    queue_doc_task(() => {
      // Read when the task runs, not when the change came in. A variable removed in between is
      // skipped, but the store is still brought up to date.
      const variable = cloud_variable_records()[String(path[1])];
      if (variable) follow(variable, fromServer);
      sync_cv_records();
    });

const inserted = changed((variable) => {
  get_stage_facade().add_variable(variable, true);
  refresh_toolbox_selection();
});

const shown_or_hidden = changed(({ id, visible, position }, fromServer) => {
  const stage = get_stage_facade();
  // For a change from the server the position is set as well, before the visibility, so the
  // variable does not appear at its old place.
  if (fromServer) {
    stage.emit_break_event(id);
    stage.set_variable_position(id, position);
  }
  stage.set_variable_visibility(id, visible);
});

/**
 * The second part of each path is the variable's id, which the callbacks read as path[1]. An
 * offset is passed on only if the record has one.
 */
export const cloud_variable_effects: EffectTable = {
  pick: { 'cloud_variables/:id': on_removal(removed) },
  drop: {
    'cloud_variables/:id': inserted,
    'cloud_variables/:id/visible': shown_or_hidden,
    'cloud_variables/:id/position': changed(({ id, position }) =>
      get_stage_facade().set_variable_position(id, position),
    ),
    'cloud_variables/:id/scale': changed(({ id, scale }) => get_stage_facade().set_variable_scale(id, scale)),
    'cloud_variables/:id/offset': changed(
      ({ id, offset }) => offset && get_stage_facade().set_variable_offset(id, offset),
    ),
  },
  edit: {},
};
