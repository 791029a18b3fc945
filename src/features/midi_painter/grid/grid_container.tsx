import './grid_container.css';
import { type CSSProperties, type PointerEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { report_click } from '#app/reports/analytics.ts';
import { clamp } from '#app/utils/numbers.ts';
import { end_of, STEPS_PER_BAR } from '#features/midi/piece.ts';
import type { MidiVex } from '#features/midi/playback/midi_vex.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { listen_to_grid } from './grid_input.ts';
import { GridView } from './grid_view.ts';
import type { NoteGridTool } from './note_grid_tool.ts';
import {
  COLUMN_WIDTH,
  colours_of,
  MAX_SECTIONS,
  MIN_SECTIONS,
  type Point,
  ROW_HEIGHT,
  SECTION_WIDTH,
  SYMBOL_SIZE,
} from './rows.ts';

type GridContainerProps = {
  tool: NoteGridTool;
  /** The column from which playing starts. */
  anchor: number;
  set_anchor: (column: number) => void;
  /** While it plays. */
  player: MidiVex | undefined;
  /** Stops the music or closes a popup, and tells whether there was any. */
  interrupt: () => boolean;
};

const sections_of = ({ model }: NoteGridTool) => Math.ceil(end_of(model.notes) / STEPS_PER_BAR);

/** The grid between its section numbers and its pitches. The browser scrolls; the canvas stays and is redrawn. */
export function GridContainer({ tool, anchor, set_anchor, player, interrupt }: GridContainerProps) {
  const { rows } = tool.model;
  const [sections, set_sections] = useState(() => Math.max(MIN_SECTIONS, sections_of(tool)));
  const [view, set_view] = useState<GridView>();
  const scroller = useRef<HTMLDivElement>(null);
  const canvas = useRef<HTMLCanvasElement>(null);
  /** A held scroll bar lengthens the grid only once, or it would run to the last section. */
  const scroll_bar = useRef<'free' | 'held' | 'spent'>('free');

  function on_scroll() {
    if (!view) return;
    view.redraw();
    const { x, width } = view.bounds;
    // Where scroll bars are hidden, the last pixels stay out of reach.
    const is_at_end = x + width >= sections * SECTION_WIDTH - COLUMN_WIDTH;
    if (!is_at_end || player || sections >= MAX_SECTIONS || scroll_bar.current === 'spent') return;
    if (scroll_bar.current === 'held') scroll_bar.current = 'spent';
    set_sections(Math.min(sections + 2, MAX_SECTIONS));
  }

  const on_input = useEffectEvent(interrupt);
  useEffect(() => {
    if (!canvas.current || !scroller.current) return;
    const made = new GridView(tool, canvas.current, scroller.current);
    const listening = new AbortController();
    listen_to_grid(made, () => on_input(), listening.signal);
    const resizing = new ResizeObserver(made.redraw);
    resizing.observe(made.canvas);
    // In a low window a deep piece must not look empty.
    const used = new Set(tool.model.notes.map(({ name }) => name));
    const top_row = tool.model.rows.findIndex((name) => used.has(name));
    if ((top_row + 1) * ROW_HEIGHT > made.bounds.height) made.scroller.scrollTop = (top_row - 1) * ROW_HEIGHT;
    set_view(made);
    return () => {
      listening.abort();
      resizing.disconnect();
    };
  }, [tool]);
  useEffect(() => {
    // At once, since the view scrolls to the end of what has been placed.
    tool.model.on_change = () => flushSync(() => set_sections((shown) => Math.max(shown, sections_of(tool))));
  }, [tool]);
  useEffect(() => {
    if (!view) return;
    view.anchor = anchor;
    view.redraw();
  });
  useEffect(() => player && view?.show_play(player), [player, view]);

  function hold_scroll_bar({ target }: PointerEvent) {
    if (!view || target !== view.scroller) return;
    scroll_bar.current = 'held';
    view.is_following = false;
  }
  function release_scroll_bar() {
    const is_spent = scroll_bar.current === 'spent';
    scroll_bar.current = 'free';
    // The bar has gone along to the new end, from where nothing would scroll any more.
    if (is_spent) on_scroll();
  }

  function drag_anchor({ currentTarget, pointerId, clientX }: PointerEvent) {
    if (!view || !currentTarget.hasPointerCapture(pointerId)) return;
    const place_anchor = ({ x }: Point) => {
      const { x: left, width } = view.bounds;
      const column = Math.ceil(x / COLUMN_WIDTH - 0.5);
      // It stays in sight, also while the grid scrolls and grows under a pointer that is held beyond an edge.
      set_anchor(clamp(column, Math.ceil(left / COLUMN_WIDTH), Math.floor((left + width) / COLUMN_WIDTH)));
    };
    // Level with the grid, so that only its sides scroll.
    view.drag({ clientX, clientY: view.canvas.getBoundingClientRect().top }, place_anchor);
  }
  function press_section_bar(event: PointerEvent) {
    if (event.button !== 0) return;
    interrupt();
    if (player) return;
    report_click('midi音乐-设置播放起始位置');
    event.currentTarget.setPointerCapture(event.pointerId);
    drag_anchor(event);
  }

  const size = { '--width': `${sections * SECTION_WIDTH}px`, '--height': `${rows.length * ROW_HEIGHT}px` };
  return (
    <div
      ref={scroller}
      id="midi-container"
      style={size as CSSProperties}
      onScroll={on_scroll}
      onPointerDown={hold_scroll_bar}
      onPointerUp={release_scroll_bar}
    >
      <div className="midi-sheet">
        <div className="midi-corner" />
        <div
          className="section-bar"
          onPointerDown={press_section_bar}
          onPointerMove={drag_anchor}
          onLostPointerCapture={() => view?.end_drag()}
        >
          {Array.from({ length: sections }, (_, index) => (index + 1) * STEPS_PER_BAR).map((column) => (
            <span key={column}>{column}</span>
          ))}
          <div id="section-anchor" hidden={player !== undefined} style={{ translate: anchor * COLUMN_WIDTH }}>
            <Icon id="#iconbofangqishi2" size={26} />
            <Icon id="#iconbofangqishi1" size={9} />
          </div>
        </div>
        <div className="note-bar">
          {rows.map((name) => (
            <span key={name} style={{ color: colours_of(name).label }}>
              <Icon id={`#icon${name.toLowerCase()}`} size={SYMBOL_SIZE} />
            </span>
          ))}
        </div>
        <canvas ref={canvas} id="canvas" />
      </div>
    </div>
  );
}
