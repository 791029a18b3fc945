import './midi_painter.css';
import '#ui_kit/icons/midi_painter_icons.ts';
import { useEffect, useState } from 'react';
import { download_file } from '#app/utils/files.ts';
import type { RawMidi } from '#features/midi/piece.ts';
import { write_vxmid } from '#features/midi/piece_file.ts';
import { backing_tracks, instruments } from '#features/midi/playback/resources.ts';
import { play_note } from '#features/midi/playback/voices.ts';
import { DialogFrame } from '#ui_kit/dialogs/dialog_frame.tsx';
import { useDraft } from '#ui_kit/drafts.ts';
import { ZuiToast } from '#ui_kit/notices/zui_toast.tsx';
import { GridContainer } from './grid/grid_container.tsx';
import { NoteGridModel } from './grid/note_grid_model.ts';
import { NoteGridTool } from './grid/note_grid_tool.ts';
import { MidiPainterMode } from './grid/rows.ts';
import { read_example } from './help/examples.ts';
import { ask_first, getMessage } from './messages.ts';
import { buildMidiJson, read_piece } from './painted_piece.ts';
import { PainterHeader } from './painter_header.tsx';
import { MidiControlPanel, type PanelPopup } from './panel/control_panel.tsx';
import { usePlayer } from './use_player.ts';

type MidiPainterProps = {
  /** The piece to edit, as it is when the painter opens; none for a new one. */
  midiJSON: RawMidi | undefined;
  mode: number | undefined;
  onSave: (midiJSON: RawMidi, mode: MidiPainterMode) => void;
  onClose: () => void;
};

/** A new piece opens in the mode that was used last. */
let last_mode: MidiPainterMode = MidiPainterMode.COMPLEX;

/** The piano roll, in which one piece is composed. */
export function MidiPainter({ midiJSON, mode: saved_mode, onSave, onClose }: MidiPainterProps) {
  const [opened] = useState(() => ({ ...read_piece(midiJSON), header: midiJSON?.header }));
  const [settings, set_settings] = useState(opened.settings);
  const [mode, set_mode] = useState<MidiPainterMode>(() => {
    if (!midiJSON) return last_mode;
    return saved_mode === MidiPainterMode.SIMPLE ? saved_mode : MidiPainterMode.COMPLEX;
  });
  /** Counts the examples that have replaced the grid. */
  const [{ tool, edition }, set_grid] = useState(() => ({
    tool: new NoteGridTool(new NoteGridModel(opened.notes, mode)),
    edition: 0,
  }));
  const [anchor, set_anchor] = useState(0);
  const [popup, set_popup] = useState<PanelPopup>();
  const { player, step, play, stop } = usePlayer();
  const { model } = tool;
  const is_changed = () =>
    model.notes.length > 0 &&
    JSON.stringify([model.notes, settings]) !== JSON.stringify([opened.notes, opened.settings]);
  useDraft('music', is_changed);

  useEffect(() => {
    last_mode = mode;
  }, [mode]);
  useEffect(() => {
    void instruments.init(settings.inst);
    void backing_tracks.init(settings.obb);
    tool.on_new_note = (name) => play_note(settings.inst, name);
  }, [settings, tool]);

  function interrupt() {
    stop();
    set_popup(undefined);
    return player !== undefined || popup !== undefined;
  }

  function toggle_play() {
    const piece = buildMidiJson(model, settings);
    if (player) stop();
    else if (piece) void play(piece, anchor);
  }

  function change_mode(chosen: MidiPainterMode) {
    if (chosen === mode) return;
    model.set_mode(chosen);
    tool.clipboard = [];
    set_mode(chosen);
  }

  /** Hands the piece on, or says that there is none yet. */
  function finish(way: 'save' | 'download', take: (piece: RawMidi) => void) {
    stop();
    const piece = buildMidiJson(model, settings, opened.header);
    if (piece) take(piece);
    else ZuiToast.custom({ content: getMessage(`midi/painter/${way}/alert`), uniqueType: `alert_${way}` });
  }
  const download = (piece: RawMidi) =>
    download_file(`${piece.header.name}.vxmid`, new Blob([write_vxmid(piece, mode)]));

  function give_up_notes(question: 'close' | 'add', would_lose: boolean, go_on: () => void) {
    stop();
    if (would_lose) ask_first(question, go_on);
    else go_on();
  }

  async function load_example(name: string, on_loaded: () => void) {
    const { notes } = model;
    const example = read_piece(await read_example(`docs/demo/${name}`));
    // Whoever has gone on composing meanwhile keeps that.
    if (example.notes.length === 0 || model.notes !== notes) return;
    const tool = new NoteGridTool(new NoteGridModel(example.notes, MidiPainterMode.COMPLEX));
    set_grid(({ edition }) => ({ tool, edition: edition + 1 }));
    set_mode(MidiPainterMode.COMPLEX);
    set_settings(example.settings);
    set_anchor(0);
    on_loaded();
  }

  return (
    <DialogFrame
      class_name={`music-painter-main ${mode === MidiPainterMode.SIMPLE ? 'simple' : 'complex'}`}
      close_btn={false}
      on_request_close={onClose}
    >
      <PainterHeader
        settings={settings}
        step={step}
        on_help={stop}
        add_example={(name, on_loaded) =>
          give_up_notes('add', model.notes.length > 0, () => load_example(name, on_loaded))
        }
        onClose={() => give_up_notes('close', is_changed(), onClose)}
      />
      <GridContainer key={edition} {...{ tool, anchor, set_anchor, player, interrupt }} />
      <MidiControlPanel
        {...{ settings, set_settings, mode, change_mode, popup, toggle_play }}
        is_playing={player !== undefined}
        set_popup={(shown) => {
          if (shown) stop();
          set_popup(shown);
        }}
        download={() => finish('download', download)}
        add={() => finish('save', (piece) => onSave(piece, mode))}
      />
    </DialogFrame>
  );
}
