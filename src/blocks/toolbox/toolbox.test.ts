// @vitest-environment page
import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { type UiConfig, ui_config_variants } from '#app/config/ui_config_variants.ts';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { init_ui_config } from '#app/store/common_state.ts';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { ai_categories } from '#features/ai/ai_categories.ts';
import { camera_categories } from '#features/camera/camera_categories.ts';
import { cloud_categories } from '#features/cloud_variables/cloud_categories.ts';
import { hardware_categories } from '#features/hardware/hardware_categories.ts';
import { physics_categories } from '#features/physics/physics_categories.ts';
import { action_switch_mode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { video_category } from '#features/video/video_category.ts';
import { en_US } from '#locales/en_US.ts';
import type { BlockDataJson } from '#plyk';
import { categories } from './categories.ts';
import { set_flyout_block_defaults } from './flyout_defaults.ts';
import { clear_hidden_lists, set_hidden_blocks, set_hidden_categories } from './hidden_toolbox_lists.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';
import { build_toolbox_xml, type ToolboxScope } from './toolbox_xml.ts';

const BASIC = 'Events Control Motion Looks Sound Pen Sensing Operators Variable List Function'.split(' ');

for (const table of [ai_categories, camera_categories, cloud_categories, hardware_categories, physics_categories]) {
  categories.add(table);
}
categories.add(video_category);

beforeAll(() => {
  speak(en_US, 'en');
  set_up_blocks();
});

beforeEach(() => open());

function open(project?: ProjectDocument) {
  open_project(project);
  set_intl(create_editor_intl({ intl_lang_name: 'en', tavlon_language: en_US.tavlon, blockly_language: {} }));
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: MASCOT, current_scene: SCENE }));
}

function rows(scope: ToolboxScope = 'sprite') {
  const toolbox = build_toolbox_xml(scope);
  return new Map(
    [...toolbox.children].map((category) => [
      category.getAttribute('text') ?? '',
      [...category.children].map((item) => item.getAttribute('type') ?? item.tagName),
    ]),
  );
}

test('a project without extensions has the basic categories', () => {
  expect([...rows().keys()]).toEqual(BASIC);
});

const show_switches = (...names: string[]) => {
  const manager = get_toolbox_manager();
  for (const name of Object.keys(manager.get_block_show_state())) {
    manager.set_show_state(name as 'video', names.includes(name));
  }
};

test('a switch shows its extension, after the basic categories', () => {
  show_switches('video', 'block_ai_game', 'physics');
  expect([...rows().keys()]).toEqual([...BASIC, 'GameAI', 'Video']);
  show_switches();
});

describe('events', () => {
  test('begin with the start of the game in the first scene', () => {
    expect(rows().get('Events')?.[0]).toBe('start_on_click');
  });

  test('begin with the start of the scene in every other, whatever the teacher hides', () => {
    app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: 'second', current_scene: 'second' }));
    const first = ['on_running_group_activated', 'switch_to_screen', 'set_scene_transition'];
    expect(rows('scene').get('Events')?.slice(0, 5)).toEqual([...first, 'sep', 'sprite_on_tap']);
    app_store.dispatch(action_switch_mode({ current_mode: 'teacher' }));
    set_hidden_blocks(['sprite_on_tap', 'switch_to_screen']);
    expect(rows('scene').get('Events')?.slice(0, 4)).toEqual([first[0], first[2], 'sep', 'on_swipe']);
    app_store.dispatch(action_switch_mode({ current_mode: 'default' }));
    clear_hidden_lists();
  });
});

test('what a teacher hides is hidden in class only', () => {
  set_hidden_categories(['pen']);
  set_hidden_blocks(['wait', 'wait_until']);
  expect([...rows().keys()]).toContain('Pen');
  app_store.dispatch(action_switch_mode({ current_mode: 'student' }));
  const shown = rows();
  expect([...shown.keys()]).not.toContain('Pen');
  expect(shown.get('Control')?.slice(-4)).toEqual(['controls_if', 'controls_if', 'sep', 'clone']);
  app_store.dispatch(action_switch_mode({ current_mode: 'default' }));
  clear_hidden_lists();
});

test("without the maker's services, what needs them is gone", () => {
  const variant = (name: string) => init_ui_config(ui_config_variants[name] as UiConfig);
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('electron_for_tavlon4');
  show_switches('video', 'camera');
  app_store.dispatch(variant('tavlon4_desktop_online'));
  expect(rows().get('Looks')).toContain('translate');
  app_store.dispatch(variant('tavlon4_desktop_offline'));
  expect([...rows().keys()]).toEqual([...BASIC, 'AR']);
  expect(rows().get('Looks')).not.toContain('translate');
  app_store.dispatch(variant('tavlon4_desktop_online'));
  show_switches();
});

test('the blocks that move an actor start where it is', () => {
  const project = get_new_project_tpx();
  Object.assign(project.theatre.actors[MASCOT] as object, { x: 12.5, y: -3.4 });
  open(project);
  const places = (scope: ToolboxScope) => {
    const toolbox = build_toolbox_xml(scope);
    set_flyout_block_defaults(toolbox.querySelectorAll('block'));
    return ['self_move_to', 'self_glide_to'].map((type) =>
      [...toolbox.querySelectorAll(`block[type="${type}"] field`)].map((field) => field.textContent),
    );
  };
  expect(places('sprite')).toEqual([
    ['13', '-3'],
    ['13', '-3', '1'],
  ]);
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: SCENE, current_scene: SCENE }));
  expect(places('scene')).toEqual([
    ['0', '0'],
    ['0', '0', '1'],
  ]);
});

describe('the extensions that scripts need', () => {
  const using = (...types: string[]) => {
    const blocks = Object.fromEntries(types.map((type) => [type, { type }]));
    return { actor: { block_data_json: { blocks } as unknown as BlockDataJson } };
  };
  const derive = (types: string[], stored: object) => {
    const state = get_toolbox_manager().get_toolbox_state_from_entity(using(...types), 'tpx', stored);
    return Object.keys(state).filter((name) => state[name as 'video']);
  };

  test.each([
    [['wait'], { video: true }, ['video']],
    [['cloud_lists_append'], { cloud_list: false }, ['cloud_list']],
    [['microbit_clear_screen'], {}, ['block_hardware_microbit']],
    [['microbit_clear_screen'], { block_hardware_arduino: true }, ['block_hardware_arduino']],
    [['ai_lab_classify'], {}, ['ai_lab']],
    [['self_enable_physics', 'get_excel'], {}, ['block_ai_classification', 'physics']],
  ])('%s with %o stored', (types, stored, expected) => {
    expect(derive(types, stored)).toEqual(expected);
  });
});
