import type { DropdownOption } from '#plyk';

/** What a field asks of the editor when it is to be edited in a menu or picker. Positions are window pixels. */
export type WidgetRequest = {
  type: 'dropdown' | 'keyboard' | 'note' | 'preset_lattice' | 'custom_lattice';
  /** The field's value: the entry that is marked. */
  value: string;
  /** Sets the field, wherever its block has been redrawn since, and ends its editing unless it goes on. */
  set_value(value: string, goes_on?: boolean): void;
  /**
   * Below the field, or above it: `bottom` is measured from the window's lower edge. With both it is above only where it
   * does not fit below.
   */
  position: { left: number; top?: number; bottom?: number };
  option: DropdownOption[];
  /** The workspace's scale, never below 1, and the field's width. */
  block_info: { scale: number; field_width: number };
  /** Whether the entries carry numbers, and as images of what. */
  is_have_index: boolean | 'scene' | 'style';
  /** Entries are shown as images. */
  item_type?: { img_type: 'scene' | 'style' };
};
