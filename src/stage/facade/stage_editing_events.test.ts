// @vitest-environment page

import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { connect_editor_parts, type EditorParts } from '#document/editor_parts.ts';
import { open_document } from '#document/open_document.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { TavlonStage } from '../tavlon_stage.ts';
import { StageEditingEvents } from './stage_editing_events.ts';
import { get_stage_facade } from './stage_facade.ts';

vi.useFakeTimers();

test('who else is on an actor shows when the pointer rests there, and goes when it moves on', () => {
  open_project();
  Object.assign(open_document(), { extra: { user_state: { 7: { current_stage_actor: MASCOT } } } });
  app_store.dispatch(action_set_project_state({ is_coll_work: true }));
  const shown: unknown[] = [];
  connect_editor_parts({
    co_editing: {
      update_ot_users_tooltip: ({ user_list }) => shown.push(user_list),
      hide_ot_users_tooltip: () => shown.splice(0),
    } as Partial<EditorParts['co_editing']> as EditorParts['co_editing'],
  });
  const stage = new TavlonStage();
  void stage.init({ renderer: { width: 620, height: 900, background_color: 0 } }).catch(() => {});
  new StageEditingEvents(stage, () => {});
  stage.scenes.load_scene(SCENE);
  stage.actors.load_actor({ actor_id: MASCOT, parent_scene_id: SCENE });
  stage.events.fire('actor:mouseover', { target_id: MASCOT, data: undefined });
  const move = () => stage.events.fire('stage:mousemove', { target_id: 'stage', data: { position: { x: 0, y: 0 } } });

  for (let moves = 0; moves < 5; moves++) {
    move();
    vi.advanceTimersByTime(300);
  }
  expect(shown).toEqual([]);
  vi.advanceTimersByTime(100);
  expect(shown).toEqual([['7']]);
  move();
  expect(shown).toEqual([]);
  stage.events.fire('actor:mouseout', { target_id: MASCOT, data: undefined });
  vi.advanceTimersByTime(1000);
  expect(shown).toEqual([]);
});

test('the outline of the actor under the pointer goes with its scene', () => {
  open_project();
  const stage = new TavlonStage();
  void stage.init({ renderer: { width: 620, height: 900, background_color: 0 } }).catch(() => {});
  new StageEditingEvents(stage, () => {});
  for (const id of [SCENE, 'other']) stage.scenes.load_scene(id);
  stage.actors.load_actor({ actor_id: MASCOT, parent_scene_id: SCENE });
  stage.scenes.set_current_scene(SCENE);
  stage.events.fire('actor:mouseover', { target_id: MASCOT, data: undefined });
  expect(stage.components.get_border_box().get_target_actor()).toBe(MASCOT);
  stage.scenes.set_current_scene('other');
  expect(stage.components.get_border_box().get_target_actor()).toBeUndefined();
});

test('the marks of co-editors go with the pointer, which leaves the stage before it leaves an actor', () => {
  open_project();
  Object.assign(open_document(), { extra: { user_state: { 7: { current_stage_actor: MASCOT } } } });
  const stage = get_stage_facade();
  const { app, actors, events, scenes } = stage.core;
  void stage.init(620, 900)?.catch(() => {});
  scenes.load_scene(SCENE);
  scenes.set_current_scene(SCENE);
  actors.load_actor({ actor_id: MASCOT, parent_scene_id: SCENE });
  const boxes = app.root.getChildByLabel('cooperation_boxes');
  const is_marked = () => boxes?.visible && boxes.children.some(({ visible }) => visible);
  stage.set_coll_actor_state(false);
  expect(is_marked()).toBe(true);
  events.fire('actor:mouseover', { target_id: MASCOT, data: undefined });
  stage.set_coll_actor_state(true);
  events.fire('actor:mouseout', { target_id: MASCOT, data: undefined });
  expect(is_marked()).toBe(false);
});

test('the menu of an actor in a group moves it among those that the group has by then', () => {
  open_project();
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: MASCOT, current_scene: SCENE }));
  const stage = new TavlonStage();
  void stage.init({ renderer: { width: 620, height: 900, background_color: 0 } }).catch(() => {});
  new StageEditingEvents(stage, () => {});
  const set_members = (actors: string[]) => project_doc_ops.group.set_group(MASCOT_GROUP, { is_group: true, actors });
  set_members(['first', MASCOT]);
  stage.events.fire('editor_menu_btn:selected', { target_id: MASCOT, data: { position: { x: 0, y: 0 } } });
  const to_top = app_store
    .get_state()
    .context_menu_state.menu_items.flatMap((item) => (typeof item === 'object' ? item : []))
    .find(({ text }) => text === 'theatre/menu_item/set_top_layer_in_group');
  const members_after = (actors: string[]) => {
    set_members(actors);
    to_top?.on_click?.({} as never);
    return open_document().theatre.groups[MASCOT_GROUP]?.actors;
  };
  expect(members_after(['first', 'theirs', MASCOT])).toEqual([MASCOT, 'first', 'theirs']);
  expect(members_after(['first'])).toEqual(['first']);
});
