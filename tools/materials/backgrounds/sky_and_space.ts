/*
 * Assembles four backgrounds above or beyond the ground: a sky over the clouds, open space, the
 * moon and an alien planet. Each scene is painted from back to front, beginning with a sky or a
 * dark band, then stars and planets, then far shapes, hills and near details. The helpers draw one
 * object around its own origin, which the scenes repeat in other sizes and colours.
 */
import { still } from '../artwork.ts';
import { WHITE } from '../drawing/colours.ts';
import { within } from '../drawing/shading.ts';
import { arch, at, disc, fade, line, oval, rect, shape, soft, star } from '../drawing/shapes.ts';
import { WOOD } from './parts/interiors.ts';
import { cloud, glow, hill, humps, mountain, rock, sky, stars, sun, wave } from './parts/landscape.ts';
import { band, block, place } from './parts/layout.ts';
import { crater, earth, planet, ringed_planet } from './parts/planets.ts';
import { BARK } from './parts/plants.ts';

function air_balloon(colour: string) {
  // The outline is kept because the stripes are clipped to it.
  const envelope = shape('M-22 84C-130 -10 -70 -100 0 -100C70 -100 130 -10 22 84Z', colour);
  // The stripes are two nested ovals: a pale one 96 wide and one in the main colour 36 wide on
  // top, which leaves five stripes across. Both are taller than the balloon, so the clip decides
  // their ends. The basket comes last and covers the lower ends of the ropes.
  return [
    line('M-20 84L-14 116M20 84L14 116', BARK, 3),
    envelope,
    within(envelope, oval(0, -8, 48, 100, '#FFF8EE')),
    within(envelope, oval(0, -8, 18, 100, colour)),
    rect(-18, 112, 36, 28, WOOD, 7),
  ];
}

/**
 * Stands on y = 0 and is about 120 high without the aerial. The aerial starts just inside the
 * curved edge, so a change to the dome's outline has to move it too.
 */
const dome = [
  shape('M-120 0C-120 -160 120 -160 120 0Z', '#E3E8FA'),
  shape('M-76 -56C-60 -118 60 -118 76 -56Z', '#8FCFF2'),
  arch(0, 0, 44, 44, '#7F88B8'),
  line('M70 -96L96 -160', '#B5BDE0', 5),
  disc(98, -166, 8, '#F7857F'),
];
/**
 * The stalks lean -22, 20 and 0 degrees at scales 0.7, 0.85 and 1, so the tall upright one is
 * painted last and stands in front. Each pod reaches down to -144 and hides the end of its stalk
 * at -150.
 */
const alien_plant = (colour: string) =>
  [-22, 20, 0].map((angle, i) =>
    at(
      0,
      0,
      [line('M0 0Q-24 -80 0 -150', '#6B4FA5', 9), glow(0, -170, 50, colour), block(disc(0, -170, 26, colour), 7)],
      0.7 + i * 0.15,
      angle,
    ),
  );

/**
 * Feet are hidden by what is painted later. The alien towers stand at 630, while the hill after
 * them has its edge between 578 and 622, so no base shows; lowering that hill or raising a tower
 * would uncover it. The pale band in outer space is one wave stroked 300, 190 and 90 wide, each
 * stroke faint, so it grows stronger towards its middle. Craters take the colour of the hill they
 * lie on, so the two must be changed together.
 */
export const SKY_AND_SPACE = [
  still('Above the clouds|云端天空|雲端天空', [
    sky('#6FBDF7', '#DDF3FF', 800),
    sun(-190, 140, 52, '#FFF3BD'),
    place(cloud(), [-560, 260, 1.4], [110, 110, 0.8], [640, 460, 1.1], [-220, 520, 0.8]),
    at(210, 290, air_balloon('#F7958A'), 0.8),
    at(-440, 470, air_balloon('#8FD9B6'), 0.55),
    at(520, 190, air_balloon('#C3A6F0'), 0.5),
    at(-40, 790, mountain('#A9C4EE', WHITE), 0.65),
    humps(750, '#DBEBFD', 12),
    humps(850, WHITE, 9),
  ]),
  still('Outer space|太空', [
    band(0, 900, '#1F1B4D'),
    [300, 190, 90].map((width) => fade(0.13, line(wave(460, 170, 1, 160), '#7F5CD6', width))),
    stars(890, 110),
    at(150, 170, ringed_planet('#F7B58A', '#FFE3B5'), 0.7),
    at(-220, 740, earth, 0.85),
    at(-560, 220, planet('#F2858A'), 0.6),
    at(590, 690, planet('#8FA9F7'), 1.1),
    at(230, 620, planet('#8FDBC2'), 0.22),
    at(-190, 250, [fade(0.4, shape('M0 -7L-130 0L0 7Z', '#BFE8FF')), disc(0, 0, 8, '#E8F7FF')], 1, 28),
  ]),
  still('On the moon|月球表面', [
    sky('#17153D', '#332F70'),
    stars(560, 70),
    at(-130, 220, earth),
    place(mountain('#7F80B0'), [-540, 640, 0.6], [-280, 640, 0.4], [560, 640, 0.65]),
    hill(600, '#A3A5CC', 18, 3),
    at(190, 640, dome),
    at(400, 640, dome, 0.6),
    hill(645, '#C7C9E3', 10),
    at(-470, 690, [
      line('M0 0V-150', WHITE, 6),
      rect(0, -150, 84, 56, '#FF9A66', 4),
      soft(star(42, -121, 15, WHITE), 1),
    ]),
    place(crater('#C7C9E3'), [-220, 720, 0.9], [200, 830, 1.3], [-580, 820, 1.5], [560, 740], [-90, 860, 0.5]),
    place(rock('#A3A5CC'), [690, 830, 0.7], [-330, 800, 0.35]),
  ]),
  still('Alien planet|外星世界', [
    sky('#3F2A7D', '#F29AB8'),
    stars(320, 30),
    at(90, 270, ringed_planet('#8FDFDB', '#E3FAF0'), 1.1),
    at(-230, 130, planet('#FFD28F'), 0.32),
    at(-560, 270, planet('#C9A5F5'), 0.55),
    place(
      shape('M-70 0Q-14 -110 -26 -220Q-70 -236 -56 -262Q0 -290 56 -262Q70 -236 26 -220Q14 -110 70 0Z', '#A566B5'),
      [-420, 630],
      [-130, 630, 0.6],
      [430, 630, 1.2],
      [680, 630, 0.7],
    ),
    hill(600, '#B87FC9', 22, 4),
    hill(660, '#DBA9DF', 12, 3),
    place(alien_plant('#9FF5CF'), [-250, 700], [600, 720, 1.2]),
    place(alien_plant('#FFDF8F'), [260, 690, 0.7], [-640, 710, 1.1]),
    place(crater('#DBA9DF'), [-120, 840], [380, 800, 1.2], [-520, 820, 0.9]),
  ]),
];
