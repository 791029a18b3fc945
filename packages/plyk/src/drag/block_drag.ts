/**
 * One drag of a stack of blocks. The blocks leave their place in the model at once, inside an edit that stays open: the
 * drop closes it, and everything that happened is one change; a cancelled drag takes it back.
 *
 * What is dragged stands on a layer of its own, which the browser moves without repainting anything.
 */

import { open_transaction } from '../change/change.ts';
import { stack_height, stack_reach } from '../drawing/block_layout.ts';
import { prefers_stillness, svg_element } from '../drawing/svg.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { DragArea } from '../interfaces.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import { DragAreas } from './drag_areas.ts';
import type { Drag } from './gesture.ts';
import { type LandingPlace, LandingPlaces } from './landing_places.ts';
import { LandingPreview } from './landing_preview.ts';

const LANDING_TIME = 140;
const RETURN_TIME = 200;
const ASIDE_TIME = 160;
const THROWING_TIME = 180;

export class BlockDrag implements Drag {
  readonly element: BlockSvg;
  private readonly workspace: WorkspaceSvg;
  private readonly edit = open_transaction();
  private readonly places: LandingPlaces;
  private readonly preview: LandingPreview;
  private readonly areas: DragAreas;
  /** Nothing to be seen, as large as the stack: so browsers paint stack and shadow as one image, once. */
  private readonly ground = svg_element('rect', { 'fill-opacity': 0 });
  /** From the stack's corner to the pointer, in workspace units. */
  private readonly grip: [number, number];
  private pointer: [number, number];
  /** The stack that hangs on the dropped one, where it already was. */
  private still: BlockSvg | undefined;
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
      const block = take();
      this.element = block;
      const place = block.get_location();
      const at = workspace.from_page(x, y);
      this.grip = [at[0] - place[0], at[1] - place[1]];
      block.unplug();
      this.places = new LandingPlaces(workspace, block);
      this.preview = new LandingPreview(workspace, block);
      this.ground.setAttribute('width', String(stack_reach(block)));
      this.ground.setAttribute('height', String(stack_height(block)));
    } catch (error) {
      this.edit.cancel();
      throw error;
    }
    this.areas = new DragAreas(workspace, this.element.id, x, y);
    workspace.select(null);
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
    const { workspace, element, preview } = this;
    const [x, y] = this.get_corner();
    const [left, top] = workspace.to_page([x, y]);
    const outer = workspace.injection_div.getBoundingClientRect();
    const { svg, group } = workspace.drag_surface;
    // On whole px, or the browser would blur the texts.
    svg.style.transform = `translate(${Math.round(left - outer.left)}px, ${Math.round(top - outer.top)}px)`;
    const from = element.get_location();
    workspace.canvas.lift({ root: element, layer: group, shift: [x - from[0], y - from[1]] });
    const stack = { x, y, pointer: workspace.from_page(...this.pointer) };
    preview.show(this.areas.is_in(DragArea.WORKSPACE) ? this.places.find(stack, preview.place) : undefined);
    workspace.request_frame();
  }

  /** Of the dragged stack, in workspace units. */
  private get_corner(): [number, number] {
    const [x, y] = this.workspace.from_page(...this.pointer);
    return [x - this.grip[0], y - this.grip[1]];
  }

  can_scroll() {
    return this.areas.is_in(DragArea.WORKSPACE);
  }

  drop() {
    const { element, edit } = this;
    const { place } = this.preview;
    const outcome = element.disposed ? 'return' : this.areas.end(element.is_deletable());
    if (outcome === 'return') {
      this.finish(() => edit.cancel(), RETURN_TIME);
      return;
    }
    if (outcome === 'delete') this.fade_away();
    this.finish(() => {
      if (outcome === 'delete') element.dispose();
      else this.settle(place);
      edit.commit();
    }, LANDING_TIME);
  }

  cancel() {
    this.areas.end(false, true);
    this.finish(() => this.edit.cancel(), RETURN_TIME);
  }

  /** Puts the stack where it lies, or joins it to the place it found. */
  private settle(place: LandingPlace | undefined) {
    const { element } = this;
    const [x, y] = this.get_corner();
    element.move_to(Math.round(x), Math.round(y));
    if (!place || place.connection.source_block.disposed) return;
    const { connection, plug, mouth } = place;
    const present = connection.target_connection;
    if (!connection.is_superior()) {
      // Landing above a stack or round it leaves that stack where it is.
      element.move_to(place.x, place.y);
      plug.connect(connection);
      this.still = connection.source_block as BlockSvg;
    } else if (mouth && present) {
      present.disconnect();
      mouth.connect(present);
      plug.connect(connection);
      this.still = present.source_block as BlockSvg;
    } else {
      this.replace(connection.targetBlock() as BlockSvg | null, () => plug.connect(connection));
    }
  }

  /** What was here before hangs below the dropped stack now; if it can't, it is moved to where it can be seen. */
  private replace(displaced: BlockSvg | null, connect: () => void) {
    const from = displaced?.get_page_position();
    connect();
    if (!displaced || !from || displaced.disposed) return;
    if (displaced.get_parent_connection()) {
      this.still = displaced;
      return;
    }
    displaced.move_beside(this.element);
    this.pushed_out = { block: displaced, from };
  }

  /** An image of what is thrown away shrinks under the hand. */
  private fade_away() {
    if (prefers_stillness()) return;
    const { svg, group } = this.workspace.drag_surface;
    const scale = this.workspace.get_scale();
    const image = svg_element('g', { class: 'blocklyThrownAway' }, svg);
    image.style.transformOrigin = this.grip.map((way) => `${way * scale}px`).join(' ');
    image.append(group.cloneNode(true));
    const motion = image.animate({ opacity: [0.7, 0], transform: ['scale(1)', 'scale(0.4)'] }, THROWING_TIME);
    motion.finished.finally(() => image.remove());
  }

  /** Ends the drag; the block then glides from the pointer to its place. */
  private finish(close: () => void, motion: number) {
    const { workspace, element, preview } = this;
    const { svg, group } = workspace.drag_surface;
    const { left, top } = svg.getBoundingClientRect();
    preview.show(undefined);
    workspace.injection_div.classList.remove('blocklyDragging');
    workspace.canvas.lift(undefined);
    try {
      close();
    } finally {
      // After a commit this changes nothing; after an error nothing may stay half done.
      this.edit.cancel();
      group.classList.remove('blocklyLifted');
      this.ground.remove();
      this.pushed_out?.block.bring_into_view();
      // What opens or closes for the block takes as long as its way.
      workspace.canvas.move_softly(motion);
      workspace.draw();
      if (!element.disposed) {
        // Keys now mean the block that was last in the hand.
        workspace.select(element);
        element.glide_from([left, top], motion, this.still);
      }
      this.pushed_out?.block.glide_from(this.pushed_out.from, ASIDE_TIME);
    }
  }
}
