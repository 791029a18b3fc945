import type { Point } from '#document/project_document.ts';

export const PhysicsBodyType = { NORMAL: 0, ELASTIC: 1 } as const;
export type PhysicsBodyType = (typeof PhysicsBodyType)[keyof typeof PhysicsBodyType];

/** The pointer's hold on a body. */
export type Grip = { pull_to(point: Point): void; release(): void };

/** What the hard and the soft form of a body share. Everything is in the engine's units and orientation. */
export type BodyForm = {
  readonly type: PhysicsBodyType;
  /** Takes the shape of the actor's current costume, at the actor's place. */
  init(): void;
  set_enabled(flag: boolean): void;
  is_enabled(): boolean;
  is_dynamic(): boolean;
  /** Where the actor's pivot is. */
  get_position(): Point;
  set_position(point: Point): void;
  get_rotation(): number;
  set_rotation(angle: number): void;
  get_linear_velocity(): Point;
  set_linear_velocity(velocity: Point): void;
  /** Acts during the next step. */
  apply_force(force: Point): void;
  grab(point: Point): Grip;
  /** After each step. */
  on_tick(): void;
  destroy(): void;
};
