import { app_store } from '#app/store/app_store.ts';
import { CollElementType } from '../collaboration_terms.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { editor_parts } from '../editor_parts.ts';
import { filter_existing_entity_ids } from '../naming/unique_names.ts';
import { open_document } from '../open_document.ts';
import type { SceneRecord } from '../project_document.ts';
import { stage_type_of_size } from '../stage_size.ts';
import type { EffectCallback, EffectTable } from '../store/project_doc_adapter.ts';
import { action_select_entity } from '../theatre/entity_actions.ts';
import { forget_last_entity, revoke_scene_shot } from '../theatre/scene_view_cache.ts';
import { action_set_scene_order_state, action_set_stage_proportion_state } from '../theatre/theatre_actions.ts';
import { end_local_drag, end_scene_drag, show_removal_notice } from './co_editors.ts';
import {
  follow_change,
  forget_procedures,
  on_removal,
  record_changed,
  record_removed,
  rename_own_monitors,
  update_stage_order,
} from './follow_change.ts';

const scene_of = (id: string): SceneRecord | undefined => open_document().theatre.scenes[id];

const scene_removed = record_removed('scenes', (id, removed, { fromServer }) => {
  editor_parts.stage.remove_scene(id);
  revoke_scene_shot(id);
  forget_last_entity(id);
  // The user may be scaling an actor of another scene.
  if (!fromServer) {
    editor_parts.stage.hide_editor();
    editor_parts.block_references.clear_references(id, 'scene');
  }
  editor_parts.workspace_panel.remove_workspace_by_id(id);
  if (removed) forget_procedures(removed);
});

const scene_inserted = record_changed('scenes', (id, { fromServer }) => {
  const scene = scene_of(id);
  if (!scene) return;
  editor_parts.stage.add_scene(id, scene);
  const { workspace_offset = { x: 0, y: 0 }, block_data_json } = scene;
  editor_parts.workspace_panel.add_workspace({ id, scope: 'scene', workspace_offset });
  if (fromServer && block_data_json) editor_parts.procedures.load_from_json(block_data_json, false);
});

function mirror_scene_order() {
  const scenes_order = filter_existing_entity_ids(open_document().theatre.scenes_order, 'scenes');
  app_store.dispatch(action_set_scene_order_state({ scenes_order }));
}

/** When a co-editor takes a scene out of the order, the user comes to stand on a scene that is left. */
function stay_on_a_scene(removed_index: number, user_id?: string) {
  const order = open_document().theatre.scenes_order;
  const { current_scene } = app_store.get_state().theatre_state;
  const target = order.includes(current_scene) ? current_scene : (order[removed_index - 1] ?? order[0]);
  if (!target) return;
  const { stage } = editor_parts;
  // A running game may be in another scene, and stays there while there is one.
  if (!order.includes(stage.get_current_scene_id() ?? '')) stage.goto_scene_by_id(target);
  if (target === current_scene) return;
  show_removal_notice(user_id);
  app_store.dispatch(action_select_entity({ current_scene: target, current_entity: target }));
  project_doc_ops.user.set_user_state(CollElementType.Scene, target);
}

const scene_left_order: EffectCallback = ({ path, fromServer, userId }) =>
  follow_change(() => {
    if (!fromServer) return;
    end_local_drag('scene');
    stay_on_a_scene(Number(path[2]), userId);
  }, mirror_scene_order);

const scene_entered_order: EffectCallback = ({ fromServer }) =>
  follow_change(() => {
    if (fromServer) end_local_drag('scene');
  }, mirror_scene_order);

const scene_renamed = record_changed('scenes', () => editor_parts.block_references.rename_references('scene'));

const scene_shown_or_hidden = record_changed('scenes', (id) =>
  scene_of(id)?.visible ? editor_parts.stage.show(id) : editor_parts.stage.hide(id),
);

const group_order_changed = record_changed('scenes', (id, { fromServer }) => {
  if (fromServer) end_scene_drag(id);
  update_stage_order(id);
});

const stage_resized: EffectCallback = () => {
  const new_size = () => ({ ...open_document().size, stage_type: stage_type_of_size(open_document().size) });
  follow_change(
    () => {
      const { width, height } = new_size();
      editor_parts.stage.renderer_resize(width, height);
    },
    () => app_store.dispatch(action_set_stage_proportion_state(new_size())),
  );
};

export const scene_effects: EffectTable = {
  pick: {
    'theatre/scenes/:id': scene_removed,
    'theatre/scenes_order/:d': on_removal(scene_left_order),
    'theatre/scenes/:id/group_order/:d': on_removal(group_order_changed),
  },
  drop: {
    'theatre/scenes/:id': scene_inserted,
    'theatre/scenes_order/:d': scene_entered_order,
    'theatre/scenes/:id/group_order': group_order_changed,
    'theatre/scenes/:id/group_order/:d': group_order_changed,
    'theatre/scenes/:id/screen_name': scene_renamed,
    'theatre/scenes/:id/name': record_changed('scenes', rename_own_monitors),
    'theatre/scenes/:id/visible': scene_shown_or_hidden,
    size: stage_resized,
  },
  edit: {},
};
