import * as b from '../source/blocks.ts';
import { script } from '../source/script.ts';
import { FIRST_BLOCK, type Lesson } from './lesson.ts';

const star = [
  script('Makes new stars.', b.on_start(), b.forever(b.clone(), b.wait(0.3))),
  script(
    'Each star falls. The ship gets a point for it.',
    b.on_clone(
      b.go_to(b.random(-260, 260), 480),
      b.show(),
      b.until(
        b.less(b.y_of(), -480),
        b.change_y(-8),
        b.if_then(b.touching('Ship'), b.change('score', 1), b.play('coin'), b.delete_clone()),
      ),
      b.delete_clone(),
    ),
  ),
];

export const star_ship: Lesson = {
  work: {
    name: 'Star Ship',
    variables: [{ name: 'score', value: 0, monitor: { x: -290, y: 430, theme: 'score' } }],
    scenes: [
      {
        name: 'Space',
        styles: ['outer_space'],
        actors: [
          { name: 'Ship', styles: ['spaceship'], y: -250, scale: 70 },
          { name: 'Star', styles: ['star'], scale: 35, hidden: true, scripts: star },
        ],
      },
    ],
    zh: {
      'Star Ship': '摘星飞船',
      score: '得分',
      Space: '太空',
      Ship: '飞船',
      Star: '星星',
      'Makes new stars.': '不停地变出新的星星。',
      'Each star falls. The ship gets a point for it.': '星星往下落，飞船接到就得一分。',
    },
  },
  async teach(teacher) {
    await teacher.point_at('#theater-panel canvas');
    await teacher.say(
      { en: 'Stars fall in this game, but the ship can’t move yet', zh: '星星会落下来，可是飞船还不会动' },
      4,
    );
    await teacher.say({ en: '1. From Events, drag out the start block', zh: '1. 从“事件”里拖出开始积木' }, 2.5);
    await teacher.add('events', 'start_on_click', FIRST_BLOCK);
    await teacher.say({ en: 'The ship has to follow the mouse all the time', zh: '飞船要一直跟着鼠标走' }, 4);
    await teacher.say(
      { en: '2. So snap “forever” under it: that is a loop', zh: '2. 所以拼上“重复执行”，这就是循环' },
      3,
    );
    await teacher.add('control', 'repeat_forever', { below: 'start_on_click' });
    await teacher.say(
      { en: '3. From Motion, put “go to mouse-pointer” inside', zh: '3. 从“动作”里拖出“移到鼠标指针”，放进里面' },
      3,
    );
    await teacher.add('actions', 'self_move_specify', { inside: 'repeat_forever' });
    await teacher.say({ en: 'What is inside a loop runs again and again', zh: '循环里面的积木会一遍又一遍地运行' }, 4);
    await teacher.say({ en: '4. Press Start and catch the stars!', zh: '4. 点击“开始”，去接星星吧！' }, 2);
    await teacher.start();
    for (const across of [0.5, 0.15, 0.85, 0.2, 0.6]) await teacher.steer(across, 0.62, 1.1);
    await teacher.say(
      {
        en: 'Your turn! Open the star’s blocks: can it fall faster?',
        zh: '轮到你啦！看看星星的积木，能让它落得更快吗？',
      },
      6,
    );
  },
};
