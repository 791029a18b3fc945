import { GAME_BOARDS } from './game_boards.ts';
import { GAME_HALLS } from './game_halls.ts';
import { GAME_WORLDS } from './game_worlds.ts';
import { HOME } from './home.ts';
import { LAND } from './land.ts';
import { SCHOOL } from './school.ts';
import { SKY_AND_SPACE } from './sky_and_space.ts';
import { TOWN } from './town.ts';
import { WATERS } from './waters.ts';

/** By the library's filters, in the order in which it shows them. */
export const BACKGROUNDS = {
  GAME: [...GAME_WORLDS, ...GAME_HALLS, ...GAME_BOARDS],
  LIFE: [...HOME, ...SCHOOL, ...TOWN],
  NATURE: [...LAND, ...WATERS, ...SKY_AND_SPACE],
};
