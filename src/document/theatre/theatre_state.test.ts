import { expect, test } from 'vitest';
import * as actions from './theatre_actions.ts';
import { get_scene_id_by_entity_id } from './theatre_selectors.ts';
import { type TheatreState, theatre_state } from './theatre_state.ts';

const at = { x: 0, y: 0 };
const first = theatre_state(undefined, { type: '' });
const cat = { id: 'cat', name: 'Cat', x: 1, styles: ['a', 'b', 'c'], current_style_id: 'a' };
const theatre = {
  ...first,
  current_scene: 'sea',
  current_entity: 'cat',
  scenes: {
    sea: { id: 'sea', styles: ['s'], videos: ['v', 'w'], group_order: [] },
    sky: { id: 'sky', group_order: ['g'] },
  },
  actors: { cat },
  groups: { g: { id: 'g', actors: ['bird'] } },
  videos: { v: { id: 'v' } },
  timer: { scale: 2, position: at },
} as unknown as TheatreState;

test.each<[string, { type: string }, object]>([
  [
    'one field of one actor',
    actions.set_theatre_state_rec({ actors: { cat: { x: 5 } } }),
    { actors: { cat: { ...cat, x: 5 } } },
  ],
  ['a cleared timer', actions.set_theatre_state_rec({ timer: undefined }), { timer: undefined }],
  ['a whole map', actions.set_theatre_state({ actors: {} }), { actors: {} }],
  [
    'a copied style behind its original',
    actions.action_add_theatre_style({
      style: { id: 'n', name: 'n', rotate_center: at },
      parent_id: 'cat',
      copy_style_id: 'b',
    }),
    { actors: { cat: { styles: ['a', 'b', 'n', 'c'], current_style_id: 'n' } }, styles: { n: { name: 'n' } } },
  ],
  [
    'a style at the end',
    actions.action_add_theatre_style({
      style: { id: 'n', name: 'n', rotate_center: at },
      parent_id: 'sea',
      copy_style_id: 'b',
    }),
    { scenes: { sea: { styles: ['s', 'n'], current_style_id: 'n' } } },
  ],
  [
    'a property of the current entity',
    actions.action_set_actor_property({ property_name: 'x', value: 9 }),
    { actors: { cat: { x: 9 } } },
  ],
  [
    'a removed video',
    actions.action_remove_video({ video_id: 'v' }),
    { videos: {}, scenes: { sea: { videos: ['w'] } } },
  ],
])('the theatre takes %s', (_, action, expected) => {
  expect(theatre_state(theatre, action)).toMatchObject(expected);
});

test.each([
  actions.action_remove_video({ video_id: 'unknown' }),
  actions.action_set_grid_visible({ grid_visible: true }),
  actions.action_set_theatre_entity({ current_entity: 'sea' }),
  actions.action_reset_theatre(),
])('$type leaves the store to the stage', (action) => {
  expect(theatre_state(theatre, action)).toBe(theatre);
});

test.each([
  ['sky', 'sky'],
  ['bird', 'sky'],
  ['nobody', 'sea'],
])('%s is in scene %s', (id, scene) => {
  expect(get_scene_id_by_entity_id(theatre, id)).toBe(scene);
});
