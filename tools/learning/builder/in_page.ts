/** Functions that run in the editor's page. Each is sent there as text, so it can use nothing around it. */
import type { Block, BlockDataJson, BlockSvg, Field, FieldDropdown, NoteSvg, Plyk } from '#plyk';
import type { BlockSource, Named, Part, Script } from '../source/script.ts';
import type { Lettering } from '../source/work.ts';

declare const Blockly: typeof Plyk;

/** Takes each block from the toolbox, fills it in and snaps it into place. A `Named` holds its id or text by now. */
export function build_scripts(scripts: Script[]): BlockDataJson {
  const NOTE_WIDTH = 440;
  const workspace = Blockly.mainWorkspace;
  if (!workspace) throw new Error('The editor has no workspace.');
  const offered = workspace.get_toolbox()?.items.flatMap(({ blocks }) => blocks) ?? [];
  const is_block = (part: Part): part is BlockSource => typeof part === 'object' && 'type' in part;

  // An option is a pair with its value second, or an object with a `value` and perhaps further
  // `options`, which are searched in turn.
  const has_choice = (options: unknown[], wanted: string): boolean =>
    options.some((option) => {
      const { value, options: inner = [] } = option as { value?: string; options?: unknown[] };
      return (Array.isArray(option) ? option[1] : value) === wanted || has_choice(inner, wanted);
    });

  /** Tells whether the field takes the value. Menus of the work's own things don't know them here. */
  function fill(field: Field | undefined, part: number | string | Named) {
    const text = typeof part === 'object' ? part.name : String(part);
    if (!field) return false;
    if (field.field_type === 'FieldDropdown' && typeof part !== 'object') {
      const menu = field as FieldDropdown;
      if (!has_choice([...menu.get_options(), ...menu.get_advanced_options()], text)) return false;
    }
    field.set_value(text);
    // A value counts as taken only if the field reads back the same text, so one that the field
    // changes is refused too.
    return field.get_value() === text;
  }

  // Blocks are built and plugged in. Anything else goes into the first named field of the block
  // that already sits in the input. If a text is refused there, a `shadow_text` block is plugged
  // in to hold it; that second call gets a block, so it does not come back to this branch.
  function fill_input(block: Block, name: string, part: Part) {
    const socket = block.get_input(name)?.connection;
    if (!socket) throw new Error(`${block.type} has no field or input "${name}"`);
    if (Array.isArray(part) || is_block(part)) {
      // One block and a list are treated alike. An empty list gives no child, and the input stays
      // as it was.
      const child = build_stack([part].flat());
      const plug = child?.output_connection ?? child?.previous_connection;
      if (plug) socket.connect(plug);
      if (child && socket.targetBlock() !== child) throw new Error(`${child.type} does not fit into ${block.type}`);
    } else if (
      !fill(
        socket.targetBlock()?.inputList[0]?.fieldRow.find(({ name }) => name),
        part,
      )
    ) {
      if (typeof part !== 'object' || part.kind !== 'text') throw new Error(`${block.type} refuses ${name}: ${part}`);
      fill_input(block, name, { type: 'shadow_text', parts: { VALUE: part } });
    }
  }

  function build_block({ type, parts, mutation, id }: BlockSource): Block {
    // Cloned below, since the toolbox's own element must stay as it is for the next block of this
    // type. A type that the toolbox lacks starts as a bare block.
    const from_toolbox = offered.find((element) => element.getAttribute('type') === type);
    const element = (from_toolbox?.cloneNode(true) as Element) ?? Blockly.xml.text_to_dom(`<block type="${type}"/>`);
    if (id) element.setAttribute('id', id);
    if (mutation) {
      // The mutation has to be in the element before the block is made from it, since it can
      // decide which inputs the block has.
      element.querySelector(':scope > mutation')?.remove();
      element.prepend(Blockly.xml.text_to_dom(mutation));
    }
    const block = Blockly.xml.dom_to_block(element, workspace as NonNullable<typeof workspace>);
    // Fields first: a choice may bring other inputs.
    const fields = Object.keys(parts).filter((name) => block.get_field(name));
    for (const name of fields) {
      if (!fill(block.get_field(name) ?? undefined, parts[name] as string)) {
        throw new Error(`${type} refuses ${name}: ${JSON.stringify(parts[name])}`);
      }
    }
    for (const [name, part] of Object.entries(parts)) if (!fields.includes(name)) fill_input(block, name, part);
    return block;
  }

  // Builds all blocks first, then joins them from the top down and returns the top one, or nothing
  // for an empty list. `slice(1)` shifts the index by one: at index 0 `block` is the second and
  // `above` the first. A pair that did not join stops the build.
  function build_stack(sources: BlockSource[]): Block | undefined {
    const blocks = sources.map(build_block);
    for (const [index, block] of blocks.slice(1).entries()) {
      const above = blocks[index];
      if (block.previous_connection) above?.next_connection?.connect(block.previous_connection);
      if (above?.get_next_block() !== block) throw new Error(`${block.type} does not fit below ${above?.type}`);
    }
    return blocks[0];
  }

  // The open project is to hear nothing of it.
  Blockly.events.disable();
  // What an earlier call built is still there, and must not get into this one's data.
  workspace.clear();
  let y = 0;
  for (const { comment, blocks, at } of scripts) {
    const top = workspace.change(() => build_stack(blocks)) as BlockSvg | undefined;
    // A script with `at` has a fixed place and leaves `y` alone; the others run downward. If
    // `bottom` is 104 after the note, two blocks 40 high end at 184, and the next script starts at
    // 240.
    const [left, start] = at ?? [0, y];
    let bottom = start;
    if (comment) {
      const note = workspace.change(() => workspace.new_comment()) as NoteSvg;
      note.update({ text: comment, location: [left, start], size: [NOTE_WIDTH, 56], theme: 'YELLOW_COMMENT' });
      bottom = note.get_area().bottom + 24;
    }
    top?.move_to(left, bottom);
    for (let block = top; block; block = block.get_next_block() as BlockSvg | undefined) bottom += block.height;
    if (!at) y = bottom + 56;
  }
  const data = Blockly.json.workspace_to_json(workspace);
  Blockly.events.enable();
  return data;
}

/** A PNG as a data URL. `font` is a font file in base64; what it lacks is drawn in Noto Sans CJK. */
export async function draw_lettering([{ text, size, fill, outline }, font]: readonly [Lettering, string]) {
  // Named by the font's length, so that fonts of different lengths keep apart in one page.
  const family = `lettering${font.length}`;
  const face = new FontFace(
    family,
    Uint8Array.from(atob(font), (letter) => letter.charCodeAt(0)),
    { weight: '700' },
  );
  // Awaited, as a canvas does not wait for a font and would measure and draw with the fallback.
  document.fonts.add(await face.load());
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  const style = { font: `700 ${size}px ${family}, "Noto Sans CJK TC"`, textAlign: 'center', textBaseline: 'middle' };
  const lines = text.split('\n');
  const [edge, line_height] = [size / 8, size * 1.2];
  Object.assign(context, style);
  canvas.width = Math.max(...lines.map((line) => context.measureText(line).width)) + 4 * edge;
  canvas.height = lines.length * line_height + 4 * edge;
  // Setting the width or height resets the context, so the style is given again.
  Object.assign(context, style, { lineJoin: 'round', lineWidth: 2 * edge, strokeStyle: outline, fillStyle: fill });
  const place = (index: number, drop = 0) => [canvas.width / 2, 2 * edge + (index + 0.5) * line_height + drop] as const;
  // The outline is drawn twice, first a little lower, which thickens it below. All outlines come
  // before the fills, or one line's outline could cover another's letters.
  for (const drop of [edge / 2, 0])
    for (const [i, line] of lines.entries()) context.strokeText(line, ...place(i, drop));
  for (const [i, line] of lines.entries()) context.fillText(line, ...place(i));
  return canvas.toDataURL();
}
