import type { BlockSvg } from './drawing/view.ts';
import { BlockOptionType, WorkspaceOptionType } from './interfaces.ts';
import type { WorkspaceSvg } from './page/workspace_svg.ts';
import { parse_attr_deep } from './utils/records.ts';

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

/** What a page says of the workspace it wants; the rest is as in `defaults`. */
export type InjectionOptions = {
  /** The workspace's id; a new one when absent. */
  id?: string;
  /** The toolbox as XML. Without one there is none. */
  toolbox?: string | Element;
  zoom?: {
    startScale?: number;
    maxScale?: number;
    minScale?: number;
    scaleSpeed?: number;
    /** Buttons to zoom with are the page's own, and the wheel scrolls. */
    controls?: false;
    wheel?: false;
  };
  /** Blocks with notches in their edges. */
  notch?: boolean;
  /** Blocks say what they do when the pointer rests on them. */
  tooltip?: boolean;
  /** In px, but `blocks` and `padding` in workspace units. A hat is moved by `head_block_offset`: its head stands out. */
  flyout?: {
    fixed_width?: number;
    corner_radius?: number;
    blocks?: { default_gap?: number; head_block_offset?: [x: number, y: number] };
    padding?: { left?: number };
    /** Whether a block says the same always, and so comes back when its category opens again. Others are made anew. */
    is_lasting?: (block: BlockSvg) => boolean;
    /** Hears of each block that is shown, and gives what ends that. */
    watch_block?: (block: BlockSvg) => () => void;
    /** One that is to stay has found room beside the workspace again. */
    on_dock?: () => void;
  };
  /** The flyout scrolls without a bar. */
  show_scrollbars?: { flyout?: false };
  /** By how much the area that deletes is larger than the toolbox, in px. */
  delete_area_margin?: [top: number, right: number, bottom: number, left: number];
  /** Room to scroll beyond the blocks, as a part of the view ("90%"). */
  workspace?: { content_margin?: string };
  /** Longest field text shown. */
  field_max_length?: number;
  /** Squared paper: px between its lines, and every how many-th is a strong one. */
  grid?: { spacing: number; step: number };
  context_menu?: {
    workspace?: MenuItem<WorkspaceSvg>[];
    block?: MenuItem<BlockSvg>[];
    /** Asked before each opens. */
    may_open?: () => boolean;
  };
  /** Asks before much is deleted, and does it when the answer is yes. */
  confirm?: (question: string, then: () => void) => void;
  /** An image of blocks: nothing can be changed. */
  readOnly?: boolean;
  /** Like `readOnly`, and it does not react at all. */
  disable?: boolean;
  /** Address of the page's media folder. The engine draws everything itself and fetches nothing from it. */
  media?: string;
};

/** Flyouts are drawn at this scale, whatever that of the workspace. */
export const FLYOUT_SCALE = 0.9;
const on_screen = (px: number) => px / FLYOUT_SCALE;

const defaults = {
  zoom: { startScale: 1, maxScale: 3, minScale: 0.3, scaleSpeed: 1.2 },
  notch: false,
  tooltip: false,
  flyout: {
    fixed_width: 320,
    corner_radius: 12,
    blocks: { default_gap: on_screen(12), head_block_offset: [on_screen(14), on_screen(4)] as [number, number] },
    padding: { left: on_screen(16) },
    is_lasting: (_block: BlockSvg) => true,
    watch_block: (_block: BlockSvg) => () => {},
    on_dock: () => {},
  },
  delete_area_margin: [0, 0, 0, 0] as [number, number, number, number],
  workspace: { content_margin: '90%' },
  field_max_length: 100,
  context_menu: {
    workspace: Object.values<MenuItem<WorkspaceSvg>>(WorkspaceOptionType),
    block: Object.values<MenuItem<BlockSvg>>(BlockOptionType),
    may_open: () => true,
  },
  confirm: (question: string, then: () => void) => {
    if (window.confirm(question)) then();
  },
  readOnly: false,
  disable: false,
};

export type CompleteOptions = InjectionOptions & typeof defaults;

export function complete_options(given: InjectionOptions): CompleteOptions {
  const options = parse_attr_deep(defaults, given);
  return { ...given, ...options, readOnly: options.readOnly || options.disable };
}
