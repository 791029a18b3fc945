/**
 * One drag of a stack of blocks. The blocks leave their place in the model at once, inside an edit that stays open: the
 * drop closes it, and everything that happened is one change; a cancelled drag takes it back.
 *
 * What is dragged stands on a layer of its own, which the browser moves without painting anything anew.
 */
import { stack_height, stack_reach } from './block_layout.ts';
import { open_transaction } from './change.ts';
import type { Drag } from './drag.ts';
import { DragAreas } from './drag_areas.ts';
import { DragArea } from './interfaces.ts';
import { type LandingPlace, LandingPlaces, move_aside } from './landing.ts';
import { svg_element } from './svg.ts';
import type { BlockSvg } from './view.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

const LANDING_TIME = 140;
const RETURN_TIME = 200;
const ASIDE_TIME = 160;

export class BlockDrag implements Drag {
  readonly block: BlockSvg;
  private readonly workspace: WorkspaceSvg;
  private readonly edit = open_transaction();
  private readonly landing: LandingPlaces;
  private readonly areas: DragAreas;
  /** Nothing to be seen, as large as the stack: so browsers paint stack and shadow as one picture, once. */
  private readonly ground = svg_element('rect', { 'fill-opacity': 0 });
  /** From the stack's corner to the pointer, in workspace units. */
  private readonly grip: [number, number];
  private pointer: [number, number];
  /** The stack that hangs below the dropped one, where it already was. */
  private below: BlockSvg | undefined;
  private pushed_out: { block: BlockSvg; from: [number, number] } | undefined;

  /**
   * `take` gives the block to drag: one of the workspace, or one made for this drag, which then comes from a flyout.
   * It runs inside the open edit.
   */
  constructor(
    workspace: WorkspaceSvg,
    take: () => BlockSvg,
    { x, y, from_flyout }: { x: number; y: number; from_flyout: boolean },
  ) {
    this.workspace = workspace;
    this.pointer = [x, y];
    try {
      this.block = take();
      const place = this.block.get_location();
      const at = workspace.from_page(x, y);
      this.grip = [at[0] - place[0], at[1] - place[1]];
      this.block.unplug();
      this.landing = new LandingPlaces(workspace, this.block);
      this.ground.setAttribute('width', String(stack_reach(this.block)));
      this.ground.setAttribute('height', String(stack_height(this.block)));
    } catch (error) {
      this.edit.cancel();
      throw error;
    }
    this.areas = new DragAreas(workspace, this.block.id, x, y);
    workspace.injection_div.classList.add('blocklyDragging');
    workspace.drag_surface.group.classList.add('blocklyLifted');
    workspace.drag_surface.group.append(this.ground);
    this.follow();
    this.areas.start(from_flyout);
  }

  move(x: number, y: number) {
    this.pointer = [x, y];
    this.areas.update(x, y);
    this.follow();
  }

  /** Puts the layer under the pointer; also when the workspace moves below it. */
  follow() {
    const { workspace, block, grip, pointer } = this;
    const at = workspace.from_page(...pointer);
    const [x, y] = [at[0] - grip[0], at[1] - grip[1]];
    const [left, top] = workspace.to_page([x, y]);
    const outer = workspace.injection_div.getBoundingClientRect();
    const { svg, group } = workspace.drag_surface;
    // On whole px, or the browser would blur the texts.
    svg.style.transform = `translate(${Math.round(left - outer.left)}px, ${Math.round(top - outer.top)}px)`;
    const from = block.get_location();
    workspace.canvas.lift({ root: block, layer: group, shift: [x - from[0], y - from[1]] });
    if (this.areas.is_in(DragArea.WORKSPACE)) this.landing.update({ x, y, pointer: at });
    else this.landing.dispose();
    workspace.request_frame();
  }

  can_scroll() {
    return this.areas.is_in(DragArea.WORKSPACE);
  }

  drop() {
    const { block, edit } = this;
    const found = this.landing.found;
    const outcome = block.disposed ? 'return' : this.areas.end(block.is_deletable());
    if (outcome === 'return') {
      this.finish(() => edit.cancel(), RETURN_TIME);
      return;
    }
    this.finish(
      () => {
        if (outcome === 'delete') block.dispose();
        else this.settle(found);
        edit.commit();
      },
      outcome === 'delete' ? 0 : LANDING_TIME,
    );
  }

  /** Puts the stack where it lies, or joins it to the place it found. */
  private settle(found: LandingPlace | undefined) {
    const { workspace, block, pointer, grip } = this;
    const at = workspace.from_page(...pointer);
    block.move_to(Math.round(at[0] - grip[0]), Math.round(at[1] - grip[1]));
    if (!found || found.connection.source_block.disposed) return;
    const { connection, plug } = found;
    if (!connection.is_superior()) {
      // Landing above a stack leaves that stack where it is.
      block.move_to(found.x, found.y);
      plug.connect(connection);
      this.below = connection.source_block as BlockSvg;
      return;
    }
    const displaced = connection.targetBlock() as BlockSvg | null;
    const place = displaced?.get_page_position();
    plug.connect(connection);
    if (!displaced || !place || displaced.disposed) return;
    if (displaced.get_parent_connection()) {
      this.below = displaced;
    } else {
      move_aside(displaced, block);
      this.pushed_out = { block: displaced, from: place };
    }
  }

  cancel() {
    this.areas.end(false, true);
    this.finish(() => this.edit.cancel(), RETURN_TIME);
  }

  /** Ends the drag; the block then glides from the pointer to its place. */
  private finish(close: () => void, motion: number) {
    const { workspace, block } = this;
    const { svg, group } = workspace.drag_surface;
    const { left, top } = svg.getBoundingClientRect();
    this.landing.dispose();
    workspace.injection_div.classList.remove('blocklyDragging');
    workspace.canvas.lift(undefined);
    try {
      close();
    } finally {
      // After a commit this changes nothing; after an error nothing may stay half done.
      this.edit.cancel();
      group.classList.remove('blocklyLifted');
      this.ground.remove();
      workspace.draw();
      if (!block.disposed && motion > 0) block.glide_from([left, top], motion, this.below);
      this.pushed_out?.block.glide_from(this.pushed_out.from, ASIDE_TIME);
    }
  }
}
