import {
  body,
  head_icon_field,
  menu,
  number,
  number_shadow,
  picker_shadow,
  project_menu,
  row_end,
  value,
} from '#blocks/definitions/building/arguments.ts';
import { blocks_of, hat_around, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { buttons, choice, growing, label, socket } from '#blocks/definitions/building/changing_inputs.ts';
import { BlockColor, get_num_svg } from '#blocks/definitions/building/option_icons.ts';
import { add_entry, choices, EMPTY_OPTION, LINE, option } from '#blocks/definitions/building/options.ts';
import { get_block_data_provider as provider } from '#blocks/definitions/building/provider_slot.ts';
import type { DropdownOption } from '#plyk';
import { MIDI_NUM_LIMIT } from '../midi_state.ts';
import { NOTES } from '../piece.ts';

const PIECE = ['String', 'Number'];
const COLUMNS = '1,240,1';

/** The pieces to choose from, numbered; a kind offers "all" or "any" too. */
function midimusic_options(kind?: 'all' | 'any'): DropdownOption[] {
  const pieces = provider()
    .get_midi_dropdown()
    .map((piece, index) => ({ ...piece, icon: get_num_svg(BlockColor.midimusic, index + 1) }));
  return [
    { ...add_entry('midimusic'), ...(pieces.length >= MIDI_NUM_LIMIT && { enabled: false }) },
    ...(kind ? [LINE, option(`${kind.toUpperCase()}_MIDIMUSIC`, kind)] : []),
    ...(pieces.length > 0 ? [LINE, ...pieces] : [EMPTY_OPTION]),
  ];
}

/** Starts on the newest piece. */
function picker(kind?: 'all' | 'any') {
  const options = () => midimusic_options(kind);
  return reporter(
    PIECE,
    '%1',
    project_menu('midimusic_id', 'midimusic', options, () => options().length - 1),
  );
}

const piece = (picker_type = 'get_midis') => value('midimusic', PIECE, picker_shadow(picker_type));
const head = head_icon_field('BLOCK_MIDIMUSIC_ICON');
const instruments = choices(
  ['INSTRUMENT_ELECTRONIC', 'electric'],
  ['INSTRUMENT_PIANO', 'piano'],
  ['INSTRUMENT_GUITAR', 'guitar'],
  ['INSTRUMENT_GAME', 'game'],
  ['INSTRUMENT_DREAM', 'dream'],
  ['INSTRUMENT_JOKER', 'joker'],
);
const note_options = () => NOTES.map((note, index): DropdownOption => [String(index + 1), note]);
const column_play = statement('PLAY_MIDIMUSIC_COLUMN', piece(), number('FROM', 1, COLUMNS));

export const midi_blocks = {
  ...blocks_of('APPEARANCE_HUE', {
    get_midis: picker(),
    get_whole_midis: picker('all'),
    get_any_midis: picker('any'),
    get_notes: reporter('Number', '%1', menu('note', note_options, 'note')),
  }),
  ...blocks_of('SOUND_HUE', {
    on_midimusic_play_note: hat_around(
      'ON_MIDIMUSIC_PLAY_NOTE',
      head,
      piece('get_any_midis'),
      value('note', 'Number', picker_shadow('get_notes')),
      row_end,
      body,
    ),
    on_midimusic_play_columns: hat_around(
      'ON_MIDIMUSIC_PLAY_COLUMNS',
      head,
      piece(),
      number('column_num', 1, COLUMNS),
      row_end,
      body,
    ),
    play_midimusic: statement('PLAY_MIDIMUSIC', piece()),
    play_midimusic_till_end: statement('PLAY_MIDIMUSIC_TILL_END', piece()),
    stop_midimusic: statement('STOP_MIDIMUSIC', piece('get_whole_midis')),
    set_midimusic_instrument: statement('SET_MIDIMUSIC_INSTRUMENT', piece(), menu('instrument', instruments)),
    set_midimusic_speed: statement('SET_MIDIMUSIC_SPEED', number('speed', 2, '0,4,0')),
    play_midimusic_column: {
      ...column_play,
      toolbox: `<mutation items="1"></mutation>${column_play.toolbox}`,
      members: growing({ least: 1, start: 1, most: 2 }),
      layout({ itemCount_ = 1 }) {
        const is_range = itemCount_ > 1;
        return [
          ...(is_range ? [label('MIDIMUSIC_PLAY_COLUMN_TO'), socket('TO', 'Number', number_shadow(2, COLUMNS))] : []),
          label('MIDIMUSIC_PLAY_COLUMN_COLUMN'),
          buttons({ minus: is_range, plus: !is_range }),
        ];
      },
    },
    midimusic_column_tag: {
      ...reporter(['Array', 'Number'], ''),
      layout: (block) => [
        label('MIDIMUSIC_COLUMN_TAG_COMMEN'),
        socket('midimusic', PIECE, picker_shadow('get_midis')),
        ...(block.get_field_value('TYPE') === 'beat'
          ? [label('MIDIMUSIC_COLUMN_TAG_TAIL')]
          : [
              label('MIDIMUSIC_COLUMN_TAG_PRE1'),
              socket('INDEX', 'Number', number_shadow(1, COLUMNS)),
              label('MIDIMUSIC_COLUMN_TAG_PRE2'),
            ]),
        choice('TYPE', choices(['NOTE', 'note'], ['BEAT', 'beat'])),
      ],
    },
  }),
};
