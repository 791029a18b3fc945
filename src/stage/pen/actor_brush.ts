import { colord } from 'colord';
import { clamp } from '#app/utils/numbers.ts';
import type { Point } from '#document/project_document.ts';
import type { StageActor } from '../actors/stage_actor.ts';
import type { TargetEvents } from '../objects/stage_target.ts';
import { image_of } from '../textures/vector_source.ts';

const MAX_SIZE = 10_000;
/** A finer line would have its own colour nowhere, and no program could find it. */
const FINEST_LINE = 1.25;

type TextStamp = {
  text: string;
  /** The height of the letters. */
  size: number;
  /** What of the text stands at the actor. */
  align: CanvasTextAlign;
  /** Clockwise radians. */
  rotation: number;
};

/** The pen of one actor: it draws on the pen layer of the actor's scene. Colours have six hexadecimal digits. */
export class ActorBrush {
  fill_color?: string;
  private readonly actor: StageActor;
  private line_width = 1;
  private opacity = 1;
  private stroke_color = '000000';
  private hsl = { h: 0, s: 0, l: 0 };
  /** The last line of a pen that is down: where it ends, and what it covers. */
  private line?: { end: Point; shape?: Path2D };
  /** The outline of a shape, from its start on. */
  private fill_path?: Point[];

  constructor(actor: StageActor) {
    this.actor = actor;
  }

  private get layer() {
    return this.actor.parent_scene.pen_layer;
  }

  // Ink

  get size() {
    return this.line_width;
  }

  set size(pixels) {
    this.line_width = clamp(pixels, 1, MAX_SIZE);
  }

  /** 1 is opaque. */
  get alpha() {
    return this.opacity;
  }

  set alpha(alpha) {
    this.opacity = clamp(alpha, 0, 1);
  }

  get color() {
    return this.stroke_color;
  }

  set color(hex) {
    this.stroke_color = hex;
    const { h, s, l } = colord(`#${hex}`).toHsl();
    this.hsl = { h, s: s / 100, l: l / 100 };
  }

  /** Degrees from 0 up to, not including, 360. */
  get hue() {
    return this.hsl.h;
  }

  set hue(degrees) {
    this.mix({ h: ((degrees % 360) + 360) % 360 });
  }

  /** 0 to 1. */
  get saturation() {
    return this.hsl.s;
  }

  set saturation(saturation) {
    this.mix({ s: clamp(saturation, 0, 1) });
  }

  /** 0 is black, 1 white. */
  get brightness() {
    return this.hsl.l;
  }

  set brightness(brightness) {
    this.mix({ l: clamp(brightness, 0, 1) });
  }

  private mix(part: Partial<typeof this.hsl>) {
    Object.assign(this.hsl, part);
    const { h, s, l } = this.hsl;
    this.stroke_color = colord({ h, s: s * 100, l: l * 100 })
      .toHex()
      .slice(1);
  }

  // Lines

  /** From now on every move of the actor draws. */
  set_pen_down() {
    if (this.line) return;
    const start = this.actor.get_graph_position();
    this.line = { end: start };
    this.draw_line(start);
    this.actor.add_listener('change', this.follow_line);
  }

  set_pen_up() {
    this.line = undefined;
    this.actor.remove_listener('change', this.follow_line);
  }

  private readonly follow_line = ({ position }: TargetEvents['change']) => {
    if (position) this.draw_line(position);
  };

  private draw_line(end: Point) {
    const last = this.line;
    if (!last) return;
    // Where an actor rests, transparent ink would get darker with each frame.
    if (last.shape && this.opacity < 1 && end.x === last.end.x && end.y === last.end.y) return;
    const shape = line_shape(last.end, end, Math.max(this.line_width, FINEST_LINE) / 2);
    this.line = { end, shape };
    this.layer.draw((context) => {
      // Along the border of two pixels it would give each half of its colour.
      if (this.line_width < 2) context.translate(0.5, 0.5);
      // Where two lines join, transparent ink must not lie twice.
      if (last.shape && this.opacity < 1) keep_out(context, last.shape, [last.end, end], this.line_width);
      context.globalAlpha = this.opacity;
      context.fillStyle = `#${this.stroke_color}`;
      context.fill(shape);
    });
  }

  // Shapes

  /** From now on the way of the actor is the outline of a shape. */
  set_fill_start() {
    if (!this.fill_path) this.actor.add_listener('change', this.follow_outline);
    this.fill_path = [this.actor.get_graph_position()];
  }

  private readonly follow_outline = ({ position }: TargetEvents['change']) => {
    if (position) this.fill_path?.push(position);
  };

  draw_fill_pattern() {
    const path = this.fill_path;
    if (!path) return;
    this.actor.remove_listener('change', this.follow_outline);
    this.fill_path = undefined;
    this.layer.draw((context) => {
      context.fillStyle = `#${this.fill_color ?? this.stroke_color}`;
      context.beginPath();
      for (const { x, y } of path) context.lineTo(x, y);
      context.fill();
    });
  }

  // Stamps

  draw_text_stamp({ text, size, align, rotation }: TextStamp) {
    const { x, y } = this.actor.get_graph_position();
    this.layer.draw((context) => {
      context.font = `bold ${clamp(size, 1, MAX_SIZE)}px Arial, Microsoft YaHei`;
      context.fillStyle = `#${this.stroke_color}`;
      context.globalAlpha = this.opacity;
      context.textBaseline = 'middle';
      context.textAlign = align;
      context.translate(x, y);
      context.rotate(rotation);
      context.fillText(text, 0, 0);
    });
  }

  /** Prints the actor's image as it stands there, without transparency and effects. */
  draw_image_stamp() {
    const { texture } = this.actor.sprite;
    const image = image_of(texture.source) as CanvasImageSource | undefined;
    if (!image) return;
    const { x, y } = this.actor.get_graph_center();
    const { rotation, scale_x, scale_y } = this.actor.placement;
    this.layer.draw((context) => {
      context.translate(x, y);
      context.rotate(rotation);
      context.scale(scale_x, scale_y);
      context.drawImage(image, -texture.width / 2, -texture.height / 2, texture.width, texture.height);
    });
  }

  /** Removes what all actors of the scene have drawn. */
  clear() {
    this.layer.clear();
  }
}

/** Round where it begins, to join the line before it, and flat at its end. A line without length is a dot. */
function line_shape(from: Point, to: Point, radius: number): Path2D {
  const shape = new Path2D();
  const angle = Math.atan2(to.y - from.y, to.x - from.x);
  const [x, y] = [radius * Math.sin(angle), -radius * Math.cos(angle)];
  if (from.x === to.x && from.y === to.y) shape.arc(from.x, from.y, radius, 0, 2 * Math.PI);
  else {
    shape.arc(from.x, from.y, radius, angle + Math.PI / 2, angle - Math.PI / 2);
    shape.lineTo(to.x + x, to.y + y);
    shape.lineTo(to.x - x, to.y - y);
  }
  return shape;
}

/** Lets the next line, which goes from point to point, draw only where the shape is not. */
function keep_out(context: CanvasRenderingContext2D, shape: Path2D, [from, to]: [Point, Point], margin: number) {
  const outside = new Path2D();
  const [x, y] = [Math.min(from.x, to.x) - margin, Math.min(from.y, to.y) - margin];
  outside.rect(x, y, Math.abs(from.x - to.x) + 2 * margin, Math.abs(from.y - to.y) + 2 * margin);
  outside.addPath(shape);
  context.clip(outside, 'evenodd');
}
