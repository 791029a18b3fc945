import { FIRST_BLOCK, type Lesson } from './lesson.ts';

export const tutorial: Lesson = {
  work: {
    name: 'My First Program',
    scenes: [
      {
        name: 'Meadow',
        styles: ['flower_meadow'],
        actors: [{ name: 'Velmora', styles: ['velmora_walking'], y: -200, rotation_type: 1 }],
      },
    ],
    zh: { 'My First Program': '我的第一个作品', Meadow: '草地', Velmora: '维莫拉' },
  },
  scale: 1.5,
  async teach(teacher) {
    await teacher.point_at('#theater-panel canvas');
    await teacher.say({
      en: 'This is the stage. Let’s take Velmora for a walk!',
      zh: '这里是舞台。我们来带维莫拉散步吧！',
    });
    await teacher.say({ en: '1. From Events, drag out the start block', zh: '1. 从“事件”里拖出开始积木' }, 2);
    await teacher.add('events', 'start_on_click', FIRST_BLOCK);
    await teacher.say(
      { en: '2. From Control, snap “forever” under it', zh: '2. 从“控制”里拖出“重复执行”，拼在下面' },
      2,
    );
    await teacher.add('control', 'repeat_forever', { below: 'start_on_click' });
    await teacher.say({ en: '3. From Motion, put “move” inside', zh: '3. 从“动作”里拖出“移动”，放进里面' }, 2);
    await teacher.add('actions', 'self_go_forward', { inside: 'repeat_forever' });
    await teacher.say({ en: '4. Add “if on edge, bounce”', zh: '4. 再加上“碰到边缘就反弹”' }, 2);
    await teacher.add('actions', 'self_bounce_off_edge', { below: 'self_go_forward' });
    await teacher.say({ en: '5. Click a number to change it', zh: '5. 点击数字就可以修改它' }, 2);
    await teacher.type_in('self_go_forward', 4);
    await teacher.say({ en: '6. Press Start!', zh: '6. 点击“开始”！' }, 1.5);
    await teacher.start();
    await teacher.watch(3);
    await teacher.say({ en: 'Your first program! Now it’s your turn', zh: '第一个程序完成啦！轮到你试一试了' }, 0);
    await teacher.watch(3);
  },
};
