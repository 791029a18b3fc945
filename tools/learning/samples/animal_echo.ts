/** A list, and functions. */
import * as b from '../source/blocks.ts';
import { script } from '../source/script.ts';
import type { ActorSource } from '../source/work.ts';
import { animate, common_zh, game_ending, START_BUTTON, signpost, title_scene } from './common.ts';
import type { Sample } from './sample.ts';

const conductor: ActorSource = {
  name: 'Velmora',
  styles: ['velmora_feelings'],
  y: 150,
  scale: 90,
  scripts: [
    script(
      'The song is a list of numbers, one for each animal. In every round it grows by one.',
      b.on_scene(),
      b.repeat(5, b.append('song', b.random(1, 4)), b.call('sing the song'), b.call('check the echo')),
      b.broadcast('win'),
    ),
    script(
      'I go through the list and call one singer after another.',
      b.define(
        'sing the song',
        [],
        b.say(b.join('Listen! Round ', b.length_of('song')), 1.2),
        b.set('place', 1),
        b.repeat(
          b.length_of('song'),
          b.set('singer', b.item_of('song', b.get('place'))),
          b.broadcast_and_wait('sing'),
          b.wait(0.3),
          b.change('place', 1),
        ),
      ),
    ),
    script(
      'Now each click must match the next number of the list.',
      b.define(
        'check the echo',
        [],
        b.keep_saying('Your turn!'),
        b.set('place', 1),
        b.repeat(
          b.length_of('song'),
          b.set('clicked', 0),
          b.wait_until(b.greater(b.get('clicked'), 0)),
          b.if_then(
            b.not(b.equal(b.get('clicked'), b.item_of('song', b.get('place')))),
            b.set_style('velmora_feelings_4'),
            b.keep_saying('Oops!'),
            b.wait(1),
            b.broadcast_and_wait('lose'),
          ),
          b.change('place', 1),
        ),
        b.set_style('velmora_feelings_2'),
        b.say('Well done!', 1.2),
        b.set_style('velmora_feelings_1'),
      ),
    ),
    script(
      'All four animals use this function to hop.',
      b.define(
        'hop',
        [],
        b.set_effect('brightness', 125),
        b.repeat(10, b.change_y(6), b.change_size(2)),
        b.repeat(10, b.change_y(-6), b.change_size(-2)),
        b.clear_effects(),
      ),
    ),
  ],
};

const SINGERS = [
  { name: 'Cat', style: 'cat_1', voice: 'cat_meow', x: -150, y: -110 },
  { name: 'Dog', style: 'dog_1', voice: 'dog_bark', x: 150, y: -110 },
  { name: 'Frog', style: 'frog_1', voice: 'frog_croak', x: -150, y: -320 },
  { name: 'Bird', style: 'bird_1', voice: 'bird_song', x: 150, y: -320 },
];

const singers = SINGERS.map(
  ({ name, style, voice, x, y }, index): ActorSource => ({
    name,
    styles: [style],
    x,
    y,
    scripts: [
      script(
        'I sing when my number is called.',
        b.on_message('sing', b.if_then(b.equal(b.get('singer'), index + 1), b.play(voice), b.call('hop'))),
      ),
      script(
        'When you click me, I tell Velmora my number. A double click counts once.',
        b.on_click(b.set('clicked', index + 1), b.play(voice), b.wait(0.25)),
      ),
      script('A script of its own lets me hear the next click while I hop.', b.on_click(b.call('hop'))),
    ],
  }),
);

export const animal_echo: Sample = {
  work: {
    name: 'Animal Echo',
    variables: [{ name: 'song', value: [] }, ...['place', 'singer', 'clicked'].map((name) => ({ name, value: 0 }))],
    scenes: [
      title_scene({
        text: 'Animal Echo',
        hint: 'Listen, then click the animals\nin the same order.',
        outline: '#1f7a5a',
        background: 'flower_meadow',
        next: 'Game',
        cast: [
          { name: 'Frog', styles: ['frog'], y: -20, scale: 120, scripts: [animate(b.on_start())] },
          { name: 'Cat', styles: ['cat_1'], x: -190, y: -20, scale: 110 },
          { name: 'Dog', styles: ['dog_1'], x: 190, y: -20, scale: 110 },
          { name: 'Bird', styles: ['bird'], x: 90, y: 135, scale: 80, scripts: [animate(b.on_start())] },
        ],
      }),
      { name: 'Game', styles: ['flower_meadow'], scripts: [signpost], actors: [conductor, ...singers, ...game_ending] },
    ],
    zh: {
      ...common_zh,
      'Animal Echo': '动物回声',
      'Listen, then click the animals\nin the same order.': '仔细听，\n再按同样的顺序点击小动物。',
      Cat: '小猫',
      Dog: '小狗',
      Frog: '青蛙',
      Bird: '小鸟',
      song: '歌曲',
      place: '位置',
      singer: '歌手',
      clicked: '点了谁',
      sing: '唱歌',
      hop: '跳一下',
      'sing the song': '唱一遍',
      'check the echo': '检查回声',
      'Listen! Round ': '仔细听！回合 ',
      'Your turn!': '轮到你啦！',
      'Oops!': '哎呀！',
      'Well done!': '真棒！',
      'The song is a list of numbers, one for each animal. In every round it grows by one.':
        '歌曲是一个列表，每个数字代表一只动物。每一回合它都会变长一项。',
      'I go through the list and call one singer after another.': '我从头到尾读列表，一个一个地请歌手唱歌。',
      'Now each click must match the next number of the list.': '现在，每次点击都要和列表里的下一个数字一样。',
      'All four animals use this function to hop.': '四只动物都用这个函数来跳。',
      'I sing when my number is called.': '叫到我的号码，我就唱歌。',
      'When you click me, I tell Velmora my number. A double click counts once.':
        '你点击我，我就把自己的号码告诉维莫拉。双击只算一次。',
      'A script of its own lets me hear the next click while I hop.':
        '跳的动作有自己的脚本，这样我一边跳，一边也能听到下一次点击。',
    },
  },
  preview_y: -90,
  async demo(player) {
    await player.click(START_BUTTON);
    await player.wait(0.6);
    player.record();
    await player.wait(0.8);
    const hopping = await Promise.all(SINGERS.map(async ({ name, y }) => (await player.find(name))[0]?.y !== y));
    await player.wait(1.2);
    await player.click(SINGERS[hopping.indexOf(true)] ?? START_BUTTON);
    await player.wait(1.2);
  },
};
