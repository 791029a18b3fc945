/** Draws the part of the grid that is in view: a frame costs the same however long the piece is. */
import { STEPS_PER_BAR, type ToneNote } from '#features/midi/piece.ts';
import type { NoteGridTool } from './note_grid_tool.ts';
import {
  type Box,
  COLUMN_WIDTH,
  cell_at,
  colours_of,
  note_box,
  overlap,
  type Point,
  ROW_HEIGHT,
  SYMBOL_SIZE,
} from './rows.ts';

export type GridTheme = ReturnType<typeof read_grid_theme>;

export function read_grid_theme(element: Element) {
  const style = getComputedStyle(element);
  const colour = (token: string) => `rgb(${style.getPropertyValue(`--theme-color-${token}`)})`;
  return {
    play_line: colour('0'),
    preview: colour('5'),
    line: colour('7'),
    stripe: colour('8'),
    label: colour('t5'),
  };
}

type GridScene = {
  tool: NoteGridTool;
  view: Box;
  theme: GridTheme;
  /** The column of the play line, with its fraction. */
  position: number;
  is_playing: boolean;
  hover: Point | undefined;
};

type Pen = CanvasRenderingContext2D;

function draw_net(pen: Pen, { tool, view, theme }: GridScene) {
  const { rows } = tool.model;
  for (const [row, name] of rows.entries()) {
    pen.fillStyle = theme.stripe;
    if (row > 0 && name.startsWith('C')) pen.fillRect(view.x, row * ROW_HEIGHT, view.width, ROW_HEIGHT);
    pen.fillStyle = theme.line;
    pen.fillRect(view.x, row * ROW_HEIGHT, view.width, 1);
  }
  for (let { column } = cell_at(view); column * COLUMN_WIDTH <= view.x + view.width; column++) {
    const spread = Number(column % STEPS_PER_BAR === 0);
    pen.fillRect(column * COLUMN_WIDTH - spread, 0, 1 + 2 * spread, rows.length * ROW_HEIGHT);
  }
}

function draw_box(pen: Pen, { x, y, width, height }: Box, fill: string, outline?: string, line_width = 2) {
  pen.beginPath();
  pen.roundRect(x, y, width, height, 2);
  pen.fillStyle = fill;
  pen.fill();
  if (!outline) return;
  pen.strokeStyle = outline;
  pen.lineWidth = line_width;
  pen.stroke();
}

/** The note that a click would draw, with its symbol from the bar beside the grid. */
function draw_preview(pen: Pen, { tool, theme }: GridScene, hover: Point) {
  const { column, row } = cell_at(hover);
  const box = note_box({ time: column, duration: 1 }, row);
  draw_box(pen, box, theme.preview);
  const symbol = document.querySelector(`#icon${tool.model.rows[row]?.toLowerCase()} path`);
  if (!symbol) return;
  pen.fillStyle = theme.label;
  pen.save();
  pen.translate(box.x + (box.width - SYMBOL_SIZE) / 2, box.y + (box.height - SYMBOL_SIZE) / 2);
  pen.scale(SYMBOL_SIZE / 1024, SYMBOL_SIZE / 1024);
  pen.fill(new Path2D(symbol.getAttribute('d') ?? ''));
  pen.restore();
}

function draw_notes(pen: Pen, { tool, view, position, is_playing }: GridScene) {
  const { model, draft } = tool;
  const draw = (note: ToneNote, fill: 'background' | 'hover' | 'copy', is_outlined: boolean, by?: Point) => {
    const row = model.row_of(note);
    const box = note_box(note, row);
    box.x += by?.x ?? 0;
    box.y += by?.y ?? 0;
    if (row < 0 || !overlap(box, view)) return;
    const colours = colours_of(note.name);
    draw_box(pen, box, colours[fill], is_outlined ? colours.border : undefined);
  };
  const lifted = new Set(draft?.lifted);
  const selected = new Set(draft?.frame ? model.notes_in(draft.frame) : tool.selection);
  for (const note of model.notes) {
    const is_heard = is_playing && note.time <= position && position < note.time + note.duration;
    if (!lifted.has(note)) draw(note, is_heard ? 'hover' : 'background', selected.has(note));
  }
  if (!draft) return;
  for (const note of draft.placed) draw(note, draft.offset ? 'copy' : 'background', !draft.offset && lifted.size > 0);
  if (draft.offset) for (const note of lifted) draw(note, 'background', true, draft.offset);
  if (draft.frame) draw_box(pen, draft.frame, 'rgb(41 126 255 / 0.1)', 'rgb(102 165 255)', 1);
}

export function draw_grid(canvas: HTMLCanvasElement, scene: GridScene) {
  const { tool, view, theme, hover, position, is_playing } = scene;
  const pen = canvas.getContext('2d');
  if (!pen) return;
  const scale = devicePixelRatio;
  const [width, height] = [Math.round(view.width * scale), Math.round(view.height * scale)];
  if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
  pen.reset();
  pen.setTransform(scale, 0, 0, scale, -Math.round(view.x * scale), -Math.round(view.y * scale));
  draw_net(pen, scene);
  if (hover && tool.is_idle && !is_playing) draw_preview(pen, scene, hover);
  draw_notes(pen, scene);
  pen.fillStyle = theme.play_line;
  pen.fillRect(position * COLUMN_WIDTH, view.y, is_playing ? 2 : 1, view.height);
}
