/** The workspace of the page: what can be done with the blocks there, by pointer, keys, menus and toolbox. */

import { Gesture } from '../drag/gesture.ts';
import { listen_to_presses } from '../drag/press_workspace.ts';
import { BlockSvg } from '../drawing/view.ts';
import type { InjectionOptions } from '../injection_options.ts';
import { CONNECTION_TYPE } from '../interfaces.ts';
import type { Connection } from '../model/connection.ts';
import { line_up } from '../notes/line_up.ts';
import { NoteSvg } from '../notes/note_svg.ts';
import {
  type ButtonCallback,
  type CategoryCallback,
  FlyoutParts,
  type WidgetFactory,
} from '../toolbox/flyout_parts.ts';
import type { Toolbox } from '../toolbox/toolbox.ts';
import { Clipboard, type ClipboardHooks, type PrePaste, type PrePasteExtend } from './clipboard.ts';
import { Hotkeys } from './hotkeys.ts';
import { Menus } from './menus.ts';
import { listen_to_pinches } from './pinch.ts';
import { tooltip } from './tooltip.ts';
import { listen_to_wheel } from './wheel.ts';
import { widget_div } from './widget_div.ts';
import { WorkspaceView } from './workspace_view.ts';

const CLEAN_ORIGIN: [number, number] = [100, 50];
/** Kept free before the notes at the left of scripts, in workspace units. */
const EDGE = 16;

export class WorkspaceSvg extends WorkspaceView {
  readonly menus = new Menus(this);
  readonly clipboard = new Clipboard(this);
  readonly gesture = new Gesture(this);
  private readonly hotkeys: Hotkeys | undefined;
  selected: BlockSvg | null = null;
  /** Only workspaces of the page can have one: that is how they are told from the workspace inside a flyout. */
  declare add_flyout?: (configuration: Element | string) => void;
  toolbox: Toolbox | undefined;
  readonly flyout_parts = new FlyoutParts();

  constructor(injection_div: HTMLDivElement, options: InjectionOptions) {
    super(injection_div, options);
    listen_to_presses(this);
    if (!this.options.readOnly) {
      listen_to_wheel(this, this.svg_root);
      listen_to_pinches(this);
      this.hotkeys = new Hotkeys(this);
    }
    if (this.options.tooltip) tooltip.watch(this);
    this.resize();
  }

  protected override make_block(type: string, id: string) {
    return new BlockSvg(this, type, id);
  }

  protected override make_comment(id: string) {
    return new NoteSvg(this, id);
  }

  // Toolbox

  get_toolbox() {
    return this.toolbox ?? null;
  }

  update_toolbox(configuration: Element | string) {
    this.toolbox?.update(configuration);
  }

  refresh_toolbox_selection() {
    this.toolbox?.refresh_selection();
  }

  /** Lets a function make the content of the categories of a `custom` kind, each time one opens. */
  register_toolbox_category_callback(kind: string, callback: CategoryCallback) {
    this.flyout_parts.categories.set(kind, callback);
  }

  register_button_callback(key: string, callback: ButtonCallback) {
    this.flyout_parts.buttons.set(key, callback);
  }

  /** Lets a function draw the labels and buttons of a type. */
  register_flyout_button(type: string, factory: WidgetFactory) {
    this.flyout_parts.widgets.set(type, factory);
  }

  /** A panel of the page stands where the flyout has a label of that type. */
  register_flyout_panel(type: string, panel: HTMLElement) {
    this.flyout_parts.panels.set(type, panel);
  }

  // Blocks

  /** The pointer rests on a block, or has left it. */
  set_hovered(_block: BlockSvg | null) {}

  select(block: BlockSvg | null) {
    if (this.selected === block) return;
    this.selected?.svg_group.classList.remove('blocklySelected');
    this.selected = block;
    block?.svg_group.classList.add('blocklySelected');
  }

  /** Every connection by its type, in the order of the blocks. */
  get connectionDBList(): Record<string, { connections: Connection[] }> {
    const lists: Record<string, { connections: Connection[] }> = {};
    for (const type of Object.values(CONNECTION_TYPE)) lists[type] = { connections: [] };
    for (const block of this.get_all_blocks()) {
      const sides = [block.output_connection, block.previous_connection];
      for (const connection of [...sides, ...block.get_child_connections()]) {
        if (connection) lists[connection.type]?.connections.push(connection);
      }
    }
    return lists;
  }

  /** The block that a page element belongs to. */
  block_at(element: Element | null): BlockSvg | null {
    const group = element?.closest('.blocklyBlock');
    return group instanceof SVGElement ? this.get_block_by_id(group.dataset.id ?? '') : null;
  }

  note_at(element: Element | null): NoteSvg | null {
    const group = element?.closest('.blocklyNote');
    return group instanceof SVGElement ? this.get_comment_by_id(group.dataset.id ?? '') : null;
  }

  protected override follow_view() {
    this.gesture.follow_view();
  }

  get current_gesture_() {
    return this.gesture;
  }

  /** Off while a dialog takes the keys. */
  set_hotkey_enable(on: boolean) {
    if (this.hotkeys) this.hotkeys.enabled = on;
  }

  is_hotkey_enabled() {
    return this.hotkeys?.enabled === true;
  }

  set_pre_paste(hook: PrePaste) {
    this.clipboard.pre_paste = hook;
  }

  set_pre_paste_extend(hook: PrePasteExtend) {
    this.clipboard.pre_paste_extend = hook;
  }

  set_clipboard_hooks(hooks: ClipboardHooks) {
    this.clipboard.hooks = hooks;
  }

  show_context_menu(event: MouseEvent) {
    this.menus.show_for_workspace(event);
  }

  /** A new note at a place in workspace units, ready to be written on. */
  add_note(location: [number, number]) {
    const note = this.change(() => {
      const made = this.new_comment();
      made.update({ location });
      return made;
    });
    this.select(null);
    note.edit();
  }

  /** Lines the scripts up below one another with their notes, and shows them from the top; one step to undo. */
  clean_up(origin: [number, number] = CLEAN_ORIGIN) {
    this.change_and_scroll(() => {
      const edge = line_up(this, origin);
      this.scroll_to(Math.max(0, EDGE - edge) * this.get_scale(), 0);
    });
  }

  override dispose() {
    tooltip.hide();
    widget_div.hide();
    this.hotkeys?.dispose();
    this.toolbox?.dispose();
    this.gesture.dispose();
    super.dispose();
  }
}
