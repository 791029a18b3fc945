import { look_up } from '../scratch_values.ts';
import { arithmetic, block, holding, number, socket } from './block_xml.ts';
import type { Converters, SourceBlock } from './source_block.ts';

const LANGUAGES = { en: 'english', fr: 'french', ja: 'japanese', es: 'spanish', 'es-419': 'spanish' };

/** Scratch counts MIDI notes; the note block counts the keys of a piano from this note: 0 in its menu, 1 as a number. */
const LOWEST_KEY = 21;

function sound(source: SourceBlock) {
  const sound_id = source.scope.sound_ids.get(source.literal('SOUND_MENU')) ?? '?';
  return socket('get_audios', { sound_id }, source.reporter('SOUND_MENU'));
}

function note(source: SourceBlock) {
  const reporter = source.reporter('NOTE');
  const midi = Math.round(Number(source.literal('NOTE')) || 60) - LOWEST_KEY;
  return socket('midi_get', { midi }, reporter && arithmetic(holding(reporter), 'MINUS', number(LOWEST_KEY - 1)));
}

export const sound_converters: Converters = {
  sound_playuntildone: (b) => block('play_audio_and_wait_2', { audio: sound(b) }),
  sound_play: (b) => block('play_audio_2', { audio: sound(b) }),
  sound_stopallsounds: () => block('stop_all_audios'),
  music_restForBeats: (b) => block('midi_wait', { beats: b.number('BEATS') }),
  music_playNoteForBeats: (b) => block('midi_play_num_note', { num_note: note(b), beats: b.number('BEATS') }),
  text2speech_speakAndWait: (b) => block('play_words_audio', { text: b.text('WORDS') }),
  text2speech_setLanguage: (b) =>
    block('set_speaking_language', { language: look_up(LANGUAGES, b.menu('LANGUAGE')) ?? 'english' }),
};
