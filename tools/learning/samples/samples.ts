import { animal_echo } from './animal_echo.ts';
import { dragon_tale } from './dragon_tale.ts';
import { drum_star } from './drum_star.ts';
import { flying_school } from './flying_school.ts';
import { jelly_jump } from './jelly_jump.ts';
import { sky_flowers } from './sky_flowers.ts';
import { star_catcher } from './star_catcher.ts';

/** In the order of the examples dialog, which shows the first three at its top. */
export const samples = [star_catcher, jelly_jump, sky_flowers, animal_echo, drum_star, dragon_tale, flying_school];
