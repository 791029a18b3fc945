import type { TavlonStage } from '#stage/tavlon_stage.ts';
import type { DomainFunction, Vorn } from '#vorn';

/** What a program does at a block, by the block's type. */
export type FunctionTable = Record<string, DomainFunction>;

/** What block functions work with. */
export type FunctionParts = {
  vorn: Vorn;
  stage: TavlonStage;
  /** Where the pointer is on the stage. */
  get_mouse_data(): { x: number; y: number };
  /** The ids of an entity's styles, as the user has ordered them. */
  get_entity_styles_order(entity_id: string): string[];
};
