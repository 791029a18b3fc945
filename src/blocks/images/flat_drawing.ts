import { create_svg_element } from '#blocks/definitions/building/option_icons.ts';
import { type BlockSvg, find_scripts_beside, hang_notes, type NoteSvg } from '#plyk';

/** Workspace units between two scripts. */
const GAP = 40;
const NOTE_GAP = 12;

type Placed = { block: BlockSvg; x: number; y: number; is_disabled: boolean };

/**
 * A copy of the drawing of scripts, one below the other, with all that hangs on them whether in view or not. The blocks
 * lie side by side in it: nested as in the page, a long script would be deeper than a browser can draw. Marks that the
 * page sets on a block's group (selected, running, hidden) are left behind. A note comes before the script that it
 * stands beside, and one on its own before the first that lies lower in the workspace. `starts` has the y at which each
 * script begins with its notes, and `breaks` those at which a script may be divided: between two blocks, and through no note.
 */
export function draw_flat(scripts: BlockSvg[], notes: NoteSvg[]) {
  const drawing = create_svg_element('g');
  const starts: number[] = [];
  const joints: number[] = [];
  const hanging_notes: { top: number; bottom: number }[] = [];
  let top = 0;
  const beside = notes[0] ? find_scripts_beside(notes[0].workspace) : new Map<NoteSvg, { root: BlockSvg }>();
  const notes_left = new Set(notes.toSorted((a, b) => a.get_area().top - b.get_area().top));
  function draw_notes(is_next: (note: NoteSvg) => boolean) {
    for (const note of notes_left) {
      if (!is_next(note)) continue;
      notes_left.delete(note);
      const { group, height } = note.draw_copy();
      drawing.append(create_svg_element('g', { transform: `translate(0 ${top})` }, group));
      top += height + NOTE_GAP;
    }
  }
  for (const first of scripts) {
    // The icon on a script's first block stands out above it.
    starts.push(top - GAP / 2);
    const start = first.get_location()[1];
    draw_notes((note) => !beside.has(note) && note.get_area().top <= start);
    draw_notes((note) => beside.get(note)?.root === first);
    const waiting: Placed[] = [{ block: first, x: 0, y: top, is_disabled: first.is_in_disabled() }];
    for (const { block, x, y, is_disabled } of waiting) {
      block.drawing.draw(is_disabled || block.disabled, 0);
      top = Math.max(top, y + block.height + GAP);
      for (const connection of [...block.layout.sockets.map((socket) => socket.connection), block.next_connection]) {
        const child = connection?.targetBlock() as BlockSvg | null | undefined;
        if (!connection || !child) continue;
        const [dx, dy] = block.get_child_offset(connection);
        const is_inside = connection !== block.next_connection;
        // A script's first block doesn't stay behind alone.
        if (!is_inside && block !== first) joints.push(y + dy);
        waiting.push({ block: child, x: x + dx, y: y + dy, is_disabled: is_disabled || (is_inside && block.disabled) });
      }
    }
    const drawn = new Set(waiting.map(({ block }) => block));
    hang_notes(first.get_descendants().filter((block) => drawn.has(block)));
    for (const { block, x, y } of waiting) {
      const own = [...block.svg_group.children].filter(({ classList }) => !classList.contains('blocklyBlock'));
      const copies = own.map((element) => element.cloneNode(true));
      drawing.append(create_svg_element('g', { transform: `translate(${x} ${y})` }, ...copies));
      const note_bottom = y + (block.drawing.note?.bottom ?? 0);
      hanging_notes.push({ top: y, bottom: note_bottom });
      top = Math.max(top, note_bottom + GAP);
    }
    // The notes of a part of a script may have other places in the workspace.
    first.workspace.request_draw();
  }
  draw_notes(() => true);
  const is_free = (joint: number) => !hanging_notes.some((note) => note.top < joint && joint < note.bottom);
  return { drawing, starts, breaks: joints.filter(is_free).sort((a, b) => a - b) };
}
