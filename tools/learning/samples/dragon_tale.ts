/** A story in four scenes, with a choice and two endings. */
import * as b from '../source/blocks.ts';
import { block, named, script } from '../source/script.ts';
import type { ActorSource, SceneSource } from '../source/work.ts';
import { again_button, animate, common_zh, confetti, START_BUTTON, title_lettering, title_scene } from './common.ts';
import type { Sample } from './sample.ts';

const walk = (steps: number) => b.repeat(steps, b.change_x(14), b.next_style(), b.wait(0.06));
const knight = { name: 'Knight', styles: ['knight'], x: -380, y: -260, scale: 120 };
const facing_left = { direction: 180, rotation_type: 1 } as const;
const dragon = { name: 'Dragon', styles: ['dragon'], scale: 150, ...facing_left };

const castle: SceneSource = {
  name: 'Castle',
  styles: ['fairy_tale_castle'],
  scripts: [script('This music goes on through the next scenes.', b.on_scene(), b.play('story_time'))],
  actors: [
    {
      ...knight,
      scripts: [
        script(
          'I send a message and wait, so that we speak in turn.',
          b.on_scene(),
          walk(17),
          b.say('Why is the castle so cold?', 2.5),
          b.broadcast_and_wait('answer'),
          b.say('I will find that dragon!', 2),
          walk(38),
          block('set_scene_transition', { transition: 'slide', direction: 'left' }),
          b.go_to_scene('Cave'),
        ),
      ],
    },
    {
      name: 'Princess',
      styles: ['princess_1'],
      ...facing_left,
      x: 150,
      y: -240,
      scale: 120,
      scripts: [
        script(
          'Write your own words for me!',
          b.on_message('answer', b.say('Our dragon lights the fires.', 2.5), b.say('But today he has run away!', 2.5)),
        ),
      ],
    },
  ],
};

const cave: SceneSource = {
  name: 'Cave',
  styles: ['crystal_cave'],
  actors: [
    {
      ...knight,
      scripts: [
        script(
          'You choose how the story goes on.',
          b.on_scene(),
          walk(15),
          b.broadcast_and_wait('cry'),
          block('ask_and_choose', {
            question: named('text', 'What shall I do?'),
            CHOICE0: named('text', 'Give him a cake'),
            CHOICE1: named('text', 'Tell a joke'),
          }),
          b.set('choice', block('get_choice_or_index', { type: 'select_index' })),
          b.if_else(
            b.equal(b.get('choice'), 1),
            [b.broadcast_and_wait('cake')],
            [
              b.say('Why do dragons sleep all day?', 2.5),
              b.say('So they can play with knights!', 2.5),
              b.play('laughter'),
            ],
          ),
          b.broadcast_and_wait('cheer up'),
          b.go_to_scene('Party'),
        ),
      ],
    },
    {
      name: 'Cake',
      styles: ['birthday_cake'],
      x: -120,
      y: -270,
      hidden: true,
      scripts: [
        script('I fly to the dragon.', b.on_message('cake', b.play('magic'), b.fade_in(0.5), b.glide(1, 20, -300))),
      ],
    },
    {
      ...dragon,
      x: 140,
      y: -200,
      scripts: [
        script(
          'At first I am sad.',
          b.on_message(
            'cry',
            b.play('water_drop'),
            b.say('It is my birthday...', 2),
            b.say('and everybody forgot!', 2),
          ),
        ),
        script(
          'Then I jump for joy.',
          b.on_message(
            'cheer up',
            b.play('power_up'),
            b.repeat(3, b.glide_y(0.2, 70), b.glide_y(0.2, -70)),
            b.say('You are a true friend. Let us go home!', 2.5),
          ),
        ),
      ],
    },
  ],
};

const party: SceneSource = {
  name: 'Party',
  styles: ['birthday_party'],
  scripts: [script('New scene, new music.', b.on_scene(), b.stop_sounds(), b.play('beach_party'))],
  actors: [
    {
      ...dragon,
      x: 50,
      y: -20,
      scripts: [
        script(
          'The variable remembers your choice, so the story has two endings.',
          b.on_scene(),
          b.if_else(
            b.equal(b.get('choice'), 1),
            [
              b.broadcast('cake'),
              b.say('Cake for everybody!', 2),
              b.say('And tonight I will light the fires again.', 2.5),
            ],
            [b.broadcast('fire'), b.say('I laughed so hard that my fire is back!', 3)],
          ),
          b.broadcast('the end'),
        ),
        animate(),
      ],
    },
    {
      name: 'Fire',
      styles: ['fire'],
      x: -190,
      y: -10,
      direction: 90,
      hidden: true,
      scripts: [
        script(
          'I come out of the dragon when he has laughed.',
          b.on_message('fire', b.play('whoosh'), b.show(), b.forever(b.next_style(), b.wait(0.1))),
        ),
      ],
    },
    {
      name: 'Cake',
      styles: ['birthday_cake'],
      y: -180,
      scale: 95,
      hidden: true,
      scripts: [
        script('I am here for those who have brought me.', b.on_message('cake', b.play('magic'), b.fade_in(0.5))),
      ],
    },
    { ...knight, x: -190, scripts: [animate()] },
    { name: 'Princess', styles: ['princess'], ...facing_left, x: 190, y: -260, scale: 120, scripts: [animate()] },
    {
      name: 'The End',
      styles: [{ ...title_lettering('The End', '#b0432a'), name: 'The End' }],
      y: 270,
      hidden: true,
      scripts: [script('I wait for the end.', b.on_message('the end', b.play('applause'), b.fade_in(1)))],
    },
    again_button,
    confetti('the end'),
  ],
};

const cast: ActorSource[] = [
  { ...knight, x: -180, y: -20, scale: 125, scripts: [animate(b.on_start())] },
  { ...dragon, x: 115, y: 30, scripts: [animate(b.on_start())] },
];

export const dragon_tale: Sample = {
  work: {
    name: 'Dragon Tale',
    variables: [{ name: 'choice', value: 0 }],
    scenes: [
      title_scene({
        text: 'Dragon Tale',
        hint: 'A story in which you choose\nwhat happens next.',
        outline: '#b0432a',
        background: 'fairy_tale_castle',
        next: 'Castle',
        cast,
      }),
      castle,
      cave,
      party,
    ],
    zh: {
      ...common_zh,
      'Dragon Tale': '小龙的故事',
      'A story in which you choose\nwhat happens next.': '故事怎么发展，\n由你来选择。',
      Castle: '城堡',
      Cave: '山洞',
      Party: '派对',
      Knight: '骑士',
      Princess: '公主',
      Dragon: '小龙',
      Cake: '蛋糕',
      Fire: '火焰',
      'The End': '故事讲完啦',
      choice: '选择',
      answer: '回答',
      cry: '哭泣',
      cake: '送蛋糕',
      fire: '喷火',
      'cheer up': '开心起来',
      'Why is the castle so cold?': '城堡里怎么这么冷？',
      'Our dragon lights the fires.': '炉火都是小龙点的。',
      'But today he has run away!': '可是今天他跑掉了！',
      'I will find that dragon!': '我去把小龙找回来！',
      'It is my birthday...': '今天是我的生日……',
      'and everybody forgot!': '可是大家都忘了！',
      'What shall I do?': '我该怎么办呢？',
      'Give him a cake': '送他蛋糕',
      'Tell a joke': '讲个笑话',
      'Why do dragons sleep all day?': '小龙为什么从来不吃冰淇淋？',
      'So they can play with knights!': '因为一张嘴就化啦！',
      'You are a true friend. Let us go home!': '你真是好朋友。我们回家吧！',
      'Cake for everybody!': '大家都来吃蛋糕吧！',
      'And tonight I will light the fires again.': '今晚我再把炉火点起来。',
      'I laughed so hard that my fire is back!': '我笑得又能喷火啦！',
      'This music goes on through the next scenes.': '这段音乐会一直播放到后面的屏幕。',
      'I send a message and wait, so that we speak in turn.': '我发送广播并等待，这样我们就能轮流说话。',
      'Write your own words for me!': '给我写几句你自己的台词吧！',
      'You choose how the story goes on.': '故事怎么继续，由你来选择。',
      'I fly to the dragon.': '我飞向小龙。',
      'I am here for those who have brought me.': '送了蛋糕的人，才能在派对上看到我。',
      'I come out of the dragon when he has laughed.': '小龙笑过以后，就会喷出我来。',
      'At first I am sad.': '一开始我很难过。',
      'Then I jump for joy.': '后来我高兴得跳了起来。',
      'New scene, new music.': '换了屏幕，音乐也换一首。',
      'The variable remembers your choice, so the story has two endings.': '变量记住了你的选择，所以故事有两种结局。',
    },
  },
  preview_y: -130,
  async demo(player) {
    await player.click(START_BUTTON);
    await player.wait(12.5);
    player.record();
    await player.wait(4);
  },
};
