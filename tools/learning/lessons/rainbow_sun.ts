import { change_pen_hue, forever, on_start, pen_color, pen_size } from '../source/blocks.ts';
import { script } from '../source/script.ts';
import { FIRST_BLOCK, type Lesson } from './lesson.ts';

const NIGHT = `<svg xmlns="http://www.w3.org/2000/svg" width="620" height="900"><radialGradient id="a">
  <stop stop-color="#453a80"/><stop offset="1" stop-color="#211a40"/></radialGradient>
  <path d="M0 0h620v900H0z" fill="url(#a)"/></svg>`;

const rainbow_ink = script(
  'My ink keeps changing its color.',
  on_start(),
  pen_size(6),
  pen_color('#ffd42a'),
  forever(change_pen_hue(10)),
);

export const rainbow_sun: Lesson = {
  work: {
    name: 'Rainbow Sun',
    scenes: [
      {
        name: 'Night',
        styles: [{ name: 'Night', svg: NIGHT }],
        actors: [{ name: 'Ladybug', styles: ['ladybug'], x: -250, y: -20, scale: 30, scripts: [rainbow_ink] }],
      },
    ],
    zh: {
      'Rainbow Sun': '彩虹太阳',
      Night: '夜空',
      Ladybug: '瓢虫',
      'My ink keeps changing its color.': '我的墨水会不停地变色。',
    },
  },
  async teach(teacher) {
    await teacher.point_at('#theater-panel canvas');
    await teacher.say(
      { en: 'This ladybug has rainbow ink. Let’s draw a sun!', zh: '瓢虫有彩虹墨水，我们来画一个太阳吧！' },
      4,
    );
    await teacher.say({ en: '1. From Events, drag out another start block', zh: '1. 从“事件”里再拖出一块开始积木' }, 2);
    await teacher.add('events', 'start_on_click', { ...FIRST_BLOCK, y: 430 });
    await teacher.say(
      { en: '2. From Pen, add “pen down”: now it leaves a line', zh: '2. 从“画笔”里拖出“落笔”，走过就会留下线条' },
      2.5,
    );
    await teacher.add('pen', 'self_pen_down', { below: 'start_on_click' });
    await teacher.say(
      { en: '3. From Control, add “repeat”: 36 times for 36 rays', zh: '3. 重复执行 36 次，画出 36 道光芒' },
      2.5,
    );
    await teacher.add('control', 'repeat_n_times', { below: 'self_pen_down' });
    await teacher.type_in('repeat_n_times', 36);
    await teacher.say({ en: '4. For each ray, move 500 steps…', zh: '4. 每一道光芒：先移动 500 步……' }, 2);
    await teacher.add('actions', 'self_go_forward', { inside: 'repeat_n_times' });
    await teacher.type_in('self_go_forward', 500);
    await teacher.say(
      { en: '5. …and turn almost right around: 170 degrees', zh: '5. ……再旋转 170 度，差一点就掉头' },
      2,
    );
    await teacher.add('actions', 'self_rotate', { below: 'self_go_forward' });
    await teacher.type_in('self_rotate', 170);
    await teacher.say({ en: '6. Press Start!', zh: '6. 点击“开始”！' }, 1.5);
    await teacher.start();
    await teacher.watch(1.5);
    await teacher.say(
      { en: 'Your turn! What do 144 or 121 degrees draw?', zh: '轮到你啦！换成 144 度或 121 度会画出什么？' },
      6,
    );
  },
};
