import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { remove_style_urls } from '#assets/resources/style_url_registry.ts';
import { CollElementType } from '../collaboration_terms.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { editor_parts } from '../editor_parts.ts';
import { init_extensions_for_toolbox } from '../extensions/extension_loader.ts';
import { open_document } from '../open_document.ts';
import type { ActorRecord, ToolboxSwitch } from '../project_document.ts';
import type { EffectCallback, EffectTable } from '../store/project_doc_adapter.ts';
import { get_actor_from_actor_entity, type TheatreActor } from '../theatre/theatre_records.ts';
import { end_scene_drag, show_removal_notice } from './co_editors.ts';
import { forget_procedures, record_changed, record_removed, rename_own_monitors } from './follow_change.ts';
import { update_group_visibility_of_actor } from './group_visibility.ts';

const actor_of = (id: string): ActorRecord | undefined => open_document().theatre.actors[id];

const is_edit_box_dragging = (id: string) => {
  const edit_box = editor_parts.stage.get_editor();
  return edit_box.get_target_id() === id && edit_box.get_is_dragging();
};

const actor_inserted = record_changed('actors', async (id, { fromServer }) => {
  const actor = actor_of(id);
  if (!actor) return;
  const { workspace_offset, block_data_json, scene } = actor;
  editor_parts.workspace_panel.add_workspace({ id, scope: 'sprite', workspace_offset });
  if (fromServer) {
    end_scene_drag(scene);
    if (block_data_json) editor_parts.procedures.load_from_json(block_data_json, false);
  }
  // It is no part of a running program; the stage that comes after the run has it.
  if (!editor_parts.run_control.is_at_work())
    editor_parts.stage.add_actor(id, scene, get_actor_from_actor_entity(actor));
  await load_extensions_of(actor);
  if (fromServer) editor_parts.define_unknown_blocks(id);
});

/** Loads what the scripts of a new actor need; the switches of the toolbox stay as they are. */
async function load_extensions_of(actor: ActorRecord) {
  const { toolbox } = editor_parts;
  const switches = toolbox.get_toolbox_state_from_entity({ [actor.id]: actor }, 'tpxp');
  await init_extensions_for_toolbox(switches);
  for (const name of Object.keys(switches) as ToolboxSwitch[]) {
    if (switches[name] && toolbox.is_hardware_toolbox(name)) editor_parts.switch_hardware_by_block_set(name);
  }
}

const actor_removed = record_removed('actors', (id, removed, { fromServer, userId }) => {
  if (fromServer) {
    leave_removed_actor(id, userId);
    end_scene_drag(removed?.scene);
  } else {
    editor_parts.block_references.clear_references(id, 'actor');
  }
  editor_parts.workspace_panel.remove_workspace_by_id(id);
  if (removed) {
    forget_procedures(removed);
    removed.styles.forEach(remove_style_urls);
  }
  editor_parts.stage.remove_actor(id);
});

/** When a co-editor removes the actor that the user is on, the user comes to stand on the scene. */
function leave_removed_actor(id: string, user_id?: string) {
  const { theatre_state } = app_store.get_state();
  if (theatre_state.current_entity !== id) return;
  show_removal_notice(user_id);
  editor_parts.workspace_ot_adapter.reset();
  editor_parts.select_entity_by_id(theatre_state.current_scene, false, true);
  app_store.dispatch(close_dialog({ dialog_type: 'add_variable' }));
  editor_parts.leave_painter_of(id);
  if (is_edit_box_dragging(id)) editor_parts.stage.emit_break_event(id);
  project_doc_ops.user.set_user_state(CollElementType.Entity, theatre_state.current_scene);
}

function name_changed({ id }: ActorRecord) {
  editor_parts.block_references.rename_references('actor');
  rename_own_monitors(id);
}

/** Each that the panels see, but for those with an effect of their own. */
type ShownProperty = Exclude<
  keyof TheatreActor,
  'id' | 'scene' | 'draggable' | 'user_change_r_c' | 'styles' | 'current_style_id'
>;

/** What a property of an actor changes outside the store. */
const show_property: Record<ShownProperty, (actor: ActorRecord) => void> = {
  name: name_changed,
  visible: ({ id, visible }) => (visible ? editor_parts.stage.show(id) : editor_parts.stage.hide(id)),
  lock: ({ id, lock }) => (lock ? editor_parts.stage.set_lock(id) : editor_parts.stage.set_unlock(id)),
  rotation_type: ({ id, rotation_type }) => editor_parts.stage.set_rotation_type(id, rotation_type),
  x: ({ id, x }) => editor_parts.stage.set_x(id, x),
  y: ({ id, y }) => editor_parts.stage.set_y(id, y),
  scale: ({ id, scale }) => editor_parts.stage.set_scale(id, scale),
  rotation: ({ id, rotation }) => editor_parts.stage.set_rotation(id, rotation),
  editable_in_tuition_mode: ({ id }) => update_group_visibility_of_actor(id),
};

const SEEN_WHILE_DRAGGED = new Set<ShownProperty>(['x', 'y', 'scale', 'rotation', 'visible', 'lock']);

const property_changed = (property: ShownProperty): EffectCallback =>
  record_changed('actors', (id, { fromServer }) => {
    const actor = actor_of(id);
    if (!actor) return;
    const { stage } = editor_parts;
    const stage_actor = stage.get_actor_by_id(id);
    if (SEEN_WHILE_DRAGGED.has(property) && stage_actor && (stage_actor.is_dragging() || is_edit_box_dragging(id))) {
      stage.emit_break_event(id);
      stage.update_actor_properties(stage_actor, actor, open_document().theatre.styles);
    } else {
      show_property[property](actor);
    }
    if (fromServer && ['x', 'y', 'scale'].includes(property)) editor_parts.co_editing.hide_ot_users_tooltip();
  });

/** What a friend has added to a scene that is deleted at the same moment goes to another. */
const scene_changed = record_changed('actors', (id) => {
  const actor = actor_of(id);
  if (!actor) return;
  editor_parts.stage.remove_actor(id);
  editor_parts.stage.add_actor(id, actor.scene, get_actor_from_actor_entity(actor));
});

export const actor_effects: EffectTable = {
  pick: { 'theatre/actors/:id': actor_removed },
  drop: {
    'theatre/actors/:id': actor_inserted,
    ...Object.fromEntries(
      Object.keys(show_property).map((property) => [
        `theatre/actors/:id/${property}`,
        property_changed(property as ShownProperty),
      ]),
    ),
    'theatre/actors/:id/draggable': record_changed('actors'),
    'theatre/actors/:id/scene': scene_changed,
    'theatre/actors/:id/user_change_r_c': record_changed('actors'),
  },
  edit: {},
};
