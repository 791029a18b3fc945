import type { Point } from '#document/project_document.ts';
import type { StageTimer } from '#stage/facade/stage_timer.ts';
import type { TavlonStage } from '#stage/tavlon_stage.ts';
import type { DomainFunction, Vorn } from '#vorn';
import type { CloneOrderManager } from './clones/clone_order_manager.ts';
import type { RuntimeCommandQueue } from './command_queue.ts';
import type { StageInput } from './input/stage_input.ts';

/** What a program does at a block, by the block's type. */
export type FunctionTable = Record<string, DomainFunction>;

/** What the block functions work with; the same for all. */
export type FunctionParts = {
  vorn: Vorn;
  stage: TavlonStage;
  timer: StageTimer;
  input: StageInput;
  clones: CloneOrderManager;
  /** For dialogs on the stage. */
  dialog_command_queue: RuntimeCommandQueue;
  /** For windows that use the camera. */
  scanner_command_queue: RuntimeCommandQueue;
  /** Where the pointer is on the stage. */
  get_mouse_data(): Point;
  /** For answers that may come late: the callback does nothing once the run in which it was made is over. */
  in_this_run<Args extends unknown[]>(callback: (...args: Args) => void): (...args: Args) => void;
};
