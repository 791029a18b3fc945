import { useAppSelector } from '#app/store/app_store.ts';
import { close_midi_painter, save_painted_piece } from '#features/midi/project_pieces.ts';
import { MidiPainter } from '../midi_painter.tsx';

/** Gives the painter the piece that is edited, and the project what comes of it. */
export function MidiPainterHost() {
  const edited = useAppSelector(({ midi_state }) => midi_state.midis.get(midi_state.editing_midi_id));
  // The notes' header may still have an older name, or one that also tells the instrument.
  const piece = edited?.data && { ...edited.data, header: { ...edited.data.header, name: edited.name } };
  return <MidiPainter midiJSON={piece} mode={edited?.mode} onSave={save_painted_piece} onClose={close_midi_painter} />;
}
