import type { Field } from './fields/field.ts';
import type { BlockVisibility } from './interfaces.ts';
import type { Block } from './model/block.ts';

/** What the blocks of a page do in its own way, in all its workspaces. It sets these before the first one. */
export const page_hooks = {
  get_visibility: ({ visible }: { visible: BlockVisibility }): BlockVisibility => visible,
  /** Opens an editor of the page's own for a field. False leaves it to the engine. */
  edit_field: (_field: Field): boolean => false,
  /** By how much the images on a block are enlarged. */
  get_image_scale: (_block: Block | null): number => 1,
  /** Whether a press ends a double click: it neither takes back nor repeats what the first one has done. */
  is_second_press: (): boolean => false,
};
