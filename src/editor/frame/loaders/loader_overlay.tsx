import './loader_overlay.css';
import { useEffect, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { boot_loader_place, keep_boot_loader, remove_boot_loader } from '#app/boot_loader.ts';

/** In percent: with less the bar would look empty. */
const SHORTEST_BAR = 20;

type LoaderOverlayProps = {
  done: number;
  total: number;
  /** Time in ms from which the work counts as slow and can be given up. */
  slow_after: number;
  render_text: (is_slow: boolean) => string;
  cancel_text: string;
  /** Absent once it has been asked for. */
  on_cancel?: () => void;
};

/** Covers the editor with the animation of its start, and shows how far the work has come. */
export function LoaderOverlay({ done, total, slow_after, render_text, cancel_text, on_cancel }: LoaderOverlayProps) {
  const [is_slow, set_is_slow] = useState(false);
  useLayoutEffect(() => {
    keep_boot_loader();
    return remove_boot_loader;
  }, []);
  useEffect(() => {
    const timer = setTimeout(() => set_is_slow(true), slow_after);
    return () => clearTimeout(timer);
  }, [slow_after]);
  const percent = total ? Math.min((done / total) * 100, 100) : 0;
  return createPortal(
    <div id="loader">
      <div className="loader-bar">
        <div style={{ width: `${Math.max(percent, SHORTEST_BAR)}%` }} />
      </div>
      <div className="loader-note">{render_text(is_slow)}</div>
      <button type="button" className="loader-cancel" disabled={!is_slow || !on_cancel} onClick={on_cancel}>
        {cancel_text}
      </button>
    </div>,
    boot_loader_place,
  );
}
