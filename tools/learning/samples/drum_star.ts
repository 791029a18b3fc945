/** MIDI pieces: one is played, and its notes make the game. */
import { build_piece, NO_OBB, STEPS_PER_BAR } from '#features/midi/piece.ts';
import { read_steps } from '../../materials/sounds/notation.ts';
import * as b from '../source/blocks.ts';
import { block, named, script } from '../source/script.ts';
import type { ActorSource } from '../source/work.ts';
import { animate, common_zh, game_ending, START_BUTTON, signpost, title_scene } from './common.ts';
import type { Sample } from './sample.ts';

/** At 120 beats a minute, the eight columns of a bar last two seconds. */
function piece(inst: string, line: string) {
  // Names joined by "+" sound together: "E4+G4" becomes two notes with the same time and duration.
  // Start and length are both scaled by STEPS_PER_BAR, so they have to be given in bars.
  const notes = read_steps(line).flatMap(({ word, start, length }) =>
    word.split('+').map((name) => ({ name, time: start * STEPS_PER_BAR, duration: length * STEPS_PER_BAR })),
  );
  return build_piece(notes, { bpm: 120, inst, obb: NO_OBB });
}

/** "Twinkle, Twinkle, Little Star", after a bar's rest. */
const VERSE = 'C5 . C5 . G5 . G5 . | A5 . A5 . G5 . . . | F5 . F5 . E5 . E5 . | D5 . D5 . C5 . . .';
const BRIDGE = 'G5 . G5 . F5 . F5 . | E5 . E5 . D5 . . .';
/**
 * The silent bar in front is needed because the lane looks eight columns ahead: its first reading
 * is column 9, so a note in columns 1 to 8 would never get a star. A verse has 14 notes and a
 * bridge 7, so the whole song sends 42 stars.
 */
const MELODY = ['. . . . . . . .', VERSE, BRIDGE, BRIDGE, VERSE].join(' | ');

/**
 * Each chord is four words, half a bar, so two of them fill the eight columns of a bar.
 */
const [C, F, G] = ['C3 E4+G4 G3 E4+G4', 'F3 F4+A4 C4 F4+A4', 'G3 D4+G4 D3 D4+G4'];
const VERSE_CHORDS = `${C} ${C} | ${F} ${C} | ${F} ${C} | ${G} ${C}`;
const BRIDGE_CHORDS = `${C} ${F} | ${C} ${G}`;
/**
 * This has to match the melody bar for bar: 1 + 4 + 2 + 2 + 4 = 13 bars, or 26 seconds. The lane
 * counts the columns of this piece but looks its notes up in the melody, so a different length
 * would let the two drift apart.
 */
const CHORDS = [`${C} ${G}`, VERSE_CHORDS, BRIDGE_CHORDS, BRIDGE_CHORDS, VERSE_CHORDS].join(' | ');

/**
 * The one place for the drum, the sparkle, the end of the stars' first glide and the demo's
 * timing. The circle in the lane's picture is drawn to fit it and does not move along.
 */
const DRUM = { x: -200, y: 130 };

/**
 * Runs the given blocks each time another `column_num` columns of Chords have played. Nothing
 * happens until the drum's first script starts that piece, under exactly this name.
 */
const on_columns = (column_num: number, ...DO: ReturnType<typeof block>[]) =>
  block('on_midimusic_play_columns', { midimusic: named('piece', 'Chords'), column_num, DO });

/**
 * Chords starts without holding up the script, and Melody is then played to its end, so the result
 * is judged after the song and a last half second. A score of 20 is the lowest that wins. In the
 * second script the size jumps to 145 and shrinks by 5 five times, back to the scale of 120. The
 * final wait for the release makes a held button or key count as one beat.
 */
const drum: ActorSource = {
  name: 'Drum',
  styles: ['drum'],
  ...DRUM,
  scale: 120,
  scripts: [
    script(
      'Two MIDI pieces play together. Open them in the MIDI category and write your own song!',
      b.on_scene(),
      b.show_variable('score'),
      b.play_piece('Chords'),
      b.play_piece_to_end('Melody'),
      b.wait(0.5),
      b.if_else(b.greater(b.get('score'), 19), [b.broadcast('win')], [b.broadcast('lose')]),
    ),
    script(
      'A click or the space key beats the drum. Each beat costs a point, so listen to the music!',
      b.on_scene(),
      b.forever(
        b.wait_until(b.or(b.mouse_is_down(), b.key_is_down(32))),
        b.change('score', -1),
        b.broadcast('boom'),
        b.set_size(145),
        b.repeat(5, b.change_size(-5)),
        b.wait_until(b.not(b.or(b.mouse_is_down(), b.key_is_down(32)))),
      ),
    ),
  ],
};

/**
 * Eight columns are one bar, the two seconds a star needs to reach the drum. The two numbers
 * belong together: another glide time or tempo needs another offset here.
 */
const note_ahead = block('midimusic_column_tag', {
  TYPE: 'note',
  midimusic: named('piece', 'Melody'),
  INDEX: b.plus(b.get('column'), 8),
});

/**
 * A clone reads `pitch` as soon as it starts, because the lane overwrites that shared variable at
 * the next column. A hit gives 2 points against the 1 that the beat cost, so 1 is gained. Stars
 * half a second apart are about 137 units from each other, more than the 120 covered by the reach
 * of 60 on both sides, so one beat cannot hit two of them. The hidden original waits 550 units
 * away and is never hit.
 */
const note: ActorSource = {
  name: 'Note',
  styles: ['star'],
  x: 350,
  y: DRUM.y,
  hidden: true,
  scripts: [
    script(
      'Each clone takes two seconds to reach the drum, just as its note is heard.',
      b.on_clone(
        b.set_effect('hue', b.times(b.get('pitch'), 50)),
        b.show(),
        b.glide(2, DRUM.x, DRUM.y),
        b.glide(0.5, -340, DRUM.y),
        b.delete_clone(),
      ),
    ),
    script(
      'Am I on the drum at the boom? Then you get two points!',
      b.on_message(
        'boom',
        b.if_then(b.less(b.distance_to('Drum'), 60), b.change('score', 2), b.clone('Sparkle'), b.delete_clone()),
      ),
    ),
  ],
};

/**
 * Note makes a clone for each hit. The clone lives for five changes of style, about a quarter of a
 * second, and then deletes itself so that none pile up.
 */
const sparkle: ActorSource = {
  name: 'Sparkle',
  styles: ['star_burst'],
  ...DRUM,
  hidden: true,
  scripts: [
    script(
      'A clone of me sparkles for each hit.',
      b.on_clone(b.play('pop'), b.show(), b.repeat(5, b.wait(0.05), b.next_style()), b.delete_clone()),
    ),
  ],
};

/**
 * The name in lower case is also the name of the picture, so "Panda" needs a style "panda". A move
 * starts every two columns, half a second apart, and takes 0.3 seconds up and down, so each dancer
 * is back at its height before the next one.
 */
const dancer = (name: string, x: number, y: number): ActorSource => ({
  name,
  styles: [name.toLowerCase()],
  x,
  y,
  scripts: [script('I dance to the beat.', on_columns(2, b.next_style(), b.glide_y(0.15, 25), b.glide_y(0.15, -25)))],
});

/**
 * The circle's middle at 110 of 620 lies 200 left of the picture's middle, which is the drum's x.
 * The order of the script matters: `column` goes up first, since the look ahead is counted from
 * it, and `pitch` must be set before the clone that reads it. At the first column, 1 + 8 gives 9,
 * the first note after the rest.
 */
const lane: ActorSource = {
  name: 'Lane',
  y: DRUM.y,
  styles: [
    {
      name: 'Lane',
      svg: '<svg xmlns="http://www.w3.org/2000/svg" width="620" height="190"><path d="M0 35h620v120H0z" fill="#1d1450" opacity=".6"/><circle cx="110" cy="95" r="88" fill="#5b43b8" stroke="#ffe14d" stroke-width="8"/></svg>',
    },
  ],
  scripts: [
    script(
      'I read the melody eight columns ahead. If a note is there, I send a star on its way.',
      on_columns(
        1,
        b.change('column', 1),
        b.set('pitch', note_ahead),
        b.if_then(b.greater(b.get('pitch'), 0), b.clone('Note')),
      ),
    ),
  ],
};

/**
 * The keys of `pieces` and the names of the variables are what the blocks above refer to, so
 * rename them together. The texts in `zh` are keyed by the exact English wording, and a changed
 * comment or hint needs its key changed too.
 */
export const drum_star: Sample = {
  work: {
    name: 'Drum Star',
    toolbox: ['midimusic'],
    pieces: { Melody: piece('dream', MELODY), Chords: piece('piano', CHORDS) },
    variables: [
      { name: 'score', value: 0, monitor: { x: -295, y: 435, theme: 'score', hidden: true } },
      { name: 'column', value: 0 },
      { name: 'pitch', value: 0 },
    ],
    scenes: [
      title_scene({
        text: 'Drum Star',
        hint: 'Click when a star is on the drum.\nGet 20 points to win!',
        outline: '#7a1f5c',
        background: 'theatre_stage',
        next: 'Game',
        cast: [
          { name: 'Drum', styles: ['drum'], y: -50, scale: 130 },
          { name: 'Panda', styles: ['panda'], x: -175, y: 0, scale: 135, scripts: [animate(b.on_start())] },
          { name: 'Penguin', styles: ['penguin'], x: 180, y: -10, scale: 130, scripts: [animate(b.on_start())] },
          { name: 'Note', styles: ['music_notes'], y: 110, scripts: [animate(b.on_start())] },
        ],
      }),
      {
        name: 'Game',
        styles: ['theatre_stage'],
        scripts: [signpost],
        actors: [
          ...[note, sparkle, drum, lane],
          ...[dancer('Panda', -190, -190), dancer('Rabbit', 0, -160), dancer('Penguin', 190, -195)],
          ...game_ending,
        ],
      },
    ],
    zh: {
      ...common_zh,
      'Drum Star': '小小鼓手',
      'Click when a star is on the drum.\nGet 20 points to win!': '星星飞到鼓上时点击。\n得到 20 分就赢了！',
      Drum: '鼓',
      Note: '音符',
      Lane: '轨道',
      Sparkle: '闪光',
      Panda: '熊猫',
      Rabbit: '兔子',
      Penguin: '企鹅',
      Melody: '旋律',
      Chords: '和弦',
      column: '列数',
      pitch: '音高',
      boom: '咚',
      'Two MIDI pieces play together. Open them in the MIDI category and write your own song!':
        '两段 MIDI 音乐一起播放。在“MIDI音乐”里打开它们，写一首你自己的歌吧！',
      'A click or the space key beats the drum. Each beat costs a point, so listen to the music!':
        '点击鼠标或按空格键就能敲鼓。每敲一下扣一分，所以要听准音乐哦！',
      'Each clone takes two seconds to reach the drum, just as its note is heard.':
        '每个克隆体用两秒飞到鼓上，这时它的音符正好响起。',
      'Am I on the drum at the boom? Then you get two points!': '鼓响的时候我在鼓上吗？在的话你就得两分！',
      'A clone of me sparkles for each hit.': '每敲中一次，我的克隆体就闪一下。',
      'I dance to the beat.': '我跟着节拍跳舞。',
      'I read the melody eight columns ahead. If a note is there, I send a star on its way.':
        '我提前八列读旋律。那里有音符，我就放出一颗星星。',
    },
  },
  preview_y: -30,
  banner: { background: 'theatre_stage', hero: 'panda_1', thing: 'drum' },
  async demo(player) {
    await player.click(START_BUTTON);
    for (let step = 0; step < 55; step++) {
      // By now about two seconds have passed, the silent bar, so the recording opens as the first
      // stars arrive.
      if (step === 20) player.record();
      // A star moves about 27 units in a tenth of a second, so this window of 60 units is not
      // skipped between two looks. It is narrower than the hit distance of 60 to each side, which
      // leaves room for delay.
      const is_due = (await player.find('Note')).some(({ x }) => Math.abs(x - DRUM.x) < 30);
      // The drum listens for the mouse button anywhere, so the click can land low on the stage,
      // away from the action. A hit star deletes itself and is not found again.
      await (is_due ? player.click({ x: 0, y: -400 }) : player.wait(0.1));
    }
  },
};
