import type { BlockSvg } from './view.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

export type MenuEntry = {
  text: string;
  /** What reports call the choice. */
  name: string;
  enabled: boolean;
  callback: () => void;
  /** Attributes of the entry's element, such as a style that sets it apart. */
  attr?: Record<string, string>;
};

/** An entry of the engine's own, by its name, or a builder that is asked each time the menu opens. */
export type MenuItem<Target> = string | ((target: Target) => MenuEntry | null | undefined);

export type InjectionOptions = {
  /** The workspace's id; a new one when absent. */
  id?: string;
  /** Address of the folder with the engine's sounds and pictures. */
  media?: string;
  /** The toolbox as XML. Without one there is none. */
  toolbox?: string | Element;
  zoom?: {
    controls?: boolean;
    wheel?: boolean;
    startScale?: number;
    maxScale?: number;
    minScale?: number;
    scaleSpeed?: number;
  };
  /** Blocks with notches in their edges. */
  notch?: boolean;
  tooltip?: boolean;
  /** Drawing costs what is seen, so no number of blocks switches anything off; older callers still send one. */
  degrade_translate?: number;
  flyout?: {
    fixed_width?: number;
    corner_radius?: number;
    blocks?: { default_gap?: number; head_block_offset?: [number, number] };
    padding?: { left?: number };
  };
  show_scrollbars?: { flyout?: boolean };
  /** By how much the area that deletes is larger than toolbox and flyout: top, right, bottom, left. */
  delete_area_margin?: [number, number, number, number];
  /** Room to scroll beyond the blocks, as a part of the view ("90%"). */
  workspace?: { content_margin?: string };
  /** Longest field text shown. */
  field_max_length?: number;
  grid?: { spacing: number; step: number };
  context_menu?: { workspace?: MenuItem<WorkspaceSvg>[]; block?: MenuItem<BlockSvg>[] };
  /** A picture of blocks: nothing can be changed. */
  readOnly?: boolean;
  /** Like `readOnly`, and it does not react at all. */
  disable?: boolean;
};
