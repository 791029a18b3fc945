import { app_store } from '#app/store/app_store.ts';
import { map_values } from '#document/builders/map_values.ts';
import { open_project } from '#document/testing/open_project.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { normalise_tpx } from '#files/load/normalise_tpx.ts';
import { request_stop, start_work } from '#runtime/control/run_control.ts';
import { stub_page_frames } from '#runtime/testing/page_frames.ts';
import { program_project } from '#runtime/testing/program_project.ts';
import { load_square } from '#runtime/testing/theatre.ts';
import { get_vorn } from '#runtime/vorn_instance.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import type { TestBlock } from '#vorn/testing';

/** A square, in the middle of the stage unless it has another place. `own` are variables that each clone has, too. */
export type Sprite = { x?: number; y?: number; size?: number; own?: string[]; scripts?: TestBlock[][] };
export type Sprites = Record<string, Sprite>;

const SIDE = 60;
const FRAMES = 100;

const variable = (name: string, owner?: string) => ({
  [name]: { id: name, name, type: 'any', value: 0, is_global: !owner, current_entity: owner, visible: false },
});

/** Plays scenes for some frames, and gives what these variables count then; all begin at 0. */
export function play(scenes: Sprites[], variables: string[]) {
  const scripts = scenes.map((sprites, i) => [`Scene ${i + 1}`, map_values(sprites, (one) => one.scripts ?? [])]);
  const project = JSON.parse(program_project(Object.fromEntries(scripts)));
  for (const name of variables) Object.assign(project.variables, variable(name));
  for (const [name, { x = 0, y = 0, size = SIDE, own = [] }] of scenes.flatMap(Object.entries<Sprite>)) {
    Object.assign(project.theatre.actors[name], { x, y, scale: (100 * size) / SIDE });
    for (const one of own) Object.assign(project.variables, variable(one, name));
  }
  const { theatre } = open_project(normalise_tpx(project));
  const [current_scene = ''] = theatre.scenes_order;
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: current_scene, current_scene }));
  for (const id of Object.keys(theatre.styles)) load_square(get_stage_facade().core, id, SIDE);
  get_stage_facade().load_stage_from_state();

  const frames = stub_page_frames();
  start_work();
  for (let frame = 1; frame < FRAMES; frame++) frames.pass();
  const manager = get_vorn().get_runtime_manager();
  const counts = Object.fromEntries(variables.map((name) => [name, manager.get_global_variable(name)]));
  request_stop();
  return counts;
}
