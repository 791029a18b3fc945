// What `npm run bench -- plyk` runs inside this page.
import { type BlockDataJson, Plyk, type WorkspaceSvg } from '#plyk';
import { block_xml } from './sample_blocks.ts';
import { sample_scripts } from './sample_scripts.ts';

declare global {
  interface Window {
    plyk_bench: ReturnType<typeof make_bench>;
  }
}

const FRAMES = 150;
const next_frame = () => new Promise<number>(requestAnimationFrame);

/** The sample scripts, side by side and below one another, until there are enough records. */
function make_data(count: number): BlockDataJson {
  const data: BlockDataJson = { blocks: {}, connections: {}, comments: {} };
  const sample = Plyk.json.workspace_dom_to_json(Plyk.xml.text_to_dom(sample_scripts));
  for (let copy = 0; Object.keys(data.blocks).length < count; copy += 1) {
    const { blocks, connections } = Plyk.json.reset_element_ids(sample);
    for (const block of Object.values(blocks)) {
      const [x, y] = block.location;
      if (!block.parent_id) block.location = [x + (copy % 6) * 1000, y + Math.floor(copy / 6) * 600];
    }
    Object.assign(data.blocks, blocks);
    Object.assign(data.connections, connections);
  }
  return data;
}

export function make_bench(workspace: WorkspaceSvg) {
  const scratch_types = Object.keys(block_xml);

  function fill(data: BlockDataJson) {
    Plyk.events.disable();
    workspace.clear();
    Plyk.json.json_to_workspace(data, workspace);
    Plyk.events.enable();
    workspace.draw();
    // The browser's own work on the new elements belongs to it.
    workspace.svg_root.getBoundingClientRect();
  }

  /** Milliseconds to load and draw. */
  function load(count: number) {
    const data = make_data(count);
    const start = performance.now();
    fill(data);
    return performance.now() - start;
  }

  /** Milliseconds to make blocks that nobody sees, and throw them away. */
  function scratch(count: number) {
    Plyk.events.disable();
    const start = performance.now();
    for (let index = 0; index < count; index += 1) {
      workspace.new_block(scratch_types[index % scratch_types.length] ?? '').dispose();
    }
    const time = performance.now() - start;
    Plyk.events.enable();
    return time;
  }

  const send = (type: string, x: number, y: number, target: EventTarget = window) =>
    target.dispatchEvent(
      new PointerEvent(type, { clientX: x, clientY: y, pointerId: 1, pointerType: 'mouse', buttons: 1, bubbles: true }),
    );

  /** Fills the workspace and takes hold of a script. */
  async function begin_frames(count: number, what: 'drag' | 'scroll') {
    fill(make_data(count));
    workspace.scroll_to(0, 0);
    const [root] = workspace.get_top_blocks(true);
    const body = workspace.svg_root.querySelector(`[data-id="${root?.id}"] > path`);
    await next_frame();
    if (what === 'drag' && body) send('pointerdown', 120, 60, body);
    await next_frame();
  }

  /** The times of the frames while the script is dragged about, or the workspace scrolls. */
  async function frames(what: 'drag' | 'scroll') {
    const times: number[] = [];
    let last = await next_frame();
    for (let frame = 0; frame < FRAMES; frame += 1) {
      const angle = frame / 12;
      if (what === 'drag') send('pointermove', 370 + 240 * Math.cos(angle), 310 + 200 * Math.sin(angle));
      else workspace.scroll_within_content(-frame * 12, -frame * 16);
      const now = await next_frame();
      times.push(now - last);
      last = now;
    }
    workspace.gesture.cancel();
    return times;
  }

  return { load, scratch, begin_frames, frames };
}
