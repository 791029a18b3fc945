/** A work as it is written: everything goes by its name, and the builder makes the ids. */
import type { Point, RawMidi, ToolboxSwitch } from '#document/project_document.ts';
import type { Script } from './script.ts';

/** Outlined letters, drawn into an image. Lines are parted by "\n". */
export type Lettering = { name: string; text: string; size: number; fill: string; outline: string };

/** A text names a file of the library: "coin" is all its frames, "coin_2" one of them. */
type StyleSource = string | { name: string; svg: string } | Lettering;

export type VariableSource = {
  name: string;
  /** A list makes it one. */
  value: number | string | (number | string)[];
  /** Where it shows, by its top left corner; a `hidden` one waits for a block. */
  monitor?: Point & { theme?: 'pure' | 'score' | 'HP' | 'clock' | 'coin'; scale?: number; hidden?: true };
};

type EntitySource = {
  name: string;
  styles: StyleSource[];
  /** Its own; a clone gets copies. */
  variables?: VariableSource[];
  scripts?: Script[];
};

export type ActorSource = EntitySource & {
  x?: number;
  y?: number;
  /** Percent. */
  scale?: number;
  /** Degrees, counterclockwise. */
  direction?: number;
  /** 0 turns freely, 1 faces left or right, 2 never turns. */
  rotation_type?: 0 | 1 | 2;
  hidden?: true;
};

export type SceneSource = EntitySource & {
  /** The one in front first. A work opens with the scripts of its very first actor. */
  actors: ActorSource[];
};

export type Work = {
  name: string;
  toolbox?: ToolboxSwitch[];
  variables?: VariableSource[];
  pieces?: Record<string, RawMidi>;
  /** The names of untrained models. */
  models?: string[];
  scenes: SceneSource[];
  /** Each text of the work in simplified Chinese. Without this table, the texts stay as written in every language. */
  zh?: Record<string, string>;
};

export const LANGUAGES = ['zh', 'tw', 'en'] as const;
export type Language = (typeof LANGUAGES)[number];
