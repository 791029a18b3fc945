/** A model that learns to play. Each generation restarts the work, so the title is part of its only scene. */
import * as b from '../source/blocks.ts';
import { block, named, script } from '../source/script.ts';
import type { ActorSource } from '../source/work.ts';
import { again_button, common_zh, confetti, small_lettering, title_lettering } from './common.ts';
import type { Sample } from './sample.ts';

const OUTLINE = '#1d62a8';
/**
 * This has to be the name listed under `models` in the work. Making, using and training the model
 * all refer to it.
 */
const model_name = named('model', 'Bird brain');
/**
 * Birds and bamboo both start from this event, so the first gap sets off together with the flock.
 */
const on_ready = (...DO: ReturnType<typeof block>[]) => block('auto_player_on_ai_ready', { DO });
/**
 * The size without the sign lets one comparison cover sky and ground: a height of 431 and one of
 * -431 both exceed 430.
 */
const size_of = (NUM: ReturnType<typeof block>) => block('math_single', { OP: 'ABS', NUM });

/**
 * The model's 3 inputs and 2 outputs must agree with the three features, the mutation's item count
 * and the two actions. Heights are divided by 50 and speed by 10 to keep the inputs small: a
 * height of 170 becomes 3.4. In each turn the features are set first, then the decision may call
 * "flap", and "fly" moves the bird. A flap sets the speed to 9 and each turn takes off 0.6, so it
 * lifts a bird by 63 units in 15 turns. `distance` counts the turns survived and is the score
 * recorded for the brain.
 */
const bird: ActorSource = {
  name: 'Bird',
  styles: ['bird'],
  scale: 60,
  variables: [
    { name: 'speed', value: 0 },
    { name: 'distance', value: 0 },
  ],
  scripts: [
    script(
      'Twenty birds get a brain each. When all have crashed, the best brains are mixed for the next flock.',
      b.on_start(),
      block('auto_player_init_new_model', { model_name, input: 3, output: 2, LAYER0: 4 }),
      block('auto_player_use_model_unsupervised', { actor_num: '20', model_name }),
      block('auto_player_set_action', { ACTION0: named('text', 'flap'), ACTION1: 'auto_player_no_action' }),
      b.wait(1.2),
      block('auto_player_run_game_ai'),
      block('auto_player_train_save_restart', { algorithm_name: 'evolution', model_name }),
    ),
    script(
      'My brain sees how high I am, where the gap is and how fast I fall. Then it decides: flap, or not?',
      on_ready(
        b.set_effect('hue', b.random(0, 359)),
        b.set_x(b.random(-50, 50)),
        b.until(
          block('auto_player_actor_is_dead'),
          block(
            'auto_player_set_feature',
            {
              FEATURE0: b.divided(b.y_of(), 50),
              FEATURE1: b.divided(b.y_of('Bamboo'), 50),
              FEATURE2: b.divided(b.get('speed'), 10),
            },
            '<mutation items="3"/>',
          ),
          block('auto_player_make_decision'),
          b.call('fly'),
        ),
        block('auto_player_record_score_and_delete_actor', { val_name: named('variable', 'distance') }),
      ),
    ),
    script(
      'Nobody tells the birds when to flap. They find out by themselves!',
      b.define('flap', [], b.set('speed', 9), b.next_style()),
    ),
    script(
      'I fall faster and faster. Bamboo, ground and sky end my flight.',
      b.define(
        'fly',
        [],
        b.change('speed', -0.6),
        b.change_y(b.get('speed')),
        b.change('distance', 1),
        b.if_then(b.or(b.touching('Bamboo'), b.greater(size_of(b.y_of()), 430)), block('auto_player_actor_die')),
      ),
    ),
  ],
};

/**
 * Draws one pole from `top` down. The last of the eight rings starts at 7 * 98 = 686 and is 16
 * high, so a pole is 702 high in all.
 */
function pole(top: number) {
  const joints = Array.from({ length: 8 }, (_, index) => top + index * 98);
  const rings = joints.map((y) => `<rect y="${y}" width="86" height="16" rx="8" fill="#a5dc4e"/>`);
  // The stem begins 4 below the first ring's top edge and ends 4 above the last one's bottom edge,
  // so the rings cover both of its ends.
  return `<path d="M7 ${top + 4}h72v694H7z" fill="#4cc26a"/><path d="M59 ${top + 4}h20v694H59z" fill="#37a85a"/>${rings.join('')}`;
}

/**
 * The upper pole ends at 702 and the lower one begins at 916, which leaves a gap of 214 around
 * 809, the middle of the 1618 high picture. That is why the actor's own y tells the birds where
 * the gap is; keep it centred if the poles change. Even moved by 170, the picture reaches 639 from
 * the stage's middle, beyond the 430 where flights end, so no bird gets round it. One pass takes
 * 119 steps of 7, from 480 to -353.
 */
const bamboo: ActorSource = {
  name: 'Bamboo',
  styles: [
    {
      name: 'Bamboo',
      svg: `<svg xmlns="http://www.w3.org/2000/svg" width="86" height="1618">${pole(0)}${pole(916)}</svg>`,
    },
  ],
  x: 480,
  scripts: [
    script(
      'I pass ten times, with my gap at another height each time. A bird that is still flying then has finished school.',
      on_ready(
        b.repeat(
          10,
          b.go_to(480, b.random(-170, 170)),
          b.until(b.less(b.x_of(), -350), b.change_x(-7)),
          b.change('score', 1),
          b.play('coin'),
        ),
        b.broadcast('win'),
      ),
    ),
  ],
};

/**
 * Shared by the title, the teacher and the hint. The 1.2 seconds equal the bird's wait before the
 * game runs, so the words start to fade as the flock takes off. Change both together.
 */
const intro = script('I show before each new flock.', b.on_start(), b.wait(1.2), b.fade_out(0.3));

/**
 * The name comes after the spread so that it replaces any name the lettering brings along. "party"
 * is the message that the scene's confetti is given, and "the end" is sent once the words have
 * faded in.
 */
const diploma: ActorSource = {
  name: 'Result',
  styles: [{ ...title_lettering('They\nlearned it!', OUTLINE), name: 'Result' }],
  y: -130,
  hidden: true,
  scripts: [
    script(
      'The birds have learned to fly: school is over.',
      b.on_message('win', b.play('win'), b.broadcast('party'), b.fade_in(0.5), b.broadcast('the end')),
    ),
  ],
};

/**
 * The score is visible from the start because there is no title scene and no script to show it.
 * Without a `banner`, this sample is left out of the list of banners.
 */
export const flying_school: Sample = {
  work: {
    name: 'Flying School',
    toolbox: ['block_ai_game'],
    models: ['Bird brain'],
    variables: [{ name: 'score', value: 0, monitor: { x: 175, y: 435, theme: 'score' } }],
    scenes: [
      {
        name: 'Game',
        styles: ['above_the_clouds'],
        actors: [
          bird,
          bamboo,
          diploma,
          confetti('party'),
          again_button,
          { name: 'Title', styles: [title_lettering('Flying School', OUTLINE)], y: -90, scripts: [intro] },
          { name: 'Teacher', styles: ['robot_1'], x: 200, y: 165, scale: 155, scripts: [intro] },
          {
            name: 'Hint',
            styles: [
              small_lettering('Hint', 'Watch the birds learn to fly\nthrough 10 gaps, all by themselves.', OUTLINE),
            ],
            y: -228,
            scripts: [intro],
          },
        ],
      },
    ],
    zh: {
      ...common_zh,
      'Flying School': '飞行学校',
      'Watch the birds learn to fly\nthrough 10 gaps, all by themselves.': '看小鸟们自己学会\n飞过 10 道竹门。',
      'They\nlearned it!': '小鸟\n学会啦！',
      Bird: '小鸟',
      Bamboo: '竹门',
      Teacher: '老师',
      'Bird brain': '小鸟大脑',
      speed: '速度',
      distance: '距离',
      flap: '拍翅膀',
      fly: '飞行',
      'Twenty birds get a brain each. When all have crashed, the best brains are mixed for the next flock.':
        '20 只小鸟各有一个大脑。全都撞倒以后，最好的大脑会组合起来，交给下一群小鸟。',
      'My brain sees how high I am, where the gap is and how fast I fall. Then it decides: flap, or not?':
        '我的大脑能看到我有多高、缺口在哪里、我落得有多快，然后决定拍不拍翅膀。',
      'Nobody tells the birds when to flap. They find out by themselves!':
        '没有人告诉小鸟什么时候拍翅膀，它们会自己学会！',
      'I fall faster and faster. Bamboo, ground and sky end my flight.':
        '我越落越快。碰到竹子、飞得太低或太高，飞行就结束了。',
      'I pass ten times, with my gap at another height each time. A bird that is still flying then has finished school.':
        '我会经过十次，每次缺口的高度都不同。到最后还在飞的小鸟就毕业了。',
      'I show before each new flock.': '每一群小鸟出发前，我都会出现。',
      'The birds have learned to fly: school is over.': '小鸟学会飞行，毕业啦。',
    },
  },
  async demo(player) {
    // The first flocks crash at once.
    await player.wait(9);
    // Twenty birds on the stage mean that a new flock is ready. How long training takes differs
    // from run to run, so this waits for the sight and not for a fixed time.
    while ((await player.find('Bird')).length < 20) await player.wait(0.2);
    // The title is gone once its fade is over, and the flight can be seen without words in front
    // of it.
    while ((await player.find('Title')).length > 0) await player.wait(0.1);
    player.record();
    // Records at least 3.5 seconds, but stops early if the title returns, since that means the
    // flock has crashed and the work has restarted.
    for (let step = 0; step < 35 && (await player.find('Title')).length === 0; step++) await player.wait(0.1);
  },
};
