import type { Container } from 'pixi.js';
import type { StageApp } from '../core/stage_app.ts';
import { ease_bounce, type TransitionTimeline } from './transition_timeline.ts';
import { whirl } from './whirl.ts';

/** The way from one scene to the next. Both show, and stand where they belong. */
export type Passage = {
  app: StageApp;
  timeline: TransitionTimeline;
  outgoing: Container;
  incoming: Container;
  /** Runs the callback when the new scene has arrived, or the passage is broken off. */
  at_end(clean_up: () => void): void;
};

type Transition = (passage: Passage) => void;

/** The new scene pushes the old one away. It comes from so many views further right and down. */
const slide =
  (x: number, y: number): Transition =>
  ({ app: { width, height }, timeline, outgoing, incoming }) =>
    timeline.from(incoming, 0.5, { x: x * width, y: y * height }).to(outgoing, 0.5, { x: -x * width, y: -y * height });

/** The new scene falls over the old one. */
const bounce =
  (x: number, y: number): Transition =>
  ({ app: { width, height }, timeline, incoming }) =>
    timeline.from(incoming, 1, { x: x * width, y: y * height }, { ease: ease_bounce });

/** By the names that programs use. */
export const transitions: Record<string, Transition> = {
  slide_up: slide(0, 1),
  slide_down: slide(0, -1),
  slide_left: slide(1, 0),
  slide_right: slide(-1, 0),
  bounce_up: bounce(0, 1),
  bounce_down: bounce(0, -1),
  bounce_left: bounce(1, 0),
  bounce_right: bounce(-1, 0),
  fade_in_out: ({ timeline, outgoing, incoming }) =>
    timeline.to(outgoing, 0.5, { alpha: 0 }).from(incoming, 0.5, { alpha: 0 }),
  distort: whirl,
};
