/*
 * Draws walking people, robots and animals that share one body. `person` turns each phase into a
 * lag with `trail`, gives that to the character's own function and hands the outfit it returns to
 * `biped`, which draws it at the same phase. An outfit holds plain colours for sleeves, hands,
 * trousers and shoes, and drawings for the torso, the head and, where needed, what is held or lies
 * behind. Head parts are drawn around the middle of the skull at 0, 0; torso parts lie roughly
 * between -82 and -20. Whatever should trail behind the steps takes its angle or offset from the
 * lag.
 */
import { looping, type Title } from '../artwork.ts';
import {
  AMBER,
  BLUE,
  BROWN,
  CREAM,
  GREEN,
  INK,
  LILAC,
  LIME,
  NAVY,
  ORANGE,
  PINK,
  PURPLE,
  RED,
  SKIN,
  SKY,
  SLATE,
  STEEL,
  shade,
  TEAL,
  tint,
  WHITE,
  YELLOW,
} from '../drawing/colours.ts';
import { joined, solid } from '../drawing/shading.ts';
import {
  at,
  both_sides,
  type Drawing,
  disc,
  line,
  oval,
  rect,
  ring,
  type Shape,
  shape,
  soft,
  star,
  times,
  twinkle,
} from '../drawing/shapes.ts';
import { eye, eyes, face, laugh, muzzle, smile } from './face.ts';
import { type Biped, biped, trail } from './gaits.ts';

/**
 * Used for the pirate's hands, skull and ear, which have to match.
 */
const TANNED = '#E9A877';
/**
 * Colours a whole skull for the superhero, but only the oval behind the visor for the astronaut.
 */
const DARK_SKIN = '#B9774E';
/**
 * Hair comes in two pieces, one drawn before the skull and a fringe after it, so both need the
 * very same colour.
 */
const DARK_HAIR = '#4A2C4E';

/**
 * The middle is at 0, 0, which is what hats, hair and faces are placed by: the edges are 48 to the
 * sides and 42 up and down. Markings may be drawn larger than that, as the pirate's scarf is from
 * -60 to 60, and count on `solid` to fit them to the outline. Parts meant to lie behind the head
 * go before it in the list.
 */
const skull = (colour: string, markings: Shape[] = []) => solid(oval(0, 0, 48, 42, colour), 6, markings);
/**
 * There is just one, on the left, because the faces look to the right, with eyes centred around 8
 * to 10. It reaches from -54 to -36 across the skull's edge at -48, so it has to come after the
 * skull and the hair to be seen whole.
 */
const ear = (skin: string) => [disc(-45, 10, 9, skin), disc(-45, 10, 4, shade(skin))];
/**
 * The neck is at -82 and the hem hangs from -33 at the sides to -27 in the middle. Both halves
 * mirror each other around 0. Markings such as belts and stripes are passed in rather than drawn
 * on top, so they can be plain rectangles wider than the body, which narrows towards the neck.
 */
const shirt = (colour: string, markings: Shape[] = []) =>
  solid(shape('M-15 -82C-24 -68 -26 -46 -23 -33C-14 -25 14 -25 23 -33C26 -46 24 -68 15 -82Z', colour), 5, markings);
/**
 * Starts at the same neck height as the shirt but flares out to 37 on each side at the hem, where
 * the shirt has 23, and ends a little lower. Either can therefore serve as a torso without moving
 * the head or the arms.
 */
const dress = (colour: string, markings: Shape[] = []) =>
  solid(shape('M-14 -82C-20 -62 -33 -44 -37 -28C-20 -17 20 -17 37 -28C33 -44 20 -62 14 -82Z', colour), 5, markings);
/**
 * Meant as a marking, not as a drawing of its own: at 80 wide it runs from -40 to 40, past the
 * sides of the shirt and of the dress, which is 37 at its widest. One rectangle so fits both. It
 * covers the heights from -45 to -37, just above the hems.
 */
const belt = (colour: string) => rect(-40, -45, 80, 8, colour);
/**
 * Reaches above the skull, to about -49 where the skull ends at -42, so that the hair has some
 * thickness, and its lower edge waves across the forehead to leave the face free. It has to follow
 * the skull in the list. Headgear may go on either side of it: the wizard's hat comes later and
 * covers it, while the princess's crown comes earlier, so that the hair hides the crown's foot at
 * -44.
 */
const fringe = (colour: string) =>
  solid(
    shape(
      'M-50 12C-62 -30 -30 -50 2 -49C36 -50 58 -26 49 4C44 -10 32 -14 22 -26C10 -12 -16 -8 -32 -10C-34 0 -40 8 -50 12Z',
      colour,
    ),
    4,
  );
/**
 * Only heights change with the lag, and more the farther they are from the shoulder. The outer
 * corner at -72 goes from -66 at a lag of -1 to -42 at 1, the lower one from -34 to -22, while the
 * ends at -82 and -32 stay fixed as if fastened to the body. It belongs in `behind`, since its
 * inner edge runs on past the middle of the body to 6.
 */
const cape = (colour: string, lag: number) =>
  solid(
    shape(
      `M-8 -82C-30 -80 -50 ${-66 + lag * 4} -72 ${-54 + lag * 12}Q-54 -46 -56 ${-28 + lag * 6}Q-30 -20 6 -32Z`,
      colour,
    ),
  );
/**
 * The hand is at 0, 0, with the grip running from 10 below it to 6 above. A blade has to have its
 * root at -10, where the guard crosses; the guard is drawn after it and hides the joint. Both the
 * knight's straight blade and the pirate's curved one keep to this.
 */
const sword = (blade: Shape) => [blade, line('M0 10V-6', BROWN, 6), line('M-11 -10H11', AMBER, 6)];

/** `lag` swings from -1 to 1 behind the steps. */
const person = (title: Title, dress_up: (lag: number) => Biped) =>
  looping(title, (phase): Drawing => biped(phase, dress_up(trail(phase))));

/**
 * Each function runs again for every phase, so an outfit must follow from its lag alone. Lists are
 * painted in order: bunches, skull, fringe, face. A multiple of the lag is a swing to either side,
 * and a constant shifts its middle: the astronaut's aerial, at `lag * 12 - 22`, tilts between -34
 * and -10. The girl's bunches are mirrored by `both_sides`, swing included, whereas the alien's
 * feelers are placed one by one so that both lean the same way: at a lag of 1 they stand at -6 and
 * 34. The robot's lamp changes colour as the lag crosses 0.
 */
export const PEOPLE = [
  person('Boy|男孩', (lag) => ({
    sleeves: tint(TEAL, 0.25),
    hands: SKIN,
    trousers: NAVY,
    shoes: RED,
    behind: at(-30, -58, solid(rect(-13, -19, 28, 40, AMBER, 11)), 1, 6 + lag * 5),
    torso: [shirt(TEAL), soft(star(6, -53, 8, CREAM), 1)],
    head: [
      skull(SKIN),
      at(-4, -42, shape('M-14 4Q-20 -12 -28 -14Q-10 -20 0 -6Q0 -18 -4 -24Q18 -18 18 4Z', '#7A4630'), 1, lag * 9),
      solid(
        shape(
          'M-48 8C-60 -30 -28 -50 2 -48C36 -50 58 -30 50 -8Q40 -12 34 -22Q30 -12 20 -10Q18 -16 14 -21Q2 -10 -14 -11L-12 -19Q-22 -10 -33 -8Q-34 4 -40 10Z',
          '#7A4630',
        ),
        4,
      ),
      ear(SKIN),
      face(laugh),
    ],
  })),
  person('Girl|女孩', (lag) => ({
    sleeves: tint(RED),
    hands: SKIN,
    trousers: SKIN,
    shoes: PURPLE,
    torso: [dress(RED, [rect(-40, -32, 80, 20, CREAM)]), disc(6, -62, 3, CREAM), disc(7, -51, 3, CREAM)],
    head: [
      both_sides(
        at(
          44,
          -24,
          [solid(shape('M0 -6C22 -20 36 4 28 24Q26 36 34 42C10 44 2 22 0 -6Z', DARK_HAIR), 4), disc(5, -3, 8, YELLOW)],
          1,
          lag * 14,
        ),
      ),
      skull(SKIN),
      fringe(DARK_HAIR),
      line('M-26 -26l12 -7', YELLOW, 5),
      face(),
    ],
  })),
  person('Astronaut|宇航员|太空人', (lag) => ({
    sleeves: '#D0D7F2',
    hands: ORANGE,
    trousers: '#D0D7F2',
    shoes: ORANGE,
    behind: solid(rect(-44, -82, 28, 48, STEEL, 9)),
    torso: [
      shirt('#E6EAFB', [belt(ORANGE)]),
      rect(-4, -66, 22, 15, NAVY, 4),
      disc(3, -58.5, 3, RED),
      disc(11, -58.5, 3, LIME),
    ],
    head: [
      at(-34, -34, [line('M0 0V-28', SLATE, 4), disc(0, -30, 6, RED)], 1, lag * 12 - 22),
      solid(oval(0, -2, 55, 49, '#DCE1F7'), 7),
      solid(rect(-35, -31, 84, 64, NAVY, 30), 0, [
        oval(8, 7, 36, 32, DARK_SKIN),
        shape('M-30 0C-30 -36 46 -36 46 0Q30 -6 24 -15Q0 -4 -30 0Z', INK),
      ]),
      solid(rect(-60, -14, 17, 32, ORANGE, 8), 4),
      eyes(10, 7, 16, 0.9),
      smile(11, 22),
    ],
  })),
  person('Knight|骑士|騎士', (lag) => ({
    sleeves: STEEL,
    hands: SLATE,
    trousers: STEEL,
    shoes: SLATE,
    torso: [shirt(BLUE, [belt(BROWN)]), twinkle(6, -59, 11, YELLOW)],
    held: sword(shape('M-6 -10V-58L0 -70L6 -58V-10Z', '#A9BEE6')),
    head: [
      at(-2, -44, solid(shape('M6 2C14 -34 -36 -42 -54 -6Q-42 -12 -36 -8Q-30 -16 -8 2Z', RED), 5), 1, lag * 10),
      solid(oval(0, -2, 52, 46, STEEL), 7, [rect(-27, -12, 72, 48, SKIN, 20)]),
      solid(shape('M-38 -12Q-4 -44 50 -34Q58 -22 55 -10Q10 -18 -38 -2Z', tint(STEEL, 0.45)), 4),
      line('M14 -29v8M26 -30v8M38 -29v8', SLATE, 3.5),
      disc(-37, -6, 8, AMBER),
      eyes(10, 7, 17, 0.92),
      smile(11, 23),
    ],
  })),
  person('Wizard|魔法师|魔法師', (lag) => ({
    sleeves: LILAC,
    hands: SKIN,
    trousers: NAVY,
    shoes: AMBER,
    behind: cape(NAVY, lag),
    torso: dress(PURPLE, [belt(YELLOW)]),
    held: [
      line('M0 10V-38', BROWN, 5),
      at(0, -46, soft(star(0, 0, 12, YELLOW), 2), 1, lag * 20),
      twinkle(20, -60 + lag * 7, 7, SKY),
    ],
    head: [
      solid(shape('M-46 -16C-62 10 -60 34 -50 46Q-30 52 -20 36H30Q44 48 52 34Q56 6 44 -16Z', ORANGE)),
      skull(SKIN),
      fringe(ORANGE),
      solid(
        shape(`M-36 -32Q-26 -62 -18 -76Q-32 -76 ${-48 + lag * 4} ${-68 + lag * 7}C-26 -112 16 -100 36 -36Z`, PURPLE),
        0,
        [shape('M-50 -44L50 -50V-20H-50Z', YELLOW)],
      ),
      at(0, -31, solid(oval(0, 0, 64, 11, PURPLE), 4), 1, -5),
      soft(star(2, -66, 7, CREAM), 1),
      face(),
    ],
  })),
  person('Ninja|忍者', (lag) => ({
    sleeves: '#5A62B4',
    hands: SKIN,
    trousers: NAVY,
    shoes: INK,
    torso: [shirt(NAVY, [belt(RED)]), line('M-6 -74L10 -48M18 -72L6 -56', shade(NAVY), 3)],
    held: [at(4, -14, [star(0, 0, 21, STEEL, 4, 0.36), disc(0, 0, 3.5, SLATE)], 1, lag * 40)],
    head: [
      at(
        -44,
        -18,
        [shape('M0 0Q-18 -22 -42 -14Q-26 4 0 0Z', RED), shape('M0 0Q-24 0 -34 22Q-10 22 0 0Z', shade(RED))],
        1,
        lag * 16,
      ),
      skull(NAVY, [rect(-24, -9, 68, 31, SKIN, 15), rect(-60, -26, 120, 13, RED)]),
      disc(-46, -18, 7, RED),
      eyes(10, 7, 17, 0.9),
      line('M-15 -7l15 4M35 -7l-15 4', INK, 3.5),
    ],
  })),
  person('Pirate|海盗|海盜', (lag) => ({
    sleeves: RED,
    hands: TANNED,
    trousers: NAVY,
    shoes: BROWN,
    torso: [
      shirt(CREAM, [rect(-40, -68, 80, 6, RED), rect(-40, -56, 80, 6, RED), belt(INK)]),
      rect(2, -47, 12, 12, YELLOW, 3),
    ],
    held: sword(shape('M-5 -10Q-2 -40 -10 -64Q18 -50 6 -10Z', '#A9BEE6')),
    head: [
      at(-44, -8, shape('M0 -6Q-26 -6 -30 22Q-6 20 4 0Z', RED), 1, lag * 16),
      skull(TANNED, [shape('M-60 0Q0 -22 60 -12V-60H-60Z', RED)]),
      ear(TANNED),
      ring(-46, 23, 5, YELLOW, 3),
      solid(shape('M-62 -22Q-60 -44 -38 -44C-28 -80 32 -80 40 -46Q62 -48 64 -26Q0 -36 -62 -22Z', '#47306A'), 4),
      line('M-61 -22Q0 -36 63 -26', YELLOW, 4),
      line('M-8 -58L14 -42M14 -58L-8 -42', WHITE, 4.5),
      line('M-38 16L14 -12', INK, 3),
      oval(-10, 6, 12, 11.5, INK),
      eye(28, 7),
      laugh(11, 24),
    ],
  })),
  person('Superhero|超级英雄|超級英雄', (lag) => ({
    sleeves: LIME,
    hands: WHITE,
    trousers: GREEN,
    shoes: ORANGE,
    behind: cape(ORANGE, lag),
    torso: [shirt(GREEN, [belt(YELLOW)]), shape('M10 -72L-2 -57H5L2 -47L16 -62H8Z', YELLOW)],
    head: [
      at(
        -30,
        -42,
        solid(joined(disc(-10, -8, 19, DARK_HAIR), disc(-22, 2, 13, ''), disc(4, -16, 13, ''))),
        1,
        lag * 12,
      ),
      skull(DARK_SKIN),
      fringe(DARK_HAIR),
      line('M-38 -33l13 -10', ORANGE, 7),
      shape('M-34 -6Q-10 -14 9 -3Q30 -14 49 -6Q48 22 27 21Q15 20 9 13Q2 21 -10 21Q-30 20 -34 -6Z', YELLOW),
      eyes(9, 6, 19, 0.88),
      smile(10, 28),
    ],
  })),
  person('Princess|公主', (lag) => ({
    sleeves: tint(PINK),
    hands: SKIN,
    trousers: SKIN,
    shoes: PURPLE,
    behind: at(-10, -116, solid(shape('M-36 -10C-52 20 -40 40 -60 58C-30 78 10 66 20 30Z', AMBER)), 1, lag * 6),
    torso: [dress(PINK, [shape('M6 -56L-14 -10H28Z', CREAM)]), line('M-16 -57Q4 -51 20 -57', PURPLE, 5)],
    head: [
      skull(SKIN),
      at(
        0,
        -44,
        [soft(shape('M-18 0L-23 -24L-10 -14L0 -30L10 -14L23 -24L18 0Z', YELLOW), 2), disc(0, -12, 4.5, RED)],
        1,
        lag * 4 - 6,
      ),
      fringe(AMBER),
      face(),
      line('M-17 1l-5 -3M35 1l5 -3', INK, 2.6),
    ],
  })),
  person('Monkey King|孙悟空|孫悟空', (lag) => ({
    sleeves: AMBER,
    hands: SKIN,
    trousers: RED,
    shoes: INK,
    behind: at(-18, -38, line('M0 0C-30 8 -48 -6 -46 -26C-44 -42 -26 -38 -32 -26', '#C9793C', 8), 1, lag * 12),
    torso: [
      shirt(YELLOW, [rect(-40, -45, 80, 30, ORANGE)]),
      line('M-8 -42l3 9M4 -42l1 10M15 -42l-2 9', INK, 3),
      line('M-16 -76Q4 -64 18 -76M8 -68l6 10', TEAL, 8),
    ],
    held: [line('M0 44V-70', RED, 7), line('M0 44V34M0 -60V-72', YELLOW, 9)],
    head: [
      both_sides([disc(48, 6, 14, '#C9793C'), disc(50, 6, 8, SKIN)]),
      shape('M-14 -38Q-14 -54 -6 -60Q-2 -52 2 -50Q6 -56 14 -56L14 -38Z', '#C9793C'),
      skull('#C9793C', [joined(disc(-9, 4, 21, SKIN), disc(25, 4, 20, ''), oval(9, 22, 29, 17, ''))]),
      line('M-43 -17Q-20 -27 0 -23C10 -24 6 -36 0 -32M44 -17Q32 -25 18 -23C8 -24 12 -36 18 -32', YELLOW, 5),
      eyes(9, 6, 17),
      laugh(10, 23),
    ],
  })),
  person('Robot|机器人|機器人', (lag) => ({
    sleeves: STEEL,
    hands: ORANGE,
    trousers: STEEL,
    shoes: BLUE,
    torso: [solid(rect(-25, -78, 50, 50, SKY, 12)), disc(7, -54, 10, WHITE), disc(7, -54, 6, lag > 0 ? RED : YELLOW)],
    head: [
      at(0, -34, [line('M0 0V-24', SLATE, 4), solid(disc(0, -28, 8, RED), 3)], 1, lag * 16),
      solid(rect(-56, -10, 110, 26, ORANGE, 7), 4),
      solid(rect(-47, -37, 94, 76, SKY, 22), 7),
      rect(-29, -23, 70, 48, INK, 15),
      [-8, 22].map((x) => rect(x - 5, -13, 11, 19, '#8FFFE0', 5.5)),
      line('M1 13Q8 19 15 13', '#8FFFE0', 3.5),
    ],
  })),
  person('Alien|外星人', (lag) => ({
    sleeves: LILAC,
    hands: LIME,
    trousers: PURPLE,
    shoes: YELLOW,
    torso: [shirt(PURPLE, [belt(YELLOW)]), ring(7, -58, 5, LILAC, 3)],
    head: [
      [-1, 1].map((side) =>
        at(
          side * 20,
          -32,
          [line('M0 0V-28', shade(LIME), 5), solid(disc(0, -32, 8, PINK), 3)],
          1,
          side * 20 + lag * 14,
        ),
      ),
      both_sides(shape('M44 -8L68 -16Q68 12 44 16Z', shade(LIME))),
      solid(oval(0, 0, 52, 40, LIME)),
      times(3, (i) => eye(8 + (i - 1) * 26, i === 1 ? -8 : 4, i === 1 ? 1.15 : 0.9)),
      laugh(9, 20),
    ],
  })),
  person('Panda|熊猫|熊貓', (lag) => ({
    sleeves: '#40305C',
    hands: '#40305C',
    trousers: '#40305C',
    shoes: '#40305C',
    behind: disc(-29, -38, 8, '#40305C'),
    torso: solid(oval(0, -52, 31, 29, '#F3EDFA'), 6, [rect(-40, -90, 80, 25, '#40305C')]),
    held: [
      line('M0 18V-52', GREEN, 7),
      line('M-4 -16h8M-4 -36h8', LIME, 3),
      at(
        0,
        -48,
        [shape('M0 0Q4 -20 22 -22Q20 -4 0 0Z', GREEN), shape('M0 8Q14 -4 28 4Q14 16 0 8Z', LIME)],
        1,
        lag * 12,
      ),
    ],
    head: [
      both_sides(disc(34, -33 + lag * 2, 16, '#40305C')),
      solid(oval(0, 0, 52, 43, '#F3EDFA')),
      [-1, 1].map((side) => [
        at(8 + side * 21, 5, oval(0, 0, 13, 17, '#5B4880'), 1, side * -24),
        eye(8 + side * 20, 4, 0.82),
      ]),
      muzzle(8, 19),
    ],
  })),
];
