/*
 * Joins the block tables of the three board families into one; for a type in two tables, the later
 * one would win.
 */
import type { BlockTable } from '#blocks/definitions/building/block_table.ts';
import { arduino_blocks } from './arduino/arduino_blocks.ts';
import { microbit_blocks } from './microbit/microbit_blocks.ts';
import { weeemake_blocks } from './weeemake/weeemake_blocks.ts';

export const hardware_blocks: BlockTable = { ...arduino_blocks, ...weeemake_blocks, ...microbit_blocks };
