import { clamp } from '#app/utils/numbers.ts';
import type { MidiVex } from '#features/midi/playback/midi_vex.ts';
import { draw_grid, type GridTheme, read_grid_theme } from './draw_grid.ts';
import type { NoteGridTool } from './note_grid_tool.ts';
import { type Box, COLUMN_WIDTH, type Point } from './rows.ts';

/** Pixels a millisecond at most, while a drag is held beyond an edge. */
const EDGE_SPEED = 0.8;
/** How much faster than the play line the view may run to bring it to the middle. */
const CATCH_UP = 4 / 3;

type Pointer = { clientX: number; clientY: number };

/** The canvas as a window on the grid: it scrolls, follows a drag or the play line, and draws at most once a frame. */
export class GridView {
  readonly tool: NoteGridTool;
  readonly canvas: HTMLCanvasElement;
  readonly scroller: HTMLElement;
  /** The column from which playing starts. */
  anchor = 0;
  /** Where the pointer rests over the canvas. */
  hover: Pointer | undefined;
  /** The view keeps the play line in its middle. */
  is_following = false;
  private readonly theme: GridTheme;
  private current_drag: { pointer: Pointer; on_move(point: Point): void } | undefined;
  private play: { player: MidiVex; left: number; x: number } | undefined;
  private frame: number | undefined;
  private last_time = 0;

  constructor(tool: NoteGridTool, canvas: HTMLCanvasElement, scroller: HTMLElement) {
    this.tool = tool;
    this.canvas = canvas;
    this.scroller = scroller;
    this.theme = read_grid_theme(canvas);
  }

  get bounds(): Box {
    const { scroller, canvas } = this;
    return { x: scroller.scrollLeft, y: scroller.scrollTop, width: canvas.clientWidth, height: canvas.clientHeight };
  }

  get is_playing() {
    return this.play !== undefined;
  }

  point_of({ clientX, clientY }: Pointer): Point {
    const { left, top } = this.canvas.getBoundingClientRect();
    return { x: clientX - left + this.scroller.scrollLeft, y: clientY - top + this.scroller.scrollTop };
  }

  /** Tells where the pointer is, also while the grid scrolls under it because it is held beyond an edge. */
  drag(pointer: Pointer, on_move: (point: Point) => void) {
    this.current_drag = { pointer, on_move };
    on_move(this.point_of(pointer));
    this.redraw();
  }

  end_drag() {
    this.current_drag = undefined;
    this.redraw();
  }

  /** Scrolls to the right until the columns before this one are in view. */
  show_column(column: number) {
    const { x, width } = this.bounds;
    this.scroller.scrollLeft = Math.max(x, column * COLUMN_WIDTH - width);
  }

  /** Shows a play until the returned function is called, which brings the view back to where it began. */
  show_play(player: MidiVex) {
    const { x: left, width } = this.bounds;
    const x = this.anchor * COLUMN_WIDTH;
    if (x < left || x >= left + width) this.scroller.scrollLeft = x - width / 2;
    const start = this.scroller.scrollLeft;
    this.play = { player, left: start, x };
    this.is_following = true;
    this.redraw();
    return () => {
      this.play = undefined;
      this.scroller.scrollLeft = start;
      this.redraw();
    };
  }

  readonly redraw = () => {
    this.frame ??= requestAnimationFrame(this.draw);
  };

  private readonly draw = (time: number) => {
    this.frame = undefined;
    if (!this.canvas.isConnected) return;
    this.scroll_at_edges(Math.min(time - this.last_time, 50));
    this.last_time = time;
    const position = this.play?.player.get_position() ?? this.anchor;
    this.follow(position * COLUMN_WIDTH);
    const { tool, bounds: view, is_playing } = this;
    const hover = this.hover && this.point_of(this.hover);
    draw_grid(this.canvas, { tool, view, theme: this.theme, position, is_playing, hover });
    if (is_playing) this.redraw();
  };

  private scroll_at_edges(milliseconds: number) {
    if (!this.current_drag) return;
    const { pointer, on_move } = this.current_drag;
    const { left, right, top, bottom } = this.canvas.getBoundingClientRect();
    const step = (at: number, least: number, most: number) => {
      const beyond = at - clamp(at, least, most);
      return Math.sign(beyond) * Math.ceil(Math.min(Math.abs(beyond) / 60, EDGE_SPEED) * milliseconds);
    };
    const [dx, dy] = [step(pointer.clientX, left, right), step(pointer.clientY, top, bottom)];
    if (dx === 0 && dy === 0) return;
    this.scroller.scrollBy(dx, dy);
    on_move(this.point_of(pointer));
    this.redraw();
  }

  private follow(x: number) {
    const play = this.play;
    if (!play || !this.is_following) return;
    const furthest = play.left + Math.max(0, x - play.x) * CATCH_UP;
    // The scroll position is rounded to pixels, so the fractions are kept here.
    play.left = clamp(x - this.canvas.clientWidth / 2, play.left, furthest);
    play.x = x;
    this.scroller.scrollLeft = play.left;
  }
}
