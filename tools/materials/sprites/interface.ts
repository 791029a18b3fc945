/*
 * Draws the controls and displays of a game's screen, in two lists: buttons to press, and signs,
 * gauges and boards to show. A button is a label on a coloured cap, drawn once at rest and once
 * pushed down. Signs and gauges produce their frames and the frames' titles from the same
 * sequence, so a title keeps to its picture.
 */
import { type Artwork, states, still, type Title } from '../artwork.ts';
import {
  AMBER,
  BLUE,
  BROWN,
  CREAM,
  GREEN,
  INK,
  LILAC,
  NAVY,
  ORANGE,
  PINK,
  PURPLE,
  RAINBOW,
  RED,
  SKY,
  SLATE,
  STEEL,
  shade,
  TAN,
  TEAL,
  tint,
  WHITE,
  YELLOW,
} from '../drawing/colours.ts';
import { lettering } from '../drawing/lettering.ts';
import { joined, solid } from '../drawing/shading.ts';
import {
  around,
  at,
  both_sides,
  cycle,
  type Drawing,
  disc,
  heart,
  line,
  polar,
  rect,
  ring,
  shape,
  soft,
  star,
  times,
  turn,
  twinkle,
} from '../drawing/shapes.ts';

/**
 * The dark plate stays at 9 while the coloured plate and the label move down by the sunk distance.
 * At rest a rim of 9 shows below; sunk by 7, it is 2, which makes the press visible without moving
 * the button.
 */
function key_cap(colour: string, label: Drawing, { width = 96, radius = 48, sunk = 0 } = {}) {
  // Takes the middle of the plate, so both plates have the same outline at different heights.
  const plate = (y: number, fill: string) => rect(-width / 2, y - 46, width, 92, fill, radius);
  // The dark plate comes first, so that the coloured one covers all but its rim.
  return [plate(9, shade(colour)), plate(sunk, colour), at(0, sunk, label)];
}

/**
 * The form holds a width and a radius for both states. The sunk distance is set after the form is
 * spread, so the pressed state wins over any value in it.
 */
const button = (title: Title, colour: string, label: Drawing, form = {}) =>
  states(title, {
    'Normal|正常': key_cap(colour, label, form),
    'Pressed|按下': key_cap(tint(colour, 0.15), label, { ...form, sunk: 7 }),
  });

/**
 * Points right and lies around (0, 0), so it can be turned or enlarged in place. The signpost and
 * the large arrow use it too.
 */
const arrow = (colour: string) => soft(shape('M-22 -7H0V-20L23 0L0 20V7H-22Z', colour));
/**
 * Turns the arrow but not the cap, whose rim must stay at the bottom. As y grows downwards, 90
 * points down and -90 points up.
 */
const arrow_button = (title: Title, angle: number) => button(title, BLUE, turn(angle, arrow(WHITE)), { radius: 26 });
/**
 * Ends at x = -2, leaving the right half free for the sound waves or the cross.
 */
const speaker = soft(shape('M-25 -8H-15L-2 -19V19L-15 8H-25Z', WHITE));

/**
 * Labels are drawn around (0, 0), the middle of the cap. The sound button and the switch build
 * their states directly, because theirs are on and off instead of normal and pressed. The switch's
 * knob, of radius 26 at x = 29 or -29, keeps a gap of 7 to the track at its end, above and below.
 */
export const BUTTONS: Artwork[] = [
  button('Start button|开始按钮|開始按鈕', ORANGE, at(0, 0, lettering('START', WHITE), 0.95), { width: 260 }),
  button('Play button|播放按钮|播放按鈕', GREEN, soft(shape('M-11 -19L21 0L-11 19Z', WHITE), 4)),
  button('Pause button|暂停按钮|暫停按鈕', AMBER, line('M-12 -16V16M12 -16V16', WHITE, 13)),
  button('Replay button|重玩按钮|重玩按鈕', TEAL, [
    line('M19 9A21 21 0 1 1 13 -16', WHITE, 9),
    soft(shape('M22 -24L24 -6L6 -7Z', WHITE), 2),
  ]),
  button('Home button|主页按钮|首頁按鈕', PURPLE, soft(shape('M0 -24L25 -1H17V20H8V5H-8V20H-17V-1H-25Z', WHITE), 2)),
  button('Settings button|设置按钮|設定按鈕', SLATE, [
    ring(0, 0, 15, WHITE, 12),
    around(8, () => rect(-5.5, -28, 11, 12, WHITE, 3)),
  ]),
  states('Sound button|声音按钮|聲音按鈕', {
    'On|开|開': key_cap(PINK, [speaker, line('M9 -8Q14 0 9 8M18 -17Q31 0 18 17', WHITE, 5.5)]),
    'Off|关|關': key_cap(SLATE, [speaker, line('M11 -8L27 8M27 -8L11 8', WHITE, 5.5)]),
  }),
  button('Yes button|正确按钮|正確按鈕', GREEN, line('M-21 1L-7 16L21 -15', WHITE, 12)),
  button('No button|错误按钮|錯誤按鈕', RED, at(0, 0, lettering('×', WHITE), 1.4)),
  button('Help button|帮助按钮|說明按鈕', SKY, at(0, 0, lettering('?', WHITE), 1.1)),
  arrow_button('Left button|向左按钮|向左按鈕', 180),
  arrow_button('Right button|向右按钮|向右按鈕', 0),
  arrow_button('Up button|向上按钮|向上按鈕', -90),
  arrow_button('Down button|向下按钮|向下按鈕', 90),
  button('Blank button|空白按钮|空白按鈕', TEAL, false, { width: 240, radius: 28 }),
  states('Switch|开关|開關', {
    'On|开|開': [rect(-62, -33, 124, 66, GREEN, 33), solid(disc(29, 0, 26, WHITE), 5)],
    'Off|关|關': [rect(-62, -33, 124, 66, STEEL, 33), solid(disc(-29, 0, 26, WHITE), 5)],
  }),
];

/**
 * The darker copy lies 2 lower inside the scaling, so the relief grows with the text: 6 at a scale
 * of 3.
 */
const raised = (text: string, colour: string, scale: number) =>
  at(0, 0, [at(0, 2, lettering(text, shade(colour), 9.5)), lettering(text, colour, 9.5)], scale);

/**
 * One frame for each sign, in the order given. A sign reads the same in any language, so its title
 * repeats it.
 */
const signs = (title: Title, all: string[], colour_of: (index: number) => string, scale: number): Artwork => ({
  title,
  frames: all.map((sign, i) => raised(sign, colour_of(i), scale)),
  frame_titles: all.map((sign): Title => `${sign}|${sign}`),
});

/** From full down to empty; each frame is named by how much is left. */
const gauge = (title: Title, most: number, draw: (left: number) => Drawing): Artwork => ({
  title,
  frames: times(most + 1, (i) => draw(most - i)),
  frame_titles: times(most + 1, (i): Title => `${most - i}|${most - i}`),
});

/**
 * The tails start at x = 130 and the band, painted over them, ends at 166, so their inner ends are
 * hidden. They hang 14 below the band.
 */
const ribbon = (colour: string) => [
  both_sides(soft(shape('M130 -20H204L184 18L204 56H130Z', shade(colour)))),
  solid(rect(-166, -46, 332, 88, colour, 14), 8),
];
/**
 * Marks a lost heart or an unearned star, which keeps its place and shape.
 */
const EMPTY = '#D5CFE6';
/**
 * Fills both bubbles, so they match.
 */
const PAPER = '#F6F1FF';

/**
 * A gauge with a most of 5 has six frames, from 5 to 0. The health bar is 39.4 wide for each
 * point, 197 when full, and takes its colour from left - 1: red for 1, green for 4 and 5. At 0 the
 * bar is left out. On the winning sign the middle star comes last in the list, so it overlaps its
 * neighbours.
 */
export const DISPLAYS: Artwork[] = [
  still('You win|胜利|勝利', [
    [-1, 1, 0].map((i) =>
      at(
        i * 84,
        i ? -72 : -92,
        [soft(star(0, 4, 40, shade(YELLOW)), 5), soft(star(0, 0, 40, YELLOW), 5)],
        i ? 0.9 : 1.25,
        i * 16,
      ),
    ),
    ribbon(RED),
    at(-78, -5, lettering('YOU', WHITE)),
    at(80, -5, lettering('WIN', WHITE)),
    both_sides(twinkle(156, -78, 16, AMBER)),
  ]),
  still('Game over|游戏结束|遊戲結束', [
    solid(rect(-170, -104, 340, 216, NAVY, 36), 10),
    at(0, -46, raised('GAME', YELLOW, 1.55)),
    at(0, 42, raised('OVER', PINK, 1.55)),
  ]),
  signs('Countdown|倒计时|倒數計時', ['3', '2', '1', 'GO'], (i) => cycle([RED, ORANGE, AMBER, GREEN], i), 3),
  // With 0 last, the number of a frame is the digit it shows.
  signs('Numbers|数字|數字', [...'1234567890'], () => AMBER, 1.7),
  signs('Math signs|运算符号|運算符號', [...'+−×÷=?'], (i) => cycle(RAINBOW, i + 3), 1.7),
  gauge('Health bar|血条|血條', 5, (left) => [
    rect(-100, -20, 224, 40, INK, 20),
    left > 0 && solid(rect(-80, -13, left * 39.4, 26, cycle([RED, ORANGE, AMBER, GREEN, GREEN], left - 1), 13), 6),
    at(-98, 1, solid(heart(RED), 4), 1.35),
  ]),
  gauge('Lives|生命值', 3, (left) => times(3, (i) => at(i * 60 - 60, 0, solid(heart(i < left ? RED : EMPTY), 5), 1.1))),
  gauge('Star rating|星级|星級', 3, (left) =>
    times(3, (i) => {
      // Stars fill from the left: with 2 left, the first two are yellow and the third is empty.
      const colour = i < left ? YELLOW : EMPTY;
      // The outer stars sit at x = -78 and 78, tilted by 14 degrees away from the upright middle
      // one, which is 16 higher.
      return at(
        i * 78 - 78,
        i === 1 ? -16 : 0,
        [soft(star(0, 4, 31, shade(colour)), 4), soft(star(0, 0, 31, colour), 4)],
        1,
        i * 14 - 14,
      );
    }),
  ),
  still(
    'Speech bubble|对话框|對話框',
    solid(joined(rect(-125, -70, 250, 136, PAPER, 44), shape('M-74 50Q-72 84 -94 102Q-44 98 -26 50Z', '')), 7),
  ),
  still('Thought bubble|思考气泡|思考泡泡', [
    solid(
      joined(
        rect(-90, -50, 180, 100, PAPER),
        ...times(9, (i) => disc(polar(i * 40, 88)[0], polar(i * 40, 42)[1], 38, '')),
      ),
      7,
    ),
    solid(disc(-88, 94, 15, PAPER), 4),
    solid(disc(-112, 118, 9, PAPER), 3),
  ]),
  still('Signpost|路牌', [
    solid(rect(-10, -62, 20, 160, BROWN, 6)),
    solid(shape('M-68 -48H48L80 -10L48 28H-68Q-76 28 -76 20V-40Q-76 -48 -68 -48Z', TAN), 7),
    at(-2, -13, arrow(CREAM), 1.15),
    disc(-60, -13, 4, BROWN),
  ]),
  still('Message board|公告板|佈告欄', [
    solid(rect(-200, -130, 400, 280, TAN, 30), 10),
    rect(-180, -110, 360, 232, CREAM, 16),
    solid(rect(-90, -152, 180, 54, TEAL, 18), 7),
    [-36, 0, 36].map((x) => soft(star(x, -127, 10, WHITE), 1)),
  ]),
  still('Crosshair|准星|準星', [
    ring(0, 0, 34, RED, 7),
    around(4, () => line('M0 -20V-48', RED, 7)),
    disc(0, 0, 5, RED),
  ]),
  still('Arrow|箭头|箭頭', [at(0, 6, arrow(shade(LILAC)), 2.4), at(0, 0, arrow(LILAC), 2.4)]),
];
