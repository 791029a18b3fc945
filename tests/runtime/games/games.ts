import { block, forever, get, repeat, set } from '#vorn/testing';
import type { Sprite, Sprites } from './play.ts';
import {
  add,
  both,
  clone_begins,
  clone_of,
  end_clone,
  go,
  go_to,
  hear,
  hide,
  if_,
  is,
  is_beyond,
  is_clone,
  next_scene,
  not,
  rise,
  scene_before,
  scene_begins,
  show,
  start,
  stop_other_sprites,
  stop_own_others,
  stop_this,
  tell,
  tell_and_wait,
  touches,
  until,
  when,
} from './words.ts';

/** What a class builds first: its name, what the variables count after 100 frames, and the sprites of each scene. */
type Game = [name: string, counts: Record<string, number>, ...scenes: Sprites[]];

/** Meets a sprite in the middle of the stage in its 15th frame. */
const walk = forever(go(10));
const racer: Sprite = {
  x: -200,
  scripts: [start(forever(go(10), if_(touches('Line'), stop_other_sprites, add('winners'), stop_this)))],
};

export const games: Game[] = [
  // The beginning
  [
    'who waits for the last life finds what another sprite sets at the start, and at a message',
    { lives: 3, shields: 3, over: 0 },
    {
      Judge: {
        scripts: [
          start(until(is('lives', 'EQ', 0)), add('over')),
          hear('shield', until(is('shields', 'EQ', 0)), add('over')),
        ],
      },
      Hero: { scripts: [start(set('lives', 3), tell('shield')), hear('shield', set('shields', 3))] },
    },
  ],

  // Touching
  [
    'a coin that hides at once is collected once',
    { score: 1, coins: 1 },
    {
      Hero: { x: -200, scripts: [start(forever(go(10), if_(touches('Coin'), add('score'))))] },
      Coin: { scripts: [start(forever(if_(touches('Hero'), add('coins'), hide)))] },
    },
  ],
  [
    'a coin hides, and its next script counts',
    { score: 4 },
    {
      Hero: { scripts: [start(repeat(4, go_to(-200), repeat(20, go(20))))] },
      Coin: {
        scripts: [
          start(forever(if_(touches('Hero'), hide, repeat(12), show))),
          start(forever(if_(touches('Hero'), add('score')))),
        ],
      },
    },
  ],
  [
    'a hero goes home from each enemy, and his next script counts the lives',
    { homes: 6, hits: 6, laughs: 6 },
    {
      Hero: {
        x: -200,
        scripts: [
          start(walk),
          start(forever(if_(touches('Enemy'), add('homes'), go_to(-200)))),
          start(forever(if_(touches('Enemy'), add('hits')))),
        ],
      },
      Enemy: { scripts: [start(forever(if_(touches('Hero'), add('laughs'))))] },
    },
  ],
  [
    'a hero goes home from each enemy, and counts it further down in the same loop',
    { hits: 6 },
    {
      Hero: {
        x: -200,
        scripts: [start(forever(go(10), if_(touches('Enemy'), go_to(-200)), if_(touches('Enemy'), add('hits'))))],
      },
      Enemy: {},
    },
  ],
  [
    'a basket, its apple and a judge count each catch',
    { falls: 5, score: 5, judged: 5 },
    {
      Apple: { y: 200, scripts: [start(forever(rise(-20), if_(touches('Basket'), add('falls'), go_to(0, 200))))] },
      Basket: { y: -200, scripts: [start(forever(if_(touches('Apple'), add('score'))))] },
      Judge: { x: 280, scripts: [start(forever(if_(touches('Apple', 'Basket'), add('judged'))))] },
    },
  ],
  [
    'a judge counts once what both sprites have felt',
    { ball: 5, target: 5, judged: 5 },
    {
      Ball: {
        x: -200,
        scripts: [
          start(repeat(90, go(20), if_(touches('Target'), add('ball')), if_(is_beyond('x', 150), go_to(-200)))),
        ],
      },
      Target: { size: 20, scripts: [start(forever(if_(touches('Ball'), add('target'), hide, repeat(12), show)))] },
      Judge: { y: 280, scripts: [start(forever(if_(touches('Target', 'Ball'), add('judged'))))] },
    },
  ],
  [
    'an apple falls again, and "when touching the basket" counts',
    { score: 5 },
    {
      Apple: {
        y: 200,
        scripts: [
          start(forever(rise(-20))),
          start(forever(if_(touches('Basket'), go_to(0, 200)))),
          when(touches('Basket'), add('score')),
        ],
      },
      Basket: { y: -200 },
    },
  ],
  [
    'two shells that hit at once hurt twice',
    { hits: 6, hurt: 6 },
    {
      Shell: {
        x: 2000,
        size: 20,
        scripts: [
          start(repeat(3, clone_of('__self'), clone_of('__self'), repeat(20))),
          clone_begins(go_to(-200), forever(go(20), if_(touches('Tank'), add('hits'), end_clone))),
        ],
      },
      Tank: { scripts: [start(forever(if_(touches('Shell'), add('hurt'))))] },
    },
  ],
  [
    'two ghosts that catch a hero at once throw him back once',
    { bites: 14, hits: 7 },
    {
      Ghost: {
        x: 2000,
        scripts: [
          start(clone_of('__self'), clone_of('__self')),
          clone_begins(go_to(-200), forever(go(20), if_(touches('Hero'), add('bites'), go_to(-200)))),
        ],
      },
      Hero: { scripts: [start(forever(if_(touches('Ghost'), add('hits'), go(30))))] },
    },
  ],
  [
    'a raft carries the hero who stands on it, in every frame',
    { rides: 50 },
    {
      Hero: { y: 60, scripts: [start(repeat(5), repeat(50, rise(-4), if_(touches('Raft'), rise(4))))] },
      Raft: { scripts: [start(forever(if_(touches('Hero'), go(0.1), add('rides'))))] },
    },
  ],
  [
    'a hero steps back from the wall, which feels him, and climbs along it',
    { bumps: 8, felt: 8, slips: 0 },
    {
      Hero: {
        x: -200,
        scripts: [
          start(
            repeat(
              30,
              go(10),
              if_(touches('Wall'), add('bumps'), go(-10)),
              rise(3),
              if_(touches('Wall'), add('slips'), rise(-3)),
            ),
          ),
        ],
      },
      Wall: { x: 200, size: 300, scripts: [start(forever(if_(touches('Hero'), add('felt'))))] },
    },
  ],
  [
    'a hero who pushes against a wall falls on beside it, faster and faster',
    { landings: 0 },
    {
      Hero: {
        y: 400,
        own: ['speed'],
        scripts: [
          start(
            repeat(
              15,
              go(5),
              if_(touches('Wall'), go(-5)),
              add('speed', -3),
              rise(get('speed')),
              if_(touches('Wall'), set('speed', 0), add('landings')),
            ),
          ),
        ],
      },
      Wall: { x: 500, size: 900 },
    },
  ],
  [
    'a shot flies until it touches a ufo, which hides at once, and then asks what it has touched',
    { hits: 1, ufos: 1, moons: 0 },
    {
      Shot: {
        x: -200,
        scripts: [
          start(until(touches('Ufo'), go(10)), if_(touches('Moon'), add('moons')), if_(touches('Ufo'), add('hits'))),
        ],
      },
      Ufo: { scripts: [start(until(touches('Shot')), add('ufos'), hide)] },
      Moon: { x: 200 },
    },
  ],
  [
    'the first hit breaks a shield, and each further one costs a life',
    { shields: -1, lives: -5 },
    {
      Ball: { x: -200, scripts: [start(forever(go(10), if_(touches('Boss'), go_to(-200))))] },
      Boss: {
        scripts: [start(until(touches('Ball')), add('shields', -1), forever(if_(touches('Ball'), add('lives', -1))))],
      },
    },
  ],
  [
    'a castle waits for one hit after another',
    { hits: 3 },
    {
      Ball: { x: -200, scripts: [start(forever(go(5), if_(touches('Castle'), go_to(-200))))] },
      Castle: { scripts: [start(...Array.from({ length: 5 }, () => [until(touches('Ball')), add('hits')]).flat())] },
    },
  ],
  [
    'a boss asks in another way after each hit',
    { hits: 3 },
    {
      Ball: { x: -200, scripts: [start(forever(go(5), if_(touches('Boss'), go_to(-200))))] },
      Boss: {
        scripts: [
          start(forever(...[0, 1, 2, 3].map((n) => if_(both(is('hits', 'EQ', n), touches('Ball')), add('hits'))))),
        ],
      },
    },
  ],
  [
    'a hero lands, is lifted out of the ground and jumps',
    { jumps: 3 },
    {
      Hero: {
        own: ['speed'],
        scripts: [
          start(
            forever(
              add('speed', -1),
              rise(get('speed')),
              if_(touches('Ground'), until(not(touches('Ground')), rise(1)), set('speed', 12), add('jumps')),
            ),
          ),
        ],
      },
      Ground: { y: -250, size: 300, scripts: [start(forever(touches('Hero')))] },
    },
  ],
  [
    'a ball turns at the paddle, which beeps',
    { turns: 2, beeps: 2 },
    {
      Ball: {
        y: 100,
        own: ['speed'],
        scripts: [
          start(
            set('speed', -8),
            forever(
              rise(get('speed')),
              if_(is_beyond('y', 150), set('speed', -8)),
              if_(touches('Paddle'), set('speed', 8), add('turns')),
            ),
          ),
        ],
      },
      Paddle: { y: -150, scripts: [start(forever(if_(touches('Ball'), add('beeps'))))] },
    },
  ],
  [
    'a ball bounces, and each script hears it once',
    { first: 3, last: 3, other: 3 },
    {
      Ball: {
        scripts: [
          start(
            repeat(
              90,
              block('self_go_forward', { steps: 20 }),
              if_(touches('__edge'), add('first')),
              block('self_bounce_off_edge'),
              if_(touches('__edge'), add('last')),
            ),
          ),
          start(forever(if_(touches('__edge'), add('other')))),
        ],
      },
    },
  ],

  // Scenes
  [
    'a door leads to the next scene, and no further',
    { second: 1, third: 0 },
    {
      Hero: { x: -200, scripts: [start(walk), start(forever(if_(touches('Door'), next_scene)))] },
      Door: {},
    },
    { Two: { scripts: [scene_begins(add('second'))] } },
    { Three: { scripts: [scene_begins(add('third'))] } },
  ],
  [
    'each level has its own hero, who has come to his door, too, until the start of his level puts him in place',
    { first: 1, second: 0 },
    {
      Hero: { x: -200, scripts: [start(forever(go(10), if_(touches('Door'), add('first'), next_scene)))] },
      Door: {},
    },
    {
      Heroine: {
        x: -200,
        scripts: [scene_begins(go_to(-1200)), start(forever(go(10), if_(touches('Gate'), add('second'), next_scene)))],
      },
      Gate: {},
    },
    {},
  ],
  [
    'a hero stands on the ground of a scene that is still sliding in',
    { steps: 50 },
    {
      Ship: { scripts: [start(block('set_scene_transition', { transition: 'slide', direction: 'left' }), next_scene)] },
    },
    {
      Hero: { y: 60, scripts: [start(repeat(5), repeat(50, rise(-4), if_(touches('Ground'), rise(4), add('steps'))))] },
      Ground: {},
    },
  ],
  [
    'who walks off the stage comes to the next scene, and no further',
    { second: 1, third: 0 },
    { Hero: { scripts: [start(forever(go(10), if_(touches('__edge_right'), next_scene)))] } },
    { Two: { scripts: [scene_begins(add('second'))] } },
    { Three: { scripts: [scene_begins(add('third'))] } },
  ],
  [
    'after "game over" no meteor takes a life',
    { hits: 3 },
    {
      Ship: { scripts: [start(repeat(25), next_scene)] },
      Meteor: { scripts: [start(forever(if_(touches('Ship'), add('hits'), repeat(9))))] },
    },
    {},
  ],
  [
    'a hero meets his friend only in the scene of both, each time that he is there',
    { met: 2, elsewhere: 0 },
    {
      Hero: {
        scripts: [
          start(
            repeat(
              2,
              if_(touches('Friend'), add('met')),
              next_scene,
              repeat(10),
              if_(touches('Friend'), add('elsewhere')),
              scene_before,
              repeat(10),
            ),
          ),
        ],
      },
      Friend: {},
    },
    {},
  ],

  // Messages
  [
    'a coin that a message hides is collected once',
    { score: 1 },
    {
      Hero: { x: -200, scripts: [start(forever(go(5), if_(touches('Coin'), add('score'), tell('taken'))))] },
      Coin: { scripts: [hear('taken', hide)] },
    },
  ],
  [
    'an enemy sends the hero home, and takes one life each time',
    { hits: 6, homes: 6 },
    {
      Hero: { x: -200, scripts: [start(walk), hear('home', add('homes'), go_to(-200))] },
      Enemy: { scripts: [start(forever(if_(touches('Hero'), add('hits'), tell('home'))))] },
    },
  ],
  [
    'after each goal a message puts the ball into the middle',
    { goals: 5 },
    {
      Ball: {
        scripts: [
          start(repeat(58, go(20), if_(is_beyond('x', 210), add('goals'), tell('goal')))),
          hear('goal', go_to(0)),
        ],
      },
    },
  ],
  [
    'ten points lead to the next level, not to the one after',
    { points: 40, level: 1 },
    {
      Hero: {
        scripts: [
          start(repeat(40, add('points'), if_(is('points', 'GTE', 10), if_(is('level', 'EQ', 0), tell('up'))))),
        ],
      },
      Referee: { scripts: [hear('up', add('level'))] },
    },
  ],
  [
    'when no enemy is left, a message brings three more',
    { level: 4, left: 3 },
    {
      Hero: { scripts: [start(repeat(9, repeat(9), add('left', -1)))] },
      Director: { scripts: [start(forever(if_(is('left', 'EQ', 0), tell('new'))))] },
      Enemies: { scripts: [hear('new', set('left', 3), add('level'))] },
    },
  ],
  [
    'who waits for a message goes on when the last has done what it asks',
    { steps: 20, arrivals: 1 },
    {
      Director: { scripts: [start(tell_and_wait('march'), if_(is('steps', 'EQ', 20), add('arrivals')))] },
      Ann: { scripts: [hear('march', repeat(5, add('steps')))] },
      Ben: { scripts: [hear('march', repeat(15, add('steps')))] },
    },
  ],

  // Stop
  [
    'who stops the other scripts and has won hears the fanfare',
    { points: 10, won: 1, fanfares: 1 },
    {
      Hero: {
        scripts: [
          start(forever(add('points'), if_(is('points', 'EQ', 10), stop_own_others, set('won', 1), stop_this))),
          when(is('won', 'EQ', 1), add('fanfares'), repeat(200)),
        ],
      },
    },
  ],
  [
    'each phase stops the one before',
    { phase: 3, first: 1, second: 1, third: 1 },
    {
      Boss: {
        scripts: [
          start(repeat(3, repeat(10), stop_own_others, add('phase'))),
          when(is('phase', 'EQ', 1), add('first'), repeat(200)),
          when(is('phase', 'EQ', 2), add('second'), repeat(200)),
          when(is('phase', 'EQ', 3), add('third'), repeat(200)),
        ],
      },
    },
  ],
  [
    'at the end all others stop, and the banner shows',
    { over: 1, banners: 1 },
    {
      Judge: { scripts: [start(repeat(20), stop_other_sprites, set('over', 1))] },
      Banner: { scripts: [when(is('over', 'EQ', 1), add('banners'), repeat(200))] },
    },
  ],
  [
    'a scene that is played again begins anew, whatever was stopped in it',
    { rounds: 2, cheers: 1 },
    {
      Game: { scripts: [scene_begins(add('rounds'), repeat(10), stop_other_sprites, next_scene)] },
      Crowd: { scripts: [when(is('rounds', 'EQ', 2), add('cheers'), repeat(200))] },
    },
    { Again: { scripts: [scene_begins(repeat(10), if_(is('rounds', 'EQ', 1), scene_before))] } },
  ],
  ['of two who arrive at once, the first stops the other', { winners: 1 }, { Red: racer, Blue: racer, Line: {} }],

  // Clones
  [
    'a spark has set its life before "when life = 0" asks for it',
    { sparks: 3, out: 0 },
    {
      Gun: { scripts: [start(repeat(3, clone_of('Rocket'), repeat(10)))] },
      Rocket: { scripts: [clone_begins(clone_of('Spark'))] },
      Spark: {
        own: ['life'],
        scripts: [
          clone_begins(set('life', 2), add('sparks'), repeat(200)),
          when(both(is_clone, is('life', 'EQ', 0)), add('out'), end_clone),
        ],
      },
    },
  ],
];
