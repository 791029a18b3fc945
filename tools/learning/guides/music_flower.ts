import { build_piece, NO_OBB, STEPS_PER_BAR } from '#features/midi/piece.ts';
import { read_steps } from '../../materials/sounds/notation.ts';
import { common_zh, game_ending } from '../samples/common.ts';
import * as b from '../source/blocks.ts';
import { block, script, with_id } from '../source/script.ts';
import type { ActorSource, Work } from '../source/work.ts';
import { BLUE, block_ids, drawing, GOLD, hint, PURPLE, prepared, RED, SCORE, win_at } from './common.ts';

const [FOREVER, PLAY_SONG] = block_ids(6);

/** Traditional tunes, one for each colour. */
const SONGS = [
  {
    paint: RED,
    name: '小星星',
    inst: 'piano',
    line: 'C5 C5 G5 G5 | A5 A5 G5 - | F5 F5 E5 E5 | D5 D5 C5 - | G5 G5 F5 F5 | E5 E5 D5 - | G5 G5 F5 F5 | E5 E5 D5 -',
  },
  {
    paint: GOLD,
    name: '两只老虎',
    inst: 'game',
    line: 'C5 D5 E5 C5 | C5 D5 E5 C5 | E5 F5 G5 - | E5 F5 G5 - | G5 A5 G5 F5 E5 - C5 - | G5 A5 G5 F5 E5 - C5 - | C5 G4 C5 - | C5 G4 C5 -',
  },
  {
    paint: BLUE,
    name: '欢乐颂',
    inst: 'guitar',
    line: 'E4 E4 F4 G4 | G4 F4 E4 D4 | C4 C4 D4 E4 | E4 - - D4 D4 - - - | E4 E4 F4 G4 | G4 F4 E4 D4 | C4 C4 D4 E4 | D4 - - C4 C4 - - -',
  },
  {
    paint: PURPLE,
    name: '铃儿响叮当',
    inst: 'dream',
    line: 'E5 E5 E5 - | E5 E5 E5 - | E5 - G5 - C5 - - D5 | E5 - - - | F5 F5 F5 F5 | F5 E5 E5 E5 | G5 G5 F5 D5 | C5 - - -',
  },
];

function piece({ inst, line }: (typeof SONGS)[number]) {
  const notes = read_steps(line).map(({ word, start, length }) => ({
    name: word,
    time: start * STEPS_PER_BAR,
    duration: length * STEPS_PER_BAR,
  }));
  return build_piece(notes, { bpm: 150, inst, obb: NO_OBB });
}

const petals = (fill: string, turn: number) =>
  [0, 60, 120, 180, 240, 300]
    .map((angle) => `<ellipse cy="-48" rx="25" ry="34" fill="${fill}" transform="rotate(${angle + turn})"/>`)
    .join('');

const flower: ActorSource = {
  name: '小花',
  styles: SONGS.map(({ paint: { name, main, dark } }) =>
    drawing(
      name,
      170,
      250,
      `<path d="M0 0v118" stroke="#1c8550" stroke-width="12" stroke-linecap="round"/><path d="M0 112Q-56 108-62 62Q-8 62 0 112Q56 108 62 62Q8 62 0 112" fill="#35b868"/>
<g transform="translate(0 -40)">${petals(dark, 30)}${petals(main, 0)}<circle r="38" fill="#fff4d1"/>
<path d="M-14-8v4M14-8v4M-10 12q10 11 20 0" fill="none" stroke="#3d2b5c" stroke-width="6" stroke-linecap="round"/></g>`,
    ),
  ),
  y: -290,
  scripts: [
    script('把右边的积木拼进“重复执行”里：几号颜色，就唱几号歌。', b.on_start(), with_id(FOREVER, b.forever())),
    prepared(with_id(PLAY_SONG, block('play_midimusic_till_end', { midimusic: b.style_number_of() }))),
    script('小花跟着鼠标左右移动。', b.on_start(), b.forever(b.set_x(b.mouse_x()))),
    script(
      '点击小花，换一种颜色，也换一首歌。',
      b.on_click(b.next_style(), block('stop_midimusic', { midimusic: 'all' })),
    ),
    script('接住音符，小花就跳一下。', b.on_message('接住', b.set_size(116), b.repeat(8, b.change_size(-2)))),
    script('赢了，歌就停下来。', b.on_message('party', block('stop_midimusic', { midimusic: 'all' }))),
  ],
};

/** Each pitch of the songs falls at its own place, the low ones on the left. */
const PITCHES = ['C4', 'D4', 'E4', 'F4', 'G4', 'C5', 'D5', 'E5', 'F5', 'G5', 'A5'];
const place_of = (pitch: string) => 90 * 'CDEFGA'.indexOf(pitch.charAt(0)) - 225;

const drop_notes = PITCHES.map((pitch, index) =>
  script(
    index === 0 ? '歌里每响一个音，就在它的位置落下一个音符。' : '',
    block('on_midimusic_play_note', {
      midimusic: 'any',
      note: pitch,
      DO: [b.set('位置', place_of(pitch)), b.clone('音符')],
    }),
  ),
);

const note: ActorSource = {
  name: '音符',
  styles: [
    drawing(
      '音符',
      64,
      84,
      '<path d="M0 20V-32q4 16 22 20" fill="none" stroke="#6f35c4" stroke-width="9" stroke-linecap="round" stroke-linejoin="round"/><ellipse cx="-13" cy="22" rx="17.5" ry="14" fill="#6f35c4"/>',
    ),
  ],
  y: 440,
  hidden: true,
  scripts: [
    script(
      '克隆体向下落，被小花接住就得一分。',
      b.on_clone(
        b.set_x(b.get('位置')),
        b.show(),
        b.until(b.touching('小花'), b.change_y(-7), b.if_then(b.less(b.y_of(), -480), b.delete_clone())),
        b.change('score', 1),
        b.broadcast('接住'),
        b.delete_clone(),
      ),
    ),
  ],
};

export const music_flower: Work = {
  name: 'MIDI音乐小花',
  toolbox: ['midimusic'],
  variables: [SCORE, { name: '位置', value: 0 }],
  pieces: Object.fromEntries(SONGS.map((song) => [song.name, piece(song)])),
  scenes: [
    {
      name: 'Game',
      styles: ['flower_meadow'],
      scripts: [win_at(100), ...drop_notes],
      actors: [flower, hint('左右移动鼠标，接住音符！\n点击小花，换一首歌。'), note, ...game_ending],
    },
  ],
  zh: { ...common_zh, MIDI音乐小花: 'MIDI音乐小花' },
};
