/**
 * Where everything on a block stands. A layout is worked out from the block's data and the layouts of what is inside
 * it: sizes go up, places go down. It is rebuilt as a whole when anything in it changes, and touches no page element.
 */

import type { Field, FieldGround } from '../fields/field.ts';
import { FieldIcon } from '../fields/field_image.ts';
import { CONNECTION_TYPE, InputType } from '../interfaces.ts';
import type { Connection } from '../model/connection.ts';
import type { Input } from '../model/input.ts';
import {
  type Arm,
  type BlockOutline,
  capsule_path,
  hex_path,
  layout_row,
  type RowItem,
  SIZE,
  statement_path,
} from './shapes.ts';
import type { BlockColours } from './theme.ts';
import type { BlockSvg } from './view.ts';

const SLOT_SIDE = 12;

export type PlacedField = { field: Field; x: number; y: number };

/** A place for a child. A value input has a size, a mouth has none. */
export type PlacedSocket = { connection: Connection; x: number; y: number; width: number; height: number };

export type BlockLayout = {
  outline: BlockOutline;
  /** White paper to be filled: a shadow. */
  slot: boolean;
  /** The round image that a hat begins with. */
  head: PlacedField | undefined;
  arms: Arm[];
  width: number;
  /** From the top to where the next block begins. */
  height: number;
  /** How far anything in the block reaches to the right. */
  reach: number;
  fields: PlacedField[];
  sockets: PlacedSocket[];
};

type Piece = { item: RowItem; field: Field } | { item: RowItem; connection: Connection };

export const is_boolean = (connection: Connection | null) =>
  connection?.check?.length === 1 && connection.check[0] === 'Boolean';

/** Height of a block and all below it, the gap for a landing block included. */
export function stack_height(first: BlockSvg | null): number {
  let height = 0;
  for (let block = first; block; block = block.get_next_block()) {
    const { above, below } = block.get_landing_gap(block.next_connection);
    height += block.layout.height + above + below;
  }
  return height;
}

/** How far to the right the rows of a stack reach between two heights, all in workspace units. */
export function reach_between(first: BlockSvg, [x, y]: readonly [number, number], top: number, bottom: number): number {
  let reach = Number.NEGATIVE_INFINITY;
  let [left, start] = [x, y];
  for (let block: BlockSvg | null = first; block && start < bottom; block = block.get_next_block()) {
    const { arms, sockets, height } = block.layout;
    if (start + height > top) {
      let row = start;
      for (const arm of arms) {
        if (row < bottom && row + arm.height > top) reach = Math.max(reach, left + arm.width);
        row += arm.height + (arm.mouth ?? 0);
      }
      for (const { connection } of sockets) {
        const inside = connection.type === CONNECTION_TYPE.NEXT_STATEMENT && connection.targetBlock();
        if (!inside) continue;
        const [dx, dy] = block.get_child_offset(connection);
        reach = Math.max(reach, reach_between(inside as BlockSvg, [left + dx, start + dy], top, bottom));
      }
    }
    // What hangs below makes room for a stack that is held above it.
    const { indent, above } = block.get_landing_gap(block.next_connection);
    left += indent;
    start += height + above;
  }
  return reach;
}

/** How far a block and all below it reach to the right. */
export function stack_reach(first: BlockSvg | null): number {
  let reach = 0;
  for (let block = first; block; block = block.get_next_block()) reach = Math.max(reach, block.layout.reach);
  return reach;
}

function measure_socket(connection: Connection): RowItem {
  const child = connection.targetBlock() as BlockSvg | null;
  if (!child) {
    return is_boolean(connection)
      ? { shape: 'hex', width: SIZE.condition_width, height: SIZE.slot }
      : { shape: 'capsule', width: SIZE.slot_min, height: SIZE.slot };
  }
  const { outline, width, height, slot } = child.layout;
  return { shape: outline === 'hex' ? 'hex' : 'capsule', width, height, block: !slot };
}

const is_shown = (field: Field) => field.visible && !(field instanceof FieldIcon && field.is_head);

function measure_field(field: Field, ground: FieldGround, colours: BlockColours): RowItem {
  field.ground = ground;
  field.colours = colours;
  const item = field.measure();
  field.size_ = { width: item.width, height: item.height };
  return item;
}

/** A row is closed by a mouth or by the end of the block; with `one_each`, by the next value too. */
type Row = { parts: (Field | Connection)[]; mouth?: Connection };

function cut_rows(inputs: Input[], one_each: boolean): Row[] {
  const rows: Row[] = [];
  let row: Row = { parts: [] };
  for (const { visible, fieldRow, type, connection } of inputs) {
    if (!visible) continue;
    row.parts.push(...fieldRow.filter(is_shown));
    if (type === InputType.STATEMENT && connection) {
      rows.push({ ...row, mouth: connection });
      row = { parts: [] };
    } else if (connection) {
      row.parts.push(connection);
      if (one_each) {
        rows.push(row);
        row = { parts: [] };
      }
    }
  }
  const last = rows.at(-1);
  if (last && !last.mouth) last.parts.push(...row.parts);
  else rows.push(row);
  return rows;
}

export function lay_out(block: BlockSvg): BlockLayout {
  const colours = block.get_colours();
  const reporter = block.output_connection !== null;
  const slot = reporter && (block.is_shadow() || colours.fill === '#FFFFFF');
  const outline: BlockOutline = !reporter ? 'bar' : is_boolean(block.output_connection) ? 'hex' : 'capsule';
  const rows = cut_rows(block.inputList, !reporter && !block.inputs_inline);
  const only = rows.length === 1 && rows[0]?.parts.length === 1 ? rows[0].parts[0] : undefined;
  const bare = reporter && !slot && only !== undefined && 'field_type' in only && only.field_type === 'FieldDropdown';
  const ground = slot ? 'slot' : bare ? 'bare' : 'body';

  const head = place_head(block);
  const layout: BlockLayout = {
    outline,
    slot,
    head,
    arms: [],
    width: 0,
    height: 0,
    reach: 0,
    fields: [],
    sockets: [],
  };
  // A folded block says what is in it: whoever changes there finds the way up only through laid out blocks.
  if (block.collapsed) {
    for (const { connection } of block.inputList) stack_reach((connection?.targetBlock() ?? null) as BlockSvg | null);
  }
  let y = 0;
  for (const [index, row] of rows.entries()) {
    const pieces = row.parts.map(
      (part): Piece =>
        'field_type' in part
          ? { field: part, item: measure_field(part, ground, colours) }
          : { connection: part, item: measure_socket(part) },
    );
    const shown = pieces.filter(({ item }) => item.width > 0);
    const arm = place_row(layout, shown, y, index);
    layout.arms.push(arm);
    y += arm.height;
    if (row.mouth) {
      const first = row.mouth.targetBlock() as BlockSvg | null;
      const { above, below } = block.get_landing_gap(row.mouth);
      arm.mouth = stack_height(first) + above + below || SIZE.mouth;
      layout.sockets.push({ connection: row.mouth, x: SIZE.spine, y, width: 0, height: arm.mouth });
      layout.reach = Math.max(layout.reach, SIZE.spine + stack_reach(first));
      y += arm.mouth;
    }
  }
  layout.width = Math.max(...layout.arms.map(({ width }) => width));
  layout.reach = Math.max(layout.reach, layout.width);
  layout.height = y + (block.collapsed && !reporter ? SIZE.fold : 0);
  return layout;
}

function place_head(block: BlockSvg): PlacedField | undefined {
  for (const { fieldRow } of block.inputList) {
    for (const field of fieldRow) {
      if (field instanceof FieldIcon && field.is_head) {
        const { width, height } = measure_field(field, 'body', block.get_colours());
        return { field, x: -width / 2, y: SIZE.bar - SIZE.head - height / 2 };
      }
    }
  }
  return undefined;
}

/** Places one row and gives its bar. A row without content that ends a C-shape is its closing arm. */
function place_row(layout: BlockLayout, pieces: Piece[], y: number, index: number): Arm {
  const items = pieces.map(({ item }) => item);
  if (index > 0 && pieces.every((piece) => 'field' in piece && piece.field.field_type === 'FieldMutation')) {
    return place_foot(layout, pieces, y);
  }
  const row = layout.slot
    ? layout_slot(layout.outline, items)
    : layout_row(layout.outline, items, layout.head && index === 0 ? SIZE.head + SIZE.gap : undefined);
  place_pieces(layout, pieces, row.places, y);
  return { width: row.width, height: row.height };
}

function place_pieces(layout: BlockLayout, pieces: Piece[], places: [number, number][], top: number) {
  for (const [index, piece] of pieces.entries()) {
    const [x, y] = places[index] ?? [0, 0];
    if ('field' in piece) layout.fields.push({ field: piece.field, x, y: top + y });
    else {
      const { width, height } = piece.item;
      layout.sockets.push({ connection: piece.connection, x, y: top + y, width, height });
    }
  }
}

/** The closing arm is thin; with buttons on it, it is as high as they need. */
function place_foot(layout: BlockLayout, buttons: Piece[], y: number): Arm {
  const height = buttons.length > 0 ? SIZE.slot : SIZE.foot;
  const places = buttons.map(({ item }, n): [number, number] => [
    SIZE.spine + n * (item.width + SIZE.gap),
    (height - item.height) / 2,
  ]);
  place_pieces(layout, buttons, places, y);
  return { width: SIZE.foot_width, height };
}

/** The content of a white slot stands in its middle. */
function layout_slot(outline: BlockOutline, items: RowItem[]) {
  const widths = items.reduce((sum, { width }) => sum + width, 0) + SIZE.gap * Math.max(0, items.length - 1);
  const height = Math.max(SIZE.slot, ...items.map((item) => item.height + (item.block ? 2 * SIZE.rise : 0)));
  const least = outline === 'hex' ? SIZE.condition_width : SIZE.slot_min;
  // A patch of colour fills its slot; texts keep their distance.
  const side = items.length === 1 && items[0]?.shape === 'capsule' ? 0 : SLOT_SIDE;
  const width = Math.max(least, widths + 2 * side);
  let x = (width - widths) / 2;
  const places = items.map((item): [number, number] => {
    const place: [number, number] = [x, (height - item.height) / 2];
    x += item.width + SIZE.gap;
    return place;
  });
  return { width, height, places };
}

/** The silhouette. Only blocks that are seen need one. */
export function outline_path(block: BlockSvg, { outline, arms, width, head }: BlockLayout, notch: boolean): string {
  const height = arms.reduce((sum, arm) => sum + arm.height + (arm.mouth ?? 0), 0);
  if (outline === 'capsule') return capsule_path(width, height);
  if (outline === 'hex') return hex_path(width, height);
  return statement_path(arms, {
    head: head !== undefined,
    notch,
    previous: block.previous_connection !== null,
    next: block.next_connection !== null,
  });
}
