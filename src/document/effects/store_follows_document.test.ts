import { beforeAll, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { install_toolbox } from '#blocks/toolbox/toolbox_feature.ts';
import { apply_ops, changes_between } from '#coll';
import { install_midi } from '#features/midi/midi_feature.ts';
import { action_add_midi, action_clear_midis, action_reorder_midi } from '#features/midi/midi_state.ts';
import { audio_effects } from '#features/sounds/audio_effects.ts';
import { action_update_audio_order } from '#features/sounds/audio_order_state.ts';
import { action_add_audio, action_clear_audios } from '#features/sounds/audio_state.ts';
import { install_video } from '#features/video/video_feature.ts';
import { generate_tpx } from '../builders/generate_tpx.ts';
import { open_document } from '../open_document.ts';
import type { ProjectDocument } from '../project_document.ts';
import { action_set_project_state } from '../project_state.ts';
import { stage_type_of_size } from '../stage_size.ts';
import type { DocOpList } from '../store/doc_op.ts';
import { queue_doc_task } from '../store/doc_task_queue.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { open_project } from '../testing/open_project.ts';
import { random_edits } from '../testing/random_edits.ts';
import { action_add_tpx_entity } from '../theatre/entity_actions.ts';
import { entity_sagas } from '../theatre/entity_sagas.ts';
import { action_add_video, action_set_stage_proportion_state } from '../theatre/theatre_actions.ts';
import { action_load_state_variable, action_update_variable_order } from '../theatre/variable_actions.ts';
import { register_doc_effects } from './register_doc_effects.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#blocks/engine/references/block_references.ts');
vi.mock('#features/video/video_extension.ts', () => ({ start_video() {} }));

const EDITS = 400;
const seed = Number(process.env.SEED ?? 1);

/** What follows from a change may itself change the project, and that has to be followed too. */
async function all_effects() {
  for (let round = 0; round < 3; round++) await new Promise<void>((done) => queue_doc_task(done));
}

/** Fills the store as opening a file does. */
function load(saved: ProjectDocument) {
  project_doc_adapter.createDocFromTPX(saved);
  const doc = open_document();
  const { scenes_order, ...theatre } = doc.theatre;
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
    action_reorder_midi([...doc.midi_order]),
    action_load_state_variable(doc.variables),
    action_update_variable_order(doc.variable_order),
    action_set_stage_proportion_state({ ...doc.size, stage_type: stage_type_of_size(doc.size) }),
    action_add_tpx_entity({ ...theatre, scenes_order, videos: {}, current_scene, current_entity: current_scene }),
    ...Object.values(doc.theatre.videos).map((clip) => action_add_video({ video: clip })),
    action_set_project_state({ work_name: doc.project_name }),
  ];
  for (const action of actions) app_store.dispatch(action);
}

/** What the store knows of the project, but for what the user has selected. */
function slices() {
  const state = app_store.get_state();
  const { current_scene, current_entity, set_pallete_color, ...theatre } = state.theatre_state;
  return structuredClone({
    theatre,
    variables: state.variable_state,
    variable_order: state.variable_order_state,
    sounds: state.audio_state,
    sound_order: state.audio_order_state,
    midis: state.midi_state.midis,
    midi_order: state.midi_state.midi_order,
    work_name: state.project_state.work_name,
  });
}

beforeAll(() => {
  register_doc_effects();
  install_toolbox();
  project_doc_adapter.registerEffects(audio_effects, 'audio');
  install_midi();
  install_video();
  entity_sagas();
});

test.each(['the user', 'a co-editor'])(
  `after any edits of %s the store is as if the saved project had just been opened (SEED=${seed})`,
  async (who) => {
    const log = vi.spyOn(console, 'error');
    load(open_project());
    const edit_something = random_edits(seed);
    const relay = vi.spyOn(project_doc_adapter, 'applyOpFromIDE');
    /** Others get what differs between two states of the document. */
    function from_co_editor(edit: DocOpList) {
      const doc = open_document();
      const ops = changes_between(doc, apply_ops(doc, edit));
      // Otherwise, whoever has missed it would have to load the whole project again.
      expect(project_doc_adapter.can_follow(ops)).toBe(true);
      project_doc_adapter.applyOpFromServer(ops, '7');
    }
    if (who !== 'the user') relay.mockImplementation(from_co_editor);
    for (let edit = 0; edit < EDITS; edit++) {
      edit_something();
      // Some edits come while the effects of earlier ones still wait.
      if (edit % 3 === 0) await all_effects();
    }
    await all_effects();
    relay.mockRestore();
    const after_edits = slices();
    load(generate_tpx());
    expect(after_edits).toEqual(slices());
    expect(log).not.toHaveBeenCalled();
  },
);
