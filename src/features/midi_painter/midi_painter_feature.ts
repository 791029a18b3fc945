import { project_hooks } from '#document/project_hooks.ts';
import { MidiPainterState } from '#features/midi/midi_state.ts';
import { close_midi_painter } from '#features/midi/project_pieces.ts';
import { overlays } from '#ui_kit/overlays.tsx';

export function install_midi_painter() {
  // A piece in the making must outlast a lost connection.
  project_hooks.add({ midi_painter: { close: (keeps_drafts) => keeps_drafts || close_midi_painter() } });
  overlays.add({
    midi_painter: {
      place: 'page',
      covers_blocks: true,
      load: async () => (await import('./feature/midi_painter_host.tsx')).MidiPainterHost,
      is_shown: (state) => state.midi_state.show_midi_painter !== MidiPainterState.CLOSE,
      close: close_midi_painter,
    },
  });
}
