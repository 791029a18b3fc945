import type { ImageChecks } from '#app/images/image_checks.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { by_id } from '#app/utils/by_id.ts';
import { show_refused_images } from '#assets/images/show_refused_images.ts';
import { is_broken_style } from '#assets/resources/broken_styles.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { receive_copies } from '#document/entities/copied_records.ts';
import { add_copied_variables } from '#document/entities/local_variables.ts';
import { new_single_actor_group } from '#document/entities/new_records.ts';
import { existing_scene } from '#document/entities/place.ts';
import { reid_imported_entities } from '#document/entities/reid_package.ts';
import { select_added } from '#document/entities/selection.ts';
import { insert_style, load_style } from '#document/entities/styles.ts';
import { init_extensions_for_toolbox } from '#document/extensions/extension_loader.ts';
import { unique_dash_name } from '#document/naming/dash_unique_names.ts';
import { unique_numbered_name_capped } from '#document/naming/unique_names.ts';
import { open_document } from '#document/open_document.ts';
import type { ActorRecord, AudioRecord, StyleRecord } from '#document/project_document.ts';
import { publish_resources } from '#document/publish_resources.ts';
import { style_summary } from '#document/theatre/theatre_records.ts';
import { MIDI_NUM_LIMIT } from '#features/midi/midi_state.ts';
import { load_project_sounds, new_package_sounds } from '#features/sounds/audio_resources.ts';
import { TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { define_unknown_blocks_of } from '#files/load/unknown_blocks.ts';
import { Plyk } from '#plyk';
import { stop_if_running } from '#runtime/control/run_control.ts';
import type { TpxpImportBatch } from './merge_packages.ts';
import { check_duplicate_variables, combine_duplicated_variables, names_of } from './variable_conflicts.ts';

const { dispatch } = app_store;

/** Sounds keep their ids, so one that the project has is not added twice. */
function merge_package_sounds(sounds: ReturnType<typeof new_package_sounds>) {
  const own = open_document().audio;
  const added: AudioRecord[] = [];
  for (const { sound, url } of sounds.filter(({ sound }) => !own[sound.id])) {
    const name = unique_numbered_name_capped([...Object.values(own), ...added], sound.name);
    added.push({ ...sound, name, cdn_url: url || sound.cdn_url });
  }
  load_project_sounds(by_id(added), 'tpxp');
}

function merge_package_midis(pieces: TpxpImportBatch['midimusic']) {
  const own = () => open_document().midimusic.map(([, piece]) => piece);
  let has_filtered = false;
  let is_full = false;
  for (const [id, piece] of pieces) {
    if (own().some((other) => other.id === id)) has_filtered = true;
    else if (own().length >= MIDI_NUM_LIMIT) is_full = true;
    else {
      const name = unique_dash_name(piece.name || 'MIDI', names_of(own()));
      const data = { ...piece.data, header: { ...piece.data.header, name } };
      project_doc_ops.midimusic_op.add_midimusic({ ...piece, id, name, data }, open_document().midi_order.length);
    }
  }
  if (is_full) dispatch(show_toast({ content: 'midimusic/midi_panel/outrange', type: 'error' }));
  if (has_filtered) dispatch(show_toast({ content: 'midimusic/midi_panel/filter' }));
}

function add_actor(imported: ActorRecord, scene: string) {
  const actor = { ...receive_copies([imported], scene)(imported), scene };
  // A teacher may have hidden it from another class: what a class adds, it sees.
  if (app_store.get_state().switch_mode_dialog_states.current_mode === TuitionMode.STUDENT)
    actor.editable_in_tuition_mode = true;
  project_doc_ops.actor.add_actor(actor, new_single_actor_group(actor.id, scene), scene);
}

/**
 * Puts the actors on top of the current scene. All that takes time is done before the first of them is added. Rejects
 * when the project is gone by then. Gives the names of the variables that became one with the project's.
 */
export async function add_tpxp_to_project(
  batch: TpxpImportBatch,
  combines: boolean,
  project: AbortSignal,
  checks: ImageChecks,
) {
  const { theatre, variables, audio, midimusic } = reid_imported_entities(batch);
  const switches = get_toolbox_manager().get_toolbox_state_from_entity(theatre.entity, 'tpxp');
  await init_extensions_for_toolbox(switches);
  const load = (style: StyleRecord) => load_style(style_summary(style), style.url || style.cdn_url, checks);
  const styles = await Promise.all(Object.values(theatre.styles).map(load));
  const sounds = new_package_sounds(audio);
  await publish_resources([...styles, ...sounds]);
  project.throwIfAborted();

  stop_if_running();
  for (const style of styles) insert_style(style);
  const scene = existing_scene();
  const actors = Object.values(theatre.entity);
  // Only now: co-editors may have added or removed some while the user was asked.
  const { accepted, duplicates, renamed } = check_duplicate_variables(Object.values(variables), open_document());
  if (combines) combine_duplicated_variables(duplicates, actors, open_document());
  for (const actor of actors) add_actor(actor, scene);
  add_copied_variables(by_id(combines ? accepted : [...accepted, ...renamed]));
  merge_package_sounds(sounds);
  merge_package_midis(midimusic);
  const { position, scale } = theatre.timer;
  if (position && scale) {
    project_doc_ops.timer.add_timer(position, scale);
    editor_parts.stage.set_timer_visibility(true);
  }

  const has_unknown_blocks = Plyk.mainWorkspace && define_unknown_blocks_of(actors, open_document().theatre);
  select_added(actors.at(-1)?.id ?? scene);
  if (has_unknown_blocks) dispatch(show_toast({ content: 'open_project_error/invalid_blocks' }));
  show_refused_images(checks.refused);
  const refused = checks.refused.map(({ name }) => name);
  if (styles.some(({ style }) => is_broken_style(style.id) && !refused.includes(style.name))) {
    dispatch(show_toast({ content: 'upload_error/partial_error', type: 'error' }));
  }
  return combines ? names_of(duplicates) : [];
}
