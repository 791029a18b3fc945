/** What presses on the workspace and its blocks mean. */

import type { BlockSvg } from '../drawing/view.ts';
import { type Field, field_at } from '../fields/field.ts';
import { UIEventType } from '../interfaces.ts';
import { widget_div } from '../page/widget_div.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import { page_hooks } from '../page_hooks.ts';
import { runtime_data } from '../runtime_data.ts';
import { BlockDrag } from './block_drag.ts';
import type { Press } from './gesture.ts';
import { make_pan } from './pan.ts';

/** Where else a fingertip touches, in px from its middle. */
const FINGERTIP = [
  [0, -7],
  [0, 7],
  [-7, 0],
  [7, 0],
] as const;

export function listen_to_presses(workspace: WorkspaceSvg) {
  const { svg_root, options, gesture } = workspace;
  svg_root.addEventListener('pointerdown', (event) => {
    if (!workspace.can_scroll() || !gesture.is_free_for(event)) return;
    const target = find_target(workspace, event);
    const { editing } = runtime_data;
    widget_div.hide();
    workspace.toolbox?.close_by_itself();
    svg_root.focus({ preventScroll: true });
    const note = workspace.note_at(target);
    const block = workspace.block_at(target);
    const press = note?.press(target) ?? (block ? press_block(block, target, editing) : press_background(workspace));
    gesture.start(event, press);
  });
  svg_root.addEventListener('contextmenu', (event) => {
    event.preventDefault();
    if (options.readOnly || !options.context_menu.may_open()) return;
    const target = event.target as Element;
    const block = workspace.block_at(target);
    const found = workspace.note_at(target) ?? (block && get_holder(block)) ?? workspace;
    found.show_context_menu(event);
  });
}

/** A finger that just misses a block means it. */
function find_target(workspace: WorkspaceSvg, { target, pointerType, clientX, clientY }: PointerEvent): Element {
  const around = pointerType === 'touch' && target === workspace.background ? FINGERTIP : [];
  const touched = around.map(([dx, dy]) => document.elementFromPoint(clientX + dx, clientY + dy));
  return touched.find((element) => workspace.block_at(element)) ?? (target as Element);
}

/** A shadow belongs to the block it sits in. */
function get_holder(block: BlockSvg): BlockSvg {
  return block.is_shadow() && block.parent_block ? get_holder(block.parent_block) : block;
}

/** `edited`: the field whose editor the press has just closed. */
function press_block(block: BlockSvg, target: Element, edited: Field | undefined): Press {
  const { workspace } = block;
  const { readOnly } = workspace.options;
  const held = get_holder(block);
  const { classList } = held.svg_group;
  classList.add('blocklyPressed');
  const take = () => (held.make_drag_copy?.() as BlockSvg | undefined) ?? held;
  return {
    start: (x, y) =>
      held.movable && !readOnly
        ? new BlockDrag(workspace, take, { x, y, from_flyout: false })
        : make_pan(workspace, x, y),
    click: () => {
      workspace.select(held);
      if (!readOnly && target.closest('.blocklyBlockNote')) {
        block.edit_comment();
        return;
      }
      const field = find_pressed_field(block, target);
      const is_second = page_hooks.is_second_press();
      // A menu that is pressed again stays closed, and one that a double click has opened stays open.
      if (field && field === edited && !is_second) return;
      if (field && block.editable && !readOnly) field.show_editor();
      else if (!is_second) workspace.fire_ui(UIEventType.CLICK, undefined, undefined, held.id);
    },
    release: () => classList.remove('blocklyPressed'),
  };
}

function press_background(workspace: WorkspaceSvg): Press {
  return {
    start: (x, y) => make_pan(workspace, x, y),
    click: () => {
      workspace.select(null);
      workspace.fire_ui(UIEventType.CLICK);
    },
  };
}

/** The field that a press is meant for: the one under the pointer, or the one that fills its slot. */
export function find_pressed_field(block: BlockSvg | null, target: Element): Field | undefined {
  const field = field_at(target) ?? (block?.is_shadow() ? block.layout.fields[0]?.field : undefined);
  return field?.is_clickable() ? field : undefined;
}
