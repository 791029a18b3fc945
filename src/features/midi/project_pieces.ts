/** The ways in which a piece enters the project, or the painter. */
import { v4 as new_id } from 'uuid';
import { get_intl } from '#app/i18n/intl.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { hide_toast, show_toast } from '#app/store/toast_state.ts';
import { file_extension } from '#app/utils/files.ts';
import { read_as_text } from '#app/utils/read_files.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { unique_dash_name } from '#document/naming/dash_unique_names.ts';
import { open_document } from '#document/open_document.ts';
import type { MidiEntry } from '#document/project_document.ts';
import { document_is_in_place } from '#document/publish_resources.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import {
  action_set_editing_midi,
  action_set_midi_painter_state,
  MIDI_NUM_LIMIT,
  MidiPainterState,
} from './midi_state.ts';
import { stop_preview } from './panel/preview.ts';
import { INIT_NAME, type RawMidi } from './piece.ts';
import { read_vxmid } from './piece_file.ts';

const LOADING_TOAST = 'midi_import_loading';

const tell = (id: string, type: string) =>
  app_store.dispatch(show_toast({ content: `midimusic/midi_panel/${id}`, type }));

/** The name, numbered if a piece other than `own_id` has it. */
export const unique_piece_name = (name: string, own_id?: string) =>
  unique_dash_name(
    name,
    open_document().midimusic.flatMap(([id, piece]) => (id === own_id ? [] : piece.name)),
  );

/** Tells the user if there is none. */
export function has_room() {
  if (open_document().midi_order.length < MIDI_NUM_LIMIT) return true;
  tell('outrange', 'error');
  return false;
}

const named = (data: RawMidi, name: string): RawMidi => ({ ...data, header: { ...data.header, name } });

/** Adds a piece under a free name. */
function add_piece(piece: Omit<MidiEntry, 'id'>, index = open_document().midi_order.length): MidiEntry {
  const name = unique_piece_name(piece.name);
  const added = { ...piece, id: new_id(), name, data: named(piece.data, name) };
  project_doc_ops.midimusic_op.add_midimusic(added, index);
  return added;
}

export function copy_piece(piece: MidiEntry) {
  if (has_room()) add_piece(structuredClone(piece), open_document().midi_order.indexOf(piece.id) + 1);
}

export async function import_piece(file: File) {
  if (file_extension(file.name) !== 'vxmid') return void tell('error_ext', 'error');
  app_store.dispatch(show_toast({ id: LOADING_TOAST, content: 'midimusic/midi_panel/loading', type: 'loading' }));
  const text = await read_as_text(file);
  app_store.dispatch(hide_toast(LOADING_TOAST));
  if (!has_room()) return;
  try {
    const piece = read_vxmid(text);
    if (!piece) return void tell('error_ext', 'error');
    const { name } = piece.data.header;
    if (add_piece({ ...piece, name, vol: 100 }).name !== name) {
      const content = `${name} ${get_intl().formatMessage({ id: 'midimusic/midi_panel/import_rename' })}`;
      app_store.dispatch(show_toast({ content, disable_intl: true, type: 'notice' }));
    }
    tell('import_success', 'success');
  } catch {
    tell('import_failure', 'error');
  }
}

/** For the block field that waits for the piece being composed. */
let take_piece: ((midi_id: string) => void) | undefined;

/** What the painter began with, whatever the piece was called. */
let begun_with = '';

const content_of = (piece?: Pick<MidiEntry, 'data' | 'mode'>) =>
  piece ? JSON.stringify([named(piece.data, ''), piece.mode]) : '';

function show_painter(state: MidiPainterState, midi_id = '', take?: typeof take_piece) {
  take_piece = take;
  stop_preview();
  app_store.dispatch(action_set_editing_midi(midi_id));
  app_store.dispatch(action_set_midi_painter_state(state));
}

/** `take` gets the id of the new piece, if one is added. */
export function compose_piece(take?: (midi_id: string) => void) {
  if (has_room()) show_painter(MidiPainterState.NEW, '', take);
}

export function edit_piece(midi_id: string) {
  begun_with = content_of(app_store.get_state().midi_state.midis.get(midi_id));
  show_painter(MidiPainterState.EDIT, midi_id);
}

export const close_midi_painter = () => app_store.dispatch(action_set_midi_painter_state(MidiPainterState.CLOSE));

/**
 * A piece that a co-editor has deleted meanwhile is added again. One that a co-editor has edited stays as it is now, and
 * what the user has made of it is added as another.
 */
export async function save_painted_piece(data: RawMidi, mode: number) {
  await document_is_in_place();
  const { editing_midi_id, show_midi_painter } = app_store.get_state().midi_state;
  // By an earlier click, or with its project.
  if (show_midi_painter === MidiPainterState.CLOSE) return;
  // The store may not have followed a co-editor's last change yet.
  const edited = open_document().midimusic.find(([id]) => id === editing_midi_id)?.[1];
  if (edited && content_of(edited) === begun_with) {
    project_doc_ops.midimusic_op.set_midimusic({ ...edited, data: named(data, edited.name), mode });
  } else if (!edited || content_of({ data, mode }) !== begun_with) {
    const name = data.header.name === INIT_NAME ? get_intl().formatMessage({ id: 'midimusic' }) : data.header.name;
    const { id } = add_piece({ name, vol: 100, ...edited, data, mode });
    const take = take_piece;
    if (take) queue_doc_task(() => take(id));
  }
  report_click('midi音乐-确认添加midi');
  report_click(`midi音乐-记录创作midi长度-${data.duration}`);
  close_midi_painter();
}
