import './theme_choice.css';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import type { VariableKind } from './listed_variables.ts';
import { LIST_THEMES, MonitorSwatch, VARIABLE_THEMES } from './monitor_swatch.tsx';

type ThemeChoiceProps = {
  kind: VariableKind;
  theme: string;
  /** What is chosen here. */
  label: string;
  /** Name under which a choice is reported, before the number of the look. */
  report?: string;
  choose: (theme: string) => void;
};

/** One button for each look that a monitor can have. */
export function ThemeButtons({ kind, theme, label, report, choose }: ThemeChoiceProps) {
  return (
    <div className="theme-buttons" role="radiogroup" aria-label={label}>
      {(kind === 'list' ? LIST_THEMES : VARIABLE_THEMES).map((offered, index) => (
        // biome-ignore lint/a11y/useSemanticElements: it is pressed, and may stand in a menu
        <button
          key={offered}
          type="button"
          role="radio"
          aria-checked={offered === theme}
          aria-label={`${label} ${index + 1}`}
          data-report-click={report && `${report}${index + 1}`}
          onClick={() => choose(offered)}
        >
          <MonitorSwatch kind={kind} theme={offered} />
        </button>
      ))}
    </div>
  );
}

/** Shows the look of a monitor, and on a press the others to choose from. */
export function ThemeChoice({ data_report, ...choice }: ThemeChoiceProps & { data_report: string }) {
  const [place, set_place] = useState<{ left: number; top: number }>();
  const button = useRef<HTMLButtonElement>(null);
  const close = () => {
    set_place(undefined);
    button.current?.focus({ preventScroll: true });
  };
  return (
    <>
      <button
        ref={button}
        type="button"
        className="theme-choice"
        aria-label={choice.label}
        aria-expanded={place !== undefined}
        data-report-click={data_report}
        onClick={({ currentTarget }) => {
          const { left, bottom } = currentTarget.getBoundingClientRect();
          set_place(place ? undefined : { left, top: bottom + 4 });
        }}
      >
        <MonitorSwatch kind={choice.kind} theme={choice.theme} />
      </button>
      {place && (
        <Popup {...place} opener={button.current} close={close}>
          <ThemeButtons
            {...choice}
            choose={(theme) => {
              close();
              choice.choose(theme);
            }}
          />
        </Popup>
      )}
    </>
  );
}

type PopupProps = { left: number; top: number; opener: Element | null; close: () => void; children: ReactNode };

/** Lies over the blocks of the flyout. A press or a scroll elsewhere closes it. */
function Popup({ left, top, opener, close, children }: PopupProps) {
  const popup = useRef<HTMLDivElement>(null);
  const latest_close = useRef(close);
  useEffect(() => {
    latest_close.current = close;
  });
  useEffect(() => {
    popup.current?.querySelector<HTMLElement>('[aria-checked="true"]')?.focus({ preventScroll: true });
    const listening = new AbortController();
    const close_from_outside = ({ target }: Event) => {
      const is_inside = popup.current?.contains(target as Node) || opener?.contains(target as Node);
      if (!is_inside) latest_close.current();
    };
    for (const event of ['pointerdown', 'wheel']) {
      window.addEventListener(event, close_from_outside, { capture: true, signal: listening.signal });
    }
    return () => listening.abort();
  }, [opener]);
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape leaves the buttons in it
    <div
      ref={popup}
      className="theme-popup"
      style={{ left, top }}
      onKeyDown={(event) => {
        event.stopPropagation();
        if (event.key === 'Escape') close();
      }}
    >
      {children}
    </div>,
    document.body,
  );
}
