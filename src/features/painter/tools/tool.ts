import type { FloatLayer } from '../document/float_layer.ts';

export type Press = {
  point: paper.Point;
  /** How far from a handle a press still counts, in drawing units. A finger gets more room. */
  reach: number;
  isRightButton: boolean;
  shiftKey: boolean;
  altKey: boolean;
};

/** What happens between a press and its release. */
export type Gesture = {
  move?(point: paper.Point): void;
  end?(): void;
  /**
   * Long work after the release, in small steps. It is done in the background, or at once when the user goes on. It
   * may be undone before its last step, which alone changes the drawing; redo calls this again.
   */
  finish?(): Iterator<unknown>;
};

export interface Tool {
  /** `items` were selected until now. */
  turnOn?(items: paper.Item[]): void;
  /** Whatever the tool was working on goes into the drawing. */
  turnOff?(): void;
  press(press: Press): Gesture | undefined;
  /** The pointer moves without a press, or has left. Gives the CSS cursor. */
  hover(point: paper.Point | undefined, reach: number): string;
  /** `pointer` is where the pointer is, pressed or not. */
  drawFloatLayer(layer: FloatLayer, pointer: paper.Point | undefined): void;
  /** While the tool is on, undo and redo step through this. */
  readonly history?: { canUndo(): boolean; canRedo(): boolean; undo(): void; redo(): void };
}

/** Hands the canvas back to the select tool, with these items selected. */
export type Finish = (items?: paper.Item[]) => void;
