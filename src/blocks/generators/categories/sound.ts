import {
  type BlockReader,
  bare_call,
  type ConverterTable,
  EMPTY_TEXT,
  field,
  input,
  quoted,
  quoted_field,
  type Row,
  signed,
  statement,
  statement_as_value,
  word_for,
} from '../converter_table.ts';
import { sound_name } from '../project_names.ts';
import { quote_plain, statement_call } from '../text_builders.ts';

/** Older blocks hold the sound in a field, newer ones in a menu that a value may cover. */
function sound(read: BlockReader) {
  const plugged = read.block.get_input_target_block('audio');
  const id = plugged ? plugged.get_field_value('sound_id') : read.field('audio');
  return id === null ? read.input('audio', EMPTY_TEXT) : quote_plain(sound_name(id));
}

const with_sound =
  (name: string): Row =>
  (read) => {
    const code = sound(read);
    return code === "'?'" ? '' : statement_call(name, [code]);
  };

const tune = (name: string) => statement(name, sound, quoted_field('audio_key'), signed(input('audio_value', 0)));
const words = input('text', EMPTY_TEXT, "'你好'");
const question = (name: string) => input(name, EMPTY_TEXT, "'你的名字是?'");
const speech_language = quoted(word_for('lang', { 'zh-hans': 'Chinese', en: 'English' }));

export const sound_converters: ConverterTable = {
  play_audio: with_sound('play_audio'),
  play_audio_2: with_sound('play_audio'),
  play_audio_and_wait: with_sound('play_audio_and_wait'),
  play_audio_and_wait_2: with_sound('play_audio_and_wait'),
  stop_audio_2: with_sound('stop_audio'),
  stop_all_audios: statement('stop_all_sound'),
  set_volume_or_rate: tune('set_volume_or_rate'),
  set_volume_or_rate_2: tune('set_volume_or_rate'),
  change_volume_or_rate: tune('change_volume_or_rate'),
  change_volume_or_rate_2: tune('change_volume_or_rate'),

  midi_play_note: statement('play_note_for_beat', field('note'), input('beats', 0)),
  midi_play_num_note: statement('play_note_for_beat', input('num_note', '', 1), input('beats', 0)),
  midi_get: (read) => read.atom(String(Number(read.field('midi')) + 1)),
  midi_wait: statement('stop_note_for_beat', input('beats', 0, 1)),

  play_words_audio: statement('speak_word', words),
  play_words_audio_wait: statement('speak_word_and_wait', words),
  set_speaking_language: statement('set_speaking_language', quoted_field('language')),
  self_ask_record: statement('record_answer_of', question('TEXT')),
  play_ask_record: statement('play_recording'),
  enable_voice_detection: statement((read) => `${read.field('state') === 'open' ? 'en' : 'dis'}able_voice_detection`),
  voice_recognition: statement('recognize_word', speech_language),
  self_ask_listen: statement('recognize_answer_of', question('text'), speech_language),
  get_voice_answer: { js: bare_call('get_recognize_answer'), py: statement_as_value('get_recognize_answer') },
};
