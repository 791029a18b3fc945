import { v4 as new_id } from 'uuid';
import { beforeAll, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { add_style_url } from '#assets/resources/style_url_registry.ts';
import { action_add_midi, action_add_midi_to_order, action_clear_midis } from '#media/midi/midi_state.ts';
import { action_update_audio_order } from '#media/sounds/audio_order_state.ts';
import { action_add_audio, action_clear_audios } from '#media/sounds/audio_state.ts';
import { stage_size, stage_type_of_size } from '#stage/stage_size.ts';
import { generate_tpx } from '../builders/generate_tpx.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { open_document } from '../open_document.ts';
import type {
  ActorRecord,
  AudioRecord,
  GroupRecord,
  MidiEntry,
  ProjectDocument,
  SceneRecord,
  StyleRecord,
  VariableRecord,
  VideoEntry,
} from '../project_document.ts';
import { action_set_project_state } from '../project_state.ts';
import { queue_doc_task } from '../store/doc_task_queue.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { open_project } from '../testing/open_project.ts';
import { action_add_tpx_entity } from '../theatre/entity_actions.ts';
import { entity_sagas } from '../theatre/entity_sagas.ts';
import { action_add_video, action_set_stage_proportion_state } from '../theatre/theatre_actions.ts';
import { action_load_state_variable, action_update_variable_order } from '../theatre/variable_actions.ts';
import { register_doc_effects } from './register_doc_effects.ts';

const { scene, actor, group, style, variable, audio, midimusic_op, timer, video, project } = project_doc_ops;

const EDITS = 400;
const seed = Number(process.env.SEED ?? Math.floor(Math.random() * 2 ** 31));

/** The same numbers for the same seed. */
let state = seed;
function random(below: number) {
  state = (state + 0x6d2b79f5) | 0;
  let mixed = Math.imul(state ^ (state >>> 15), state | 1);
  mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
  return Math.floor((((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32) * below);
}
const pick = <T>(items: T[]): T | undefined => items[random(items.length)];
const coin = () => random(2) === 1;
/** One of these properties, so that none is brought in line by another's effect. */
const one_of = <T extends object>(props: T) => Object.fromEntries([pick(Object.entries(props)) ?? []]) as Partial<T>;
const point = () => ({ x: random(600) - 300, y: random(900) - 450 });

const theatre = () => open_document().theatre;
const no_scripts = { workspace_offset: { x: 0, y: 0 }, block_data_json: { blocks: {}, connections: {}, comments: {} } };
const placed = () => ({ ...point(), scale: 100, rotation: 0, rotation_type: 0, draggable: false, visible: true });

function new_style(): StyleRecord {
  const id = new_id();
  add_style_url(id, `data:${id}`);
  return { id, name: `style ${random(99)}`, rotate_center: point(), url: '', cdn_url: '', pivot: point() };
}

function new_actor(scene_id: string): ActorRecord {
  const costume = new_style();
  style.add_style(costume);
  return {
    ...{
      id: new_id(),
      name: `actor ${random(99)}`,
      scene: scene_id,
      styles: [costume.id],
      current_style_id: costume.id,
    },
    ...{ ...placed(), lock: false, editable_in_tuition_mode: true, user_change_r_c: false, ...no_scripts },
  };
}

const new_group = (scene_id: string, actors: string[]): GroupRecord => ({
  ...{ id: new_id(), name: `group ${random(99)}`, is_fold: false, is_group: actors.length !== 1 },
  ...{ actors, scene: scene_id, visible: true },
});

function new_scene(): SceneRecord {
  const background = new_style();
  style.add_style(background);
  const names = { name: `scene ${random(99)}`, screen_name: `screen ${random(99)}` };
  const styles = { styles: [background.id], current_style_id: background.id };
  return { id: new_id(), ...names, ...styles, ...placed(), actors: [], group_order: [], ...no_scripts };
}

const new_variable = (current_entity?: string): VariableRecord => ({
  ...{ id: new_id(), name: `v${random(99)}`, type: 'any', value: 0, is_global: !current_entity, current_entity },
  ...{ theme: 'common', visible: true, scale: 1, offset: { x: 0, y: 0 }, position: point() },
});

function remove_actor(id: string, group_id: string) {
  style.remove_styles(theatre().actors[id]?.styles ?? []);
  actor.remove_actor_in_group(id, group_id);
  for (const { current_entity, id: variable_id } of Object.values(open_document().variables)) {
    if (current_entity === id) variable.remove_variable(variable_id);
  }
}

function remove_scene(removed: SceneRecord) {
  for (const group_id of removed.group_order) {
    for (const id of theatre().groups[group_id]?.actors ?? []) remove_actor(id, group_id);
  }
  scene.remove_scene(removed.id, theatre().scenes_order.indexOf(removed.id));
  group.remove_groups(removed.group_order);
  style.remove_styles(removed.styles);
}

/** Every kind of edit, with whatever the project holds at that moment. */
function edit_something() {
  const doc = open_document();
  const a_scene = pick(Object.values(doc.theatre.scenes)) as SceneRecord;
  const a_group = pick(a_scene.group_order.map((id) => doc.theatre.groups[id] as GroupRecord));
  const an_actor = pick(Object.values(doc.theatre.actors));
  const owner = an_actor && coin() ? an_actor : a_scene;
  const a_style = pick(owner.styles) as string;
  const a_variable = pick(Object.keys(doc.variables));
  const a_sound = pick(Object.keys(doc.audio));
  const [, a_piece] = pick(doc.midimusic) ?? [];
  const a_video = pick(Object.keys(doc.theatre.videos));
  const place = (list: unknown[]) => random(list.length);

  const edits: (() => unknown)[] = [
    () => scene.add_scene(new_scene(), random(doc.theatre.scenes_order.length + 1)),
    () => doc.theatre.scenes_order.length > 1 && remove_scene(a_scene),
    () => scene.move_scene(place(doc.theatre.scenes_order), place(doc.theatre.scenes_order)),
    () =>
      scene.set_scene_props_value(
        a_scene.id,
        one_of({ screen_name: `screen ${random(99)}`, name: `scene ${random(99)}`, visible: coin() }),
      ),
    () => {
      const { width, height } = pick(Object.values(stage_size)) ?? doc.size;
      scene.set_scene_scale(width, height);
    },
    () => {
      const added = new_actor(a_scene.id);
      actor.add_actor(added, new_group(a_scene.id, [added.id]), a_scene.id, random(a_scene.group_order.length + 1));
    },
    () => a_group && actor.copy_actor_in_group(new_actor(a_scene.id), a_group.id, random(a_group.actors.length + 1)),
    () => a_group?.actors[0] && remove_actor(a_group.actors[0], a_group.id),
    () =>
      an_actor &&
      actor.set_actor_props(
        an_actor.id,
        one_of({
          ...{ ...point(), name: `actor ${random(99)}`, visible: coin(), lock: coin(), scale: random(200) },
          ...{ rotation: random(3), rotation_type: random(3), draggable: coin(), editable_in_tuition_mode: coin() },
        }),
      ),
    () => {
      const to = pick(a_scene.group_order) as string;
      const length = (doc.theatre.groups[to]?.actors.length ?? 0) + (to === a_group?.id ? 0 : 1);
      if (a_group?.actors.length) actor.move_actor(a_group.id, place(a_group.actors), to, random(length));
    },
    () => group.add_group(new_group(a_scene.id, []), a_scene.id, random(a_scene.group_order.length + 1)),
    () =>
      a_group &&
      group.set_group(a_group.id, one_of({ name: `group ${random(99)}`, is_fold: coin(), is_group: coin() })),
    () => a_group && group.move_group(a_scene.id, place(a_scene.group_order), place(a_scene.group_order)),
    () => group.set_group_order_in_scene(a_scene.id, a_scene.group_order.toReversed()),
    () =>
      a_group?.actors.length === 0 &&
      group.remove_group(a_group.id, a_scene.id, a_scene.group_order.indexOf(a_group.id)),
    () => style.add_style(new_style(), owner.id, random(owner.styles.length + 1)),
    () => owner.styles.length > 1 && style.remove_style(owner.id, a_style),
    () => style.edit_style({ ...new_style(), id: a_style, adaptive: coin() }),
    () =>
      style.set_style_props(a_style, one_of({ name: `style ${random(99)}`, adaptive: coin(), rotate_center: point() })),
    () => style.set_current_style_id(owner.id, a_style),
    () => style.set_style_order(owner.styles.toReversed(), owner.id),
    () => style.move_style(owner.id, place(owner.styles), place(owner.styles)),
    () => variable.add_variable(new_variable(coin() ? an_actor?.id : undefined)),
    () => variable.add_variables_by_copy([new_variable(), new_variable()]),
    () => a_variable && variable.remove_variable(a_variable),
    () => a_variable && variable.set_variable({ variable_id: a_variable, edit_type: 'value', value: random(9) }),
    () => a_variable && variable.set_variable({ variable_id: a_variable, edit_type: 'name', name: `v${random(99)}` }),
    () => a_variable && variable.set_variable_order(place(doc.variable_order), place(doc.variable_order)),
    () => {
      const sound = { id: new_id(), name: `sound ${random(99)}`, effects: [], playback_rate: 100, volume: 100 };
      audio.add_audio(sound as unknown as AudioRecord);
    },
    () => a_sound && audio.remove_audio(a_sound),
    () => a_sound && audio.set_audio(a_sound, 'volume', random(100)),
    () => a_sound && audio.set_audio_order(place(doc.audio_order), place(doc.audio_order)),
    () => {
      const piece = { id: new_id(), name: 'song', data: { header: { name: 'song', tempos: [] } }, vol: 100, mode: 0 };
      midimusic_op.add_midimusic(piece as unknown as MidiEntry, random(doc.midi_order.length + 1));
    },
    () => a_piece && midimusic_op.remove_midimusic(a_piece),
    () => a_piece && midimusic_op.edit_midimusic(a_piece.id, 'name', `song ${random(99)}`),
    () => a_piece && midimusic_op.set_midimusic_order(place(doc.midi_order), place(doc.midi_order)),
    () => timer.add_timer(point(), 1),
    () => doc.theatre.timer?.position && timer.set_timer_position(point()),
    () => doc.theatre.timer && timer.remove_timer(),
    () => {
      const clip = { id: new_id(), name: 'clip', url: 'x', visible: true, ...point(), width: 1, height: 1, scale: 1 };
      video.add_video(clip as VideoEntry);
    },
    () =>
      a_video &&
      video.set_video_props(a_video, one_of({ ...point(), scale: 2, name: `clip ${random(99)}`, visible: coin() })),
    () => a_video && video.remove_video(a_video),
    () => project.set_project_name(`project ${random(99)}`),
  ];
  pick(edits)?.();
}

/** What follows from a change may itself change the project, and that has to be followed too. */
async function all_effects() {
  for (let round = 0; round < 3; round++) await new Promise<void>((done) => queue_doc_task(done));
}

/** Fills the store as opening a file does. */
function load(doc: ProjectDocument) {
  project_doc_adapter.createDocFromTPX(doc);
  const { scenes_order, ...saved } = doc.theatre;
  const current_scene = scenes_order[0] ?? '';
  const actions = [
    action_clear_audios(),
    ...Object.values(doc.audio).map((sound) => {
      const { id, name, playback_rate, volume, effects } = sound;
      return action_add_audio({ id, name, playback_rate, volume, effects, loaded: 'loading', is_playing: false });
    }),
    action_update_audio_order(doc.audio_order),
    action_clear_midis(),
    ...doc.midimusic.map(([, piece]) => action_add_midi(piece)),
    ...doc.midi_order.map((midi_id, midi_index) => action_add_midi_to_order({ midi_id, midi_index })),
    action_load_state_variable(doc.variables),
    action_update_variable_order(doc.variable_order),
    action_set_stage_proportion_state({ ...doc.size, stage_type: stage_type_of_size(doc.size) }),
    action_add_tpx_entity({ ...saved, scenes_order, videos: {}, current_scene, current_entity: current_scene }),
    ...Object.values(doc.theatre.videos).map((clip) => action_add_video({ video: clip })),
    action_set_project_state({ work_name: doc.project_name }),
  ];
  for (const action of actions) app_store.dispatch(action);
}

function slices() {
  const {
    theatre_state,
    variable_state,
    variable_order_state,
    audio_state,
    audio_order_state,
    midi_state,
    project_state,
  } = app_store.get_state();
  const { current_scene, current_entity, ...shown } = theatre_state;
  return structuredClone({
    ...{ theatre: { ...shown, set_pallete_color: undefined }, variable_state, variable_order_state },
    ...{ audio_state, audio_order_state, midis: midi_state.midis, midi_order: midi_state.midi_order },
    work_name: project_state.work_name,
  });
}

beforeAll(() => {
  register_doc_effects();
  app_store.run_flow(entity_sagas);
});

test(`after any edits the store is as if the saved project had just been opened (SEED=${seed})`, async () => {
  const log = vi.spyOn(console, 'error');
  load(open_project());
  for (let edit = 0; edit < EDITS; edit++) {
    edit_something();
    // Some edits come while the effects of earlier ones still wait.
    if (coin()) await all_effects();
  }
  await all_effects();
  const after_edits = slices();
  load(generate_tpx());
  expect(after_edits).toEqual(slices());
  expect(log).not.toHaveBeenCalled();
});
