/*
 * Turns small pictures, written as rows of 0 and 1, into entries for a lattice image field. The
 * full list gives each preset a title from its key and its place in PRESETS as index. Both
 * defaults start from the lights of the heart: the custom one is the base, and the preset one lays
 * the heart's title and index over it.
 */
import { message } from '#blocks/definitions/building/options.ts';
import type { LatticeImage } from '#blocks/engine/fields/lattice/lattice_image.ts';

/** The firmware knows the same images by their place in this list. */
const PRESETS = {
  Heart: '01010 11111 11111 01110 00100',
  Small_Heart: '00000 01010 01110 00100 00000',
  Yes: '00000 00001 00010 10100 01000',
  No: '10001 01010 00100 01010 10001',
  Happy: '00000 01010 00000 10001 01110',
  Sad: '00000 01010 00000 01110 10001',
  Confused: '00000 01010 00000 01010 10101',
  Angry: '10001 01010 00000 11111 10101',
  Asleep: '00000 11011 00000 01110 00000',
  Surprised: '01010 00000 00100 01010 00100',
  Silly: '10001 00000 11111 00011 00011',
  Fabulous: '11111 11011 00000 01010 01110',
  Meh: '11011 00000 00010 00100 01000',
  T_shirt: '11011 11111 01110 01110 01110',
  Roller_Skate: '00011 00011 11111 11111 01010',
  Duck: '01100 11100 01111 01110 00000',
  House: '00100 01110 11111 01110 01010',
  Tortoise: '00000 01110 11111 01010 00000',
  Butterfly: '11011 11111 00100 11111 11011',
  Stick_Figure: '00100 11111 00100 01010 10001',
  Ghost: '01110 10101 11111 11111 10101',
  Sword: '00100 00100 00100 01110 00100',
  Giraffe: '11000 01000 01000 01110 01010',
  Skull: '01110 10101 11111 01110 01110',
  Umbrella: '01110 11111 00100 10100 11100',
  Snake: '11000 11011 01010 01110 00000',
  Rabbit: '10100 10100 11110 11010 11110',
  Cow: '10001 10001 11111 01110 00100',
  Quarter_Note: '00100 00100 00100 11100 11100',
  Eight_note: '00100 00110 00101 11100 11100',
  Pitchfork: '10101 10101 11111 00100 00100',
  Target: '00100 01110 11011 01110 00100',
  Triangle: '00000 00100 01010 11111 00000',
  Left_Triangle: '10000 11000 10100 10010 11111',
  Chess_Board: '01010 10101 01010 10101 01010',
  Diamond: '00100 01010 10001 01010 00100',
  Small_Diamond: '00000 00100 01010 00100 00000',
  Square: '11111 10001 10001 10001 11111',
  Small_Square: '00000 01110 01010 01110 00000',
  Scissors: '11001 11010 00100 11010 11001',
};

/**
 * Without the spaces each character is one light, row after row: '01010 11111 ...' becomes a flat
 * array of 25 numbers that starts 0, 1, 0, 1, 0, 1.
 */
const lights_of = (rows: string) => [...rows.replaceAll(' ', '')].map(Number);

/**
 * Object.entries keeps the order in which these keys are written, so Heart gets index 0,
 * Small_Heart 1 and Yes 2. A preset inserted in the middle shifts the index of all that follow it.
 */
export const get_lattice_list = (): LatticeImage[] =>
  Object.entries(PRESETS).map(([name, rows], index) => ({
    title: message(`MICRO_${name}`),
    index,
    value: lights_of(rows),
  }));

/**
 * The spread comes first, so that title and index win over those of the custom default. Index 0
 * holds only while Heart stays the first preset.
 */
export const get_preset_default = (): LatticeImage => ({
  ...get_custom_default(),
  title: message('MICRO_Heart'),
  index: 0,
});

/**
 * The lights are built anew at each call, so a change to one image's array does not reach
 * another's.
 */
export const get_custom_default = (): LatticeImage => ({ title: '', index: '', value: lights_of(PRESETS.Heart) });
