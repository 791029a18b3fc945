/*
 * Draws a physics world's shapes and particles on a second canvas laid over the stage's view. Each
 * draw wipes the overlay, sets a transform from metres to pixels, then passes the object itself to
 * the engine's draw functions, which call back its methods in world coordinates. Those methods
 * share one 2D context and finish in the same fill-and-stroke step.
 */
import { type b2Draw, type b2Transform, DrawShapes, type RGBA, type XY } from '@box2d/core';
import { DrawParticleSystems } from '@box2d/particles';
import type { Size } from '#document/project_document.ts';
import { m_to_px } from './physics_constants.ts';
import type { SceneWorld } from './scene_world.ts';

const OVERLAY_ID = 'physics_debug';

/**
 * Channels run from 0 to 1, so a red of 0.8 becomes 204. The colour's own alpha is ignored in
 * favour of the argument.
 */
const css_color = ({ r, g, b }: RGBA, alpha: number) => `rgb(${r * 255} ${g * 255} ${b * 255} / ${alpha})`;

/** Shows the engine's shapes and particles on a canvas over the stage. */
export class DebugDraw implements b2Draw {
  private readonly context: CanvasRenderingContext2D;

  /** Nothing while the stage's view is not in the page. */
  static create(view: HTMLCanvasElement, { width, height }: Size): DebugDraw | undefined {
    const overlay = Object.assign(document.createElement('canvas'), { width, height });
    const context = overlay.getContext('2d');
    if (!view.parentElement || !context) return undefined;
    overlay.id = OVERLAY_ID;
    // Without pointer-events none, the overlay would catch the clicks and drags meant for the
    // stage below.
    overlay.style.cssText = 'position: absolute; top: 0; left: 0; width: 100%; height: 100%; pointer-events: none';
    view.parentElement.append(overlay);
    return new DebugDraw(context);
  }

  private constructor(context: CanvasRenderingContext2D) {
    this.context = context;
  }

  /** Without a world the overlay is left clear. */
  draw(scene_world: SceneWorld | undefined) {
    const { context } = this;
    // Besides the pixels, this drops the transform, line width and saved states, so the setup
    // below has to run on every draw.
    context.reset();
    if (!scene_world) return;
    // The world's origin lands at the canvas centre, and y keeps pointing down.
    context.setTransform(m_to_px(1), 0, 0, m_to_px(1), context.canvas.width / 2, context.canvas.height / 2);
    // Strokes are scaled by the transform too; at 50 pixels to the metre, a width of 0.02 gives a
    // one-pixel line.
    context.lineWidth = 1 / m_to_px(1);
    const { world, particle_system } = scene_world;
    DrawShapes(this, world);
    DrawParticleSystems(this, world);
    const positions = particle_system.GetPositionBuffer();
    for (const { indexA, indexB, indexC } of particle_system.GetTriads().slice(0, particle_system.GetTriadCount())) {
      const corners = [indexA, indexB, indexC].flatMap((index) => positions[index] ?? []);
      this.DrawPolygon(corners, corners.length, { r: 1, g: 1, b: 1, a: 1 });
    }
  }

  PushTransform({ p, q }: b2Transform) {
    this.context.save();
    this.context.transform(q.c, q.s, -q.s, q.c, p.x, p.y);
  }

  PopTransform() {
    this.context.restore();
  }

  DrawPolygon(vertices: XY[], count: number, color: RGBA, fill = 0) {
    this.context.beginPath();
    // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
    for (const { x, y } of vertices.slice(0, count)) this.context.lineTo(x, y);
    this.context.closePath();
    this.paint(color, fill);
  }

  DrawSolidPolygon(vertices: XY[], count: number, color: RGBA) {
    this.DrawPolygon(vertices, count, color.r === 0.9 ? { r: 0.9, g: 0.9, b: 0.9, a: 1 } : color, 0.1);
  }

  DrawCircle({ x, y }: XY, radius: number, color: RGBA, fill = 0) {
    this.context.beginPath();
    this.context.arc(x, y, radius, 0, 2 * Math.PI);
    this.paint(color, fill);
  }

  DrawSolidCircle(centre: XY, radius: number, axis: XY, color: RGBA) {
    this.DrawCircle(centre, radius, color, 0.5);
    this.DrawSegment(centre, { x: centre.x + axis.x * radius, y: centre.y + axis.y * radius }, color);
  }

  DrawSegment(from: XY, to: XY, color: RGBA) {
    this.DrawPolygon([from, to], 2, color);
  }

  DrawParticles(centres: XY[], radius: number, _colors: RGBA[] | null, count: number) {
    for (const centre of centres.slice(0, count)) this.DrawCircle(centre, radius, { r: 1, g: 1, b: 1, a: 1 }, 0.5);
  }

  // The engine calls these for joints and centres of mass only.
  DrawTransform() {}
  DrawPoint() {}

  private paint(color: RGBA, fill: number) {
    this.context.fillStyle = css_color(color, fill);
    this.context.strokeStyle = css_color(color, 1);
    this.context.fill();
    this.context.stroke();
  }
}
