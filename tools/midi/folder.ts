export const MIDI_FOLDER = 'resources/offline/tavlon/midi';
