import type { Point } from '#document/project_document.ts';

/** What a simulation attaches to an actor that it moves. The basic blocks ask it before they act on the image. */
export type TargetBody = {
  /** Answers a move by so many pixels (y up) in its own way. False leaves the move to the caller. */
  take_move(by: Point): boolean;
  /** Contacts that the pixels may miss: bodies come to rest a hair apart. */
  touches_actor(actor_id: string): boolean;
  /** `edges` are bits of `EdgeFlag`; none means any. */
  touches_edge(edges?: number): boolean;
  /** Whether the simulation, and no script, has brought it to where it is. */
  is_driven(): boolean;
  /** False while the body draws the image itself. */
  takes_effects(): boolean;
  /** Gives a new clone a body of its own. */
  clone_to(clone_id: string): void;
};
