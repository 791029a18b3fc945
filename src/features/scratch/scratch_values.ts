import type { Scalar } from './sb3_project.ts';

/** The stage is twice the Scratch stage, and so is every length. */
export const STAGE_SCALE = 2;
export const STAGE_SIZE = { width: STAGE_SCALE * 480, height: STAGE_SCALE * 360 };

/** Scratch keeps typed numbers as texts. One that would lose digits as a number ("007") stays a text. */
export const typed_value = (value: Scalar) =>
  typeof value === 'string' && /^-?\d/.test(value) && String(Number(value)) === value ? Number(value) : value;

/** Reads a table with a key from the file, which may be "constructor". */
export const look_up = <V>(table: Record<string, V>, key: string) =>
  Object.hasOwn(table, key) ? table[key] : undefined;

export const ROTATION_TYPES = { 'all around': 0, 'left-right': 1, "don't rotate": 2 };
