import type { DropdownOption } from '#plyk';
import { dial, menu, number, picker_shadow, project_menu, value, WORDS, words } from './building/arguments.ts';
import { blocks_of, reporter, statement } from './building/block_table.ts';
import { BlockColor, get_num_svg } from './building/option_icons.ts';
import { add_entry, choices, EMPTY_OPTION, increase_or_decrease, LINE, option } from './building/options.ts';
import { get_block_data_provider as provider } from './building/provider_slot.ts';

const SOUND = ['String', 'Number'];

/** The sounds to choose from, numbered; `with_all` offers "all sounds" too. */
function audio_options(with_all = false): DropdownOption[] {
  const sounds = provider()
    .get_audio_dropdown()
    .map((sound, index) => ({ ...sound, icon: get_num_svg(BlockColor.audio, index + 1) }));
  return [
    add_entry('audio'),
    ...(with_all ? [LINE, option('ALL_AUDIOS', 'all')] : []),
    ...(sounds.length > 0 ? [LINE, ...sounds] : [EMPTY_OPTION]),
  ];
}

/** Older blocks name their sound themselves; "nothing" is what they store when there is none. */
function older_audio_options(): DropdownOption[] {
  const sounds = provider().get_audio_dropdown();
  return sounds.length > 0 ? sounds : [{ type: 'basic', text: '?', value: 'nothing' }];
}

const one_sound = value('audio', SOUND, picker_shadow('get_audios'));
const some_sound = value('audio', SOUND, picker_shadow('get_whole_audios'));
const older_sound = project_menu('audio', 'audio', older_audio_options);
const volume_or_rate = menu('audio_key', choices(['VOICE_VOLUME', 'volume'], ['VOICE_RATE', 'rate']));
const beats = number('beats', 1, '0');
const languages = choices(
  ['ENGLISH', 'english'],
  ['CHINESE', 'chinese'],
  ['FRENCH', 'french'],
  ['SPANISH', 'spanish'],
  ['JAPANESE', 'japanese'],
);
const heard_language = menu('lang', choices(['CHINESE', 'zh-hans'], ['ENGLISH', 'en']));
/** Middle of the piano, by its place in the list of notes. */
const MIDDLE_NOTE = '<field name="midi">39</field>';

/** What takes time or goes on by itself can't be in a warp. */
const not_in_warp = { extensions: ['disable_inside_warp_loop'] };

export const sound_blocks = blocks_of('SOUND_HUE', {
  play_audio_2: { ...statement('PLAY_AUDIO_2', one_sound), ...not_in_warp },
  play_audio_and_wait_2: statement('PLAY_AUDIO_AND_WAIT_2', one_sound),
  set_volume_or_rate_2: {
    ...statement('SET_VOLUME_OR_RATE_2', some_sound, volume_or_rate, dial('audio_value', 100, '0,100')),
    extensions: ['set_volume_or_rate'],
  },
  change_volume_or_rate_2: statement(
    'CHANGE_VOLUME_OR_RATE_2',
    some_sound,
    volume_or_rate,
    menu('increase', increase_or_decrease),
    number('audio_value', 10),
  ),
  stop_audio_2: { ...statement('STOP_AUDIO', some_sound), ...not_in_warp },
  play_words_audio: { ...statement('PLAY_WORDS_AUDIO', words('text', '%{BKY_HELLO}')), ...not_in_warp },
  play_words_audio_wait: statement('PLAY_WORDS_AUDIO_WAIT', words('text', '%{BKY_HELLO}')),
  voice_recognition: statement('VOICE_RECOGNITION', heard_language),
  self_ask_listen: statement('SELF_ASK_LISTEN', words('text', '%{BKY_YOUR_NAME}'), heard_language),
  get_voice_answer: reporter(['Number', 'String'], 'GET_VOICE_ANSWER'),
  self_ask_record: statement('SELF_ASK_RECORD', words('TEXT', '%{BKY_YOUR_NAME}', WORDS)),
  play_ask_record: { ...statement('PLAY_ASK_RECORD'), ...not_in_warp },

  // Stand in inputs only. They are the colour of looks, as they always were.
  get_audios: {
    ...reporter(
      SOUND,
      '%1',
      project_menu(
        'sound_id',
        'audio',
        () => audio_options(),
        () => audio_options().length - 1,
      ),
    ),
    colour: '%{BKY_APPEARANCE_HUE}',
  },
  get_whole_audios: {
    ...reporter(
      SOUND,
      '%1',
      project_menu('sound_id', 'audio', () => audio_options(true), 2),
    ),
    colour: '%{BKY_APPEARANCE_HUE}',
  },

  // Of older projects; the toolbox offers them no more.
  midi_get: {
    ...reporter(
      'Number',
      'MIDI_GET',
      menu('midi', () => provider().get_num_notes_dropdown(), 'piano'),
    ),
    toolbox: MIDDLE_NOTE,
  },
  midi_play_note: statement(
    'MIDI_PLAY_NOTE',
    menu('note', () => provider().get_notes_dropdown(), 'piano'),
    beats,
  ),
  midi_play_num_note: statement(
    'MIDI_PLAY_NUM_NOTE',
    value('num_note', 'Number', picker_shadow('midi_get', MIDDLE_NOTE)),
    beats,
  ),
  midi_wait: statement('MIDI_WAIT', beats),
  set_speaking_language: statement('SET_SPEAKING_LANGUAGE', menu('language', languages)),
  stop_all_audios: { ...statement('STOP_ALL_AUDIOS'), ...not_in_warp },
  play_audio: { ...statement('PLAY_AUDIO', older_sound), ...not_in_warp },
  play_audio_and_wait: statement('PLAY_AUDIO_AND_WAIT', older_sound),
  set_volume_or_rate: {
    ...statement('SET_VOLUME_OR_RATE', older_sound, volume_or_rate, number('audio_value', 100)),
    extensions: ['set_volume_or_rate'],
  },
  change_volume_or_rate: statement('CHANGE_VOLUME_OR_RATE', older_sound, volume_or_rate, number('audio_value', 10)),
});
