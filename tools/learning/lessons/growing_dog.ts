import { forever, next_style, on_click, on_start, play, shake, wait } from '../source/blocks.ts';
import { script } from '../source/script.ts';
import { FIRST_BLOCK, type Lesson } from './lesson.ts';

export const growing_dog: Lesson = {
  work: {
    name: 'The Growing Dog',
    scenes: [
      {
        name: 'Farm',
        styles: ['farm'],
        actors: [
          { name: 'Dog', styles: ['dog'], x: -60, y: -100 },
          {
            name: 'Puppy',
            styles: ['dog'],
            x: 190,
            y: -220,
            scale: 45,
            scripts: [
              script('Click me and I bark.', on_click(play('dog_bark'), shake(0.5))),
              script('I never sit still.', on_start(), forever(next_style(), wait(0.2))),
            ],
          },
        ],
      },
    ],
    zh: {
      'The Growing Dog': '会长大的小狗',
      Farm: '农场',
      Dog: '大狗',
      Puppy: '小狗',
      'Click me and I bark.': '点我一下，我就会叫。',
      'I never sit still.': '我一刻也闲不住。',
    },
  },
  async teach(teacher) {
    await teacher.point_at('#theater-panel canvas');
    await teacher.say(
      { en: 'This dog will bark and grow when you click it', zh: '点一下，这只狗就会汪汪叫，还会长大' },
      4,
    );
    await teacher.say({ en: 'An event block waits for something to happen', zh: '事件积木会等待一件事情发生' }, 4);
    await teacher.say({ en: '1. From Events, take the block for a click', zh: '1. 从“事件”里拖出“被点击”积木' }, 2.5);
    await teacher.add('events', 'sprite_on_tap', { ...FIRST_BLOCK, x: 680 });
    await teacher.say(
      { en: '2. From Sound, put “play sound” inside', zh: '2. 从“声音”里拖出“播放声音”，放进里面' },
      2.5,
    );
    await teacher.add('sound', 'play_audio_2', { inside: 'sprite_on_tap' });
    await teacher.say(
      { en: '3. From Looks, add the block that changes the size', zh: '3. 从“外观”里拖出增加大小的积木' },
      2.5,
    );
    await teacher.add('appearance', 'self_change_scale_2', { below: 'play_audio_2' });
    await teacher.say({ en: '4. From Motion, add “jiggle”', zh: '4. 从“动作”里拖出“抖动”' }, 2.5);
    await teacher.add('actions', 'self_shake', { below: 'self_change_scale_2' });
    await teacher.say({ en: 'The blocks run from top to bottom', zh: '积木会从上到下依次运行' }, 4);
    await teacher.say({ en: '5. Press Start, then click the dog', zh: '5. 点击“开始”，再点一点大狗' }, 2);
    await teacher.start();
    for (const _ of [1, 2, 3]) {
      await teacher.click_stage(0.4, 0.62);
      await teacher.watch(0.5);
    }
    await teacher.say({ en: 'Your turn! Can you make it shrink instead?', zh: '轮到你啦！你能让它越变越小吗？' }, 5);
  },
};
