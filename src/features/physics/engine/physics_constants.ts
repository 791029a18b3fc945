// The engine counts in metres with y down; blocks and the stage count in pixels with y up.
import type { Point } from '#document/project_document.ts';

const PIXELS_PER_METRE = 10;

export const px_to_m = (px: number) => px / PIXELS_PER_METRE;
export const m_to_px = (m: number) => m * PIXELS_PER_METRE;

/** Takes a velocity, force or gravity from the stage's orientation to the engine's, or back. */
export const flip_y = ({ x, y }: Point): Point => ({ x, y: 0 - y });

export const physics_pair_key = (a: string, b: string) => `${a}---${b}`;

export const DEFAULT_DENSITY = 1;
export const DEFAULT_FRICTION = 0.1;
export const DEFAULT_RESTITUTION = 0;

/** Seconds. */
export const TIME_STEP = 1 / 60;
/** A machine that cannot keep up slows the simulation down instead of falling ever further behind. */
export const MOST_STEPS_PER_FRAME = 3;
/** With the usual 8 velocity iterations, a tower of crates that may turn never stops trembling. */
export const STEP_CONFIG = { velocityIterations: 16, positionIterations: 3, particleIterations: 3 };

/** Pixels. */
export const PARTICLE_RADIUS = 10;
/** Pixels between the outermost particles and the image's edge: about the gap at which they rest on a floor. */
export const PARTICLE_INSET = 3;
