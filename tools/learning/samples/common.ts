/** What the samples have in common: a title scene, background music, and the actors of an ending. */
import * as b from '../source/blocks.ts';
import { script } from '../source/script.ts';
import type { ActorSource, Lettering, SceneSource } from '../source/work.ts';

export const START_BUTTON = { x: 0, y: -345 };

export const title_lettering = (text: string, outline: string): Lettering => ({
  name: 'Title',
  text,
  size: 88,
  fill: '#ffe14d',
  outline,
});

export const small_lettering = (name: string, text: string, outline: string): Lettering => ({
  name,
  text,
  size: 32,
  fill: '#ffffff',
  outline,
});

export const animate = (hat = b.on_scene()) =>
  script('One costume after another makes me move.', hat, b.forever(b.next_style(), b.wait(0.12)));

export const music = (sound: string) =>
  script('The music plays again and again.', b.on_scene(), b.forever(b.play_to_end(sound)));

/** A scene shows its background's scripts first: this is for one that has none. */
export const signpost = script('Click a sprite beside the stage to read its scripts.');

type Title = { text: string; hint: string; outline: string; background: string; next: string; cast: ActorSource[] };

export const title_scene = ({ text, hint, outline, background, next, cast }: Title): SceneSource => ({
  name: 'Title',
  styles: [background],
  actors: [
    {
      name: 'Start button',
      styles: ['play_button'],
      ...START_BUTTON,
      scripts: [
        script(
          'A click on me opens scene 2. Choose that scene above the stage to see how it works!',
          b.on_click(b.play('button_click'), b.next_style(), b.wait(0.15), b.go_to_scene(next)),
        ),
      ],
    },
    {
      name: 'Title',
      styles: [title_lettering(text, outline)],
      y: 270,
      scripts: [
        script(
          'The title floats up and down.',
          b.on_start(),
          b.play('magic'),
          b.forever(b.glide_y(1, 16), b.glide_y(1, -16)),
        ),
      ],
    },
    { name: 'Hint', styles: [small_lettering('Hint', hint, outline)], y: -228 },
    ...cast,
  ],
});

const pop_up = [b.set_size(20), b.to_front(), b.show(), b.repeat(8, b.change_size(10)), b.broadcast('the end')];

export const again_button: ActorSource = {
  name: 'Again button',
  styles: ['replay_button_1'],
  y: -330,
  scale: 130,
  hidden: true,
  scripts: [
    script('I wait for the end.', b.on_message('the end', b.to_front(), b.fade_in(0.5))),
    script('A click on me starts everything again.', b.on_click(b.restart())),
  ],
};

export const confetti = (message: string): ActorSource => ({
  name: 'Confetti',
  styles: ['confetti'],
  y: 130,
  scale: 200,
  hidden: true,
  scripts: [script('Time for a party!', b.on_message(message, b.show(), b.forever(b.next_style(), b.wait(0.1))))],
});

/** They answer the messages "win" and "lose". */
export const game_ending: ActorSource[] = [
  {
    name: 'Result',
    styles: ['you_win', 'game_over'],
    y: 130,
    hidden: true,
    scripts: [
      script(
        'You have won: the game stops and I pop up.',
        b.on_message('win', b.stop('other actors'), b.stop_sounds(), b.play('win'), b.broadcast('party'), ...pop_up),
      ),
      script(
        'You have lost: the same, in my other costume.',
        b.on_message(
          'lose',
          b.stop('other actors'),
          b.stop_sounds(),
          b.play('lose'),
          b.set_style('game_over'),
          ...pop_up,
        ),
      ),
    ],
  },
  again_button,
  confetti('party'),
];

export const common_zh = {
  Title: '标题',
  Hint: '提示',
  Game: '游戏',
  Result: '结果',
  Confetti: '彩纸',
  Velmora: '维莫拉',
  'Start button': '开始按钮',
  'Again button': '重玩按钮',
  score: '得分',
  win: '胜利',
  lose: '失败',
  party: '庆祝',
  'the end': '结束',
  'One costume after another makes me move.': '造型一个接一个地换，我就动起来了。',
  'The music plays again and again.': '音乐一遍又一遍地播放。',
  'A click on me opens scene 2. Choose that scene above the stage to see how it works!':
    '点击我就进入第 2 个屏幕。在舞台上方选择它，看看它是怎么做的吧！',
  'Click a sprite beside the stage to read its scripts.': '点击舞台旁边的角色，就能看到它的积木。',
  'The title floats up and down.': '标题上下飘动。',
  'I wait for the end.': '我等到结束时才出现。',
  'A click on me starts everything again.': '点击我，一切重新开始。',
  'Time for a party!': '庆祝的时候到啦！',
  'You have won: the game stops and I pop up.': '你赢了：游戏停下来，我弹出来。',
  'You have lost: the same, in my other costume.': '你输了：做法一样，只是换一个造型。',
};
