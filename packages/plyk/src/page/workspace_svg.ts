/** The workspace of the page: what can be done with the blocks there, by pointer, keys, menus and toolbox. */

import { Gesture } from '../drag/gesture.ts';
import { listen_to_presses } from '../drag/press_workspace.ts';
import { type Area, grown, overlap } from '../drawing/area.ts';
import type { Stack } from '../drawing/block_canvas.ts';
import { reach_between } from '../drawing/block_layout.ts';
import { show_visibility } from '../drawing/svg.ts';
import { BlockSvg } from '../drawing/view.ts';
import type { InjectionOptions } from '../injection_options.ts';
import { BlockVisibility, CONNECTION_TYPE } from '../interfaces.ts';
import type { Connection } from '../model/connection.ts';
import { find_explained, REACH } from '../notes/explained_script.ts';
import { line_up } from '../notes/line_up.ts';
import { NoteSvg } from '../notes/note_svg.ts';
import { page_hooks } from '../page_hooks.ts';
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
/** Between a note and the scripts that would cover it. */
const NOTE_GAP = 40;

/**
 * A note may stand in the free space beside the narrow rows of a script, and then has another script nearer. With none
 * near, it is that of the script round it.
 */
function cut_beside({ root, x, y, area }: Stack, note: Area): Area {
  const right = reach_between(root, [x, y], note.top, Math.max(note.bottom, y + 1));
  return { ...area, right: Math.max(right, note.left - REACH) };
}

const is_hidden = (element: { visible: BlockVisibility }) =>
  page_hooks.get_visibility(element) === BlockVisibility.HIDDEN;

export class WorkspaceSvg extends WorkspaceView {
  readonly menus = new Menus(this);
  readonly clipboard = new Clipboard(this);
  readonly gesture = new Gesture(this);
  private readonly hotkeys: Hotkeys | undefined;
  /** Notes that are dragged along with their script. */
  notes_in_hand: NoteSvg[] = [];
  private are_notes_shown = false;
  selected: BlockSvg | null = null;
  /** Only workspaces of the page can have one: that is how they are told from the workspace inside a flyout. */
  declare add_flyout?: (configuration: Element | string) => void;
  toolbox: Toolbox | undefined;
  readonly flyout_parts = new FlyoutParts();

  constructor(injection_div: HTMLDivElement, options: InjectionOptions) {
    super(injection_div, options);
    listen_to_presses(this);
    listen_to_wheel(this);
    if (!this.options.readOnly) {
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

  // Notes

  /** The script that a note explains: the one that it explained before, while that is near. One on its own has none. */
  find_explained(note: NoteSvg): BlockSvg | undefined {
    const area = note.get_area();
    const surroundings = grown(area, REACH);
    const { visible } = note.get_record();
    // What a teacher has hidden has nothing to do with the scripts of the class.
    const is_apart = (script: BlockSvg) => visible && is_hidden({ visible }) !== is_hidden(script);
    const near = this.canvas
      .get_stacks()
      .filter((stack) => overlap(stack.area, surroundings) && !is_apart(stack.root))
      .map((stack) => {
        const covered = overlap(stack.area, area) ? cut_beside(stack, area) : stack.area;
        // Few scripts have a head that stands out at the left.
        return [stack.root, { ...covered, left: stack.x }] as const;
      });
    const known = near.filter(([script]) => script === note.explained);
    note.explained = find_explained(area, known) ?? find_explained(area, near);
    return note.explained;
  }

  /** The script that each note explains. Notes on their own are left out. */
  get_explained(): Map<NoteSvg, BlockSvg> {
    const explained = new Map<NoteSvg, BlockSvg>();
    for (const note of this.get_comments()) {
      const script = this.find_explained(note);
      if (script) explained.set(note, script);
    }
    return explained;
  }

  /** The notes that explain scripts, given by their first blocks. A block inside a script has none. */
  get_notes_of(scripts: BlockSvg[]): NoteSvg[] {
    return [...this.get_explained()].flatMap(([note, script]) => (scripts.includes(script) ? note : []));
  }

  /** How visible each note is: in older files, as much as the script that it explains. */
  get_note_visibility(): Map<NoteSvg, BlockVisibility> {
    const notes = this.get_comments();
    const explained = notes.every((note) => note.get_record().visible) ? undefined : this.get_explained();
    const visibility_of = (note: NoteSvg) =>
      page_hooks.get_visibility({
        visible: note.get_record().visible ?? explained?.get(note)?.visible ?? BlockVisibility.VISIBLE,
      });
    return new Map(notes.map((note) => [note, visibility_of(note)]));
  }

  /** The next frame shows how visible the notes are. */
  request_notes() {
    this.are_notes_shown = false;
    this.request_frame();
  }

  override request_draw(block?: BlockSvg) {
    this.are_notes_shown = false;
    super.request_draw(block);
  }

  override draw() {
    super.draw();
    if (this.are_notes_shown) return;
    this.are_notes_shown = true;
    for (const [note, visibility] of this.get_note_visibility()) show_visibility(note.svg_group, visibility);
  }

  // Blocks

  /** Takes blocks away, and whole scripts with their notes. With `heal` the blocks below stay. */
  remove(blocks: BlockSvg[], heal = false) {
    const notes = this.get_notes_of(blocks.filter((block) => !heal || !block.get_next_block()));
    this.change(() => {
      for (const block of blocks) block.dispose(heal);
      for (const note of notes) note.dispose();
    });
  }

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
      made.settle();
      return made;
    });
    note.edit();
  }

  /** Lines the scripts up below one another with their notes, and shows them from the top; one step to undo. */
  clean_up(origin: [number, number] = CLEAN_ORIGIN) {
    this.change_and_scroll(() => {
      const stacks = this.canvas.get_stacks();
      const scripts = stacks.map(
        ({ root, x, y, area, notes, whole }) =>
          [root, { place: [x, y], area, hanging: [...notes.values()], whole }] as const,
      );
      const notes = this.get_comments().map((note) => [note, note.get_area()] as const);
      const visibility = this.get_note_visibility();
      const is_unseen = (element: BlockSvg | NoteSvg) =>
        (element instanceof BlockSvg ? element.get_visibility() : visibility.get(element)) === BlockVisibility.HIDDEN;
      const places = line_up(new Map(scripts), new Map(notes), this.get_explained(), origin, is_unseen);
      for (const [element, [x, y]] of [...places.scripts, ...places.notes]) element.move_to(x, y);
      this.scroll_to(0, 0);
    });
  }

  /** Notes lie below the blocks: one that is hidden by a stack comes out at its right. */
  uncover_notes(notes: NoteSvg[]) {
    const stacks = this.canvas.get_stacks().map(({ area }) => area);
    for (const note of notes) {
      const area = note.get_area();
      if (!stacks.some((stack) => overlap(stack, area))) continue;
      const beside = stacks.filter(({ top, bottom }) => top < area.bottom && bottom > area.top);
      note.move_to(Math.max(...beside.map((stack) => stack.right)) + NOTE_GAP, area.top);
    }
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
