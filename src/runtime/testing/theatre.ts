import { Texture, TextureSource } from 'pixi.js';
import { vi } from 'vitest';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { StageTimer } from '#stage/facade/stage_timer.ts';
import { TavlonStage } from '#stage/tavlon_stage.ts';
import { type CompileInput, VariableScope, type VariableSpec, type VornErrorReport } from '#vorn';
import { block, entity, type TestBlock, type TestPart, text } from '#vorn/testing';
import { register_default_functions } from '../functions/register_default_functions.ts';
import { get_vorn } from '../vorn_instance.ts';

const FRAME_MS = 16;

/** Appends a value to the list that a run gives back. */
export const note = (VALUE: TestPart) =>
  block('lists_append', {
    VAR: block('lists_get', { VAR: 'out' }),
    VALUE: typeof VALUE === 'string' ? text(VALUE) : VALUE,
  });

export const start = block('start_on_click');
const out: VariableSpec = { id: 'out', type: 'list', value: [], scope: VariableScope.global };

/** A stage without a page, on which programs run frame by frame. One for each test file. */
export function open_theatre() {
  const vorn = get_vorn();
  const manager = vorn.get_runtime_manager();
  const stage = new TavlonStage();
  const mouse = { x: 0, y: 0 };
  register_default_functions({ vorn, stage, timer: new StageTimer(), get_mouse_data: () => mouse });
  load_square(stage, 'square', 20);
  let error: VornErrorReport | undefined;
  vorn.get_event_bus().error.runtime.immediate.sub((report) => {
    error = report;
  });

  function add_actor(id: string, x = 0, y = 0, scene_id = 'scene'): StageActor {
    if (!stage.data.scenes.has(scene_id)) stage.scenes.load_scene(scene_id);
    if (!stage.scenes.get_current_scene()) stage.scenes.set_current_scene(scene_id);
    const { value } = stage.actors.load_actor({ actor_id: id, parent_scene_id: scene_id, position: { x, y } });
    if (!('add_style' in value)) throw new Error(`There are two actors ${id}.`);
    value.add_style({ style_id: 'square', texture_id: 'square', pivot: { x: 0, y: 0 } });
    value.set_current_style('square');
    return value;
  }

  function pass_frames(count: number) {
    for (let i = 0; i < count; i++) {
      manager.update();
      vi.advanceTimersByTime(FRAME_MS);
    }
  }

  /** Runs scripts of entities that are on the stage already. */
  function begin(input: CompileInput[], specs: VariableSpec[] = []) {
    error = undefined;
    manager.clear();
    manager.set_variable_specs([structuredClone(out), ...specs]);
    const compiler = vorn.get_compiler();
    const compiled = 'compile' in compiler ? compiler.compile(input) : compiler;
    if (!('result' in compiled)) throw new Error(compiled.message);
    manager.load(compiled.result);
    manager.create_singleton_entity_instances();
    manager.run();
  }

  const noted = () => [...(manager.lists_get('out') ?? [])];
  /** The id of the message that the user reads. */
  const error_id = () => error?.error.annotation.client_annotation?.id;

  /** What one script of an actor notes within some frames, or the id of the error that ends it. */
  function run(entity_id: string, script: TestBlock[], { frames = 5, specs = [] as VariableSpec[] } = {}) {
    begin([entity(entity_id, [start, ...script])], specs);
    pass_frames(frames);
    const result = error_id() ?? noted();
    manager.stop();
    return result;
  }

  return { vorn, manager, stage, mouse, add_actor, begin, pass_frames, noted, error_id, run };
}

/** An image without holes, in a page that cannot draw. */
export function load_square({ data }: TavlonStage, id: string, side: number) {
  const resource = document.createElement('canvas');
  data.textures.set(id, new Texture({ source: new TextureSource({ resource, width: side, height: side }) }));
  const context = {
    drawImage() {},
    getImageData: (_x: number, _y: number, width: number, height: number) => ({
      data: new Uint8ClampedArray(4 * width * height).fill(255),
    }),
  };
  const canvas = vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never);
  data.get_texture_shape(id);
  canvas.mockRestore();
}
