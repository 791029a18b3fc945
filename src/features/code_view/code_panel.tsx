import './code_panel.css';
import { type KeyboardEvent, type PointerEvent, useLayoutEffect, useRef } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { fit_scripts_to_view } from '#blocks/engine/workspace/fit_scripts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { ThinkingNote } from '#ui_kit/mascot/thinking_note.tsx';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { hide_code_panel, START_WIDTH, set_code_language, set_code_panel_width } from './code_panel_state.ts';
import { CodeText } from './code_text.tsx';
import { type CodeWriter, create_code_writer } from './code_writer.ts';
import { useCode } from './use_code.ts';

const LANGUAGE_NAMES = { python: 'Python', javascript: 'JavaScript' };
/** Px. The widest that it gets is up to the style sheet. */
const NARROWEST = 220;
const KEY_STEPS: Record<string, number> = { ArrowLeft: 20, ArrowRight: -20 };

/** The panel, once the converters of all features are there. */
export async function load_code_panel() {
  const write = create_code_writer(await Promise.all([...added_converters.entries.values()].map((load) => load())));
  return () => <CodePanel write={write} />;
}

/** Shows the scripts of the workspace beside it as text, to be read and copied. */
function CodePanel({ write }: { write: CodeWriter }) {
  const dispatch = useDispatch();
  const text = useText();
  const width = useAppSelector((state) => state.code_panel_state.width);
  const language = useAppSelector((state) => (state.code_panel_state.language === 'python' ? 'python' : 'javascript'));
  const code = useCode(write, language);
  const panel = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    // The panel takes the room in which the scripts may have been.
    fit_scripts_to_view();
    panel.current?.focus();
  }, []);

  const close = () => dispatch(hide_code_panel());
  const resize = (wanted: number) => dispatch(set_code_panel_width(Math.max(NARROWEST, Math.round(wanted))));
  const drag_edge = ({ currentTarget, pointerId, clientX }: PointerEvent) => {
    if (panel.current && currentTarget.hasPointerCapture(pointerId)) {
      resize(panel.current.getBoundingClientRect().right - clientX);
    }
  };
  const step_edge = ({ key }: KeyboardEvent) =>
    KEY_STEPS[key] && resize((panel.current?.offsetWidth ?? 0) + KEY_STEPS[key]);
  // Here these keys are for the text, not for the blocks.
  const press_key = (event: KeyboardEvent) => {
    const plain = panel.current?.querySelector('.code-text-plain');
    if (event.key === 'Escape') close();
    else if (plain && (event.ctrlKey || event.metaKey) && event.key === 'a') getSelection()?.selectAllChildren(plain);
    else return;
    event.preventDefault();
  };
  return (
    <aside
      ref={panel}
      className={class_names('code-panel', width !== START_WIDTH && 'resized')}
      style={{ flexBasis: width }}
      aria-label={text('code_convert/title')}
      tabIndex={-1}
      onKeyDown={press_key}
    >
      <hr
        className="code-panel-edge"
        tabIndex={0}
        aria-orientation="vertical"
        aria-valuenow={width}
        aria-valuemin={NARROWEST}
        aria-label={text('code_convert/width')}
        onPointerDown={({ currentTarget, pointerId }) => currentTarget.setPointerCapture(pointerId)}
        onPointerMove={drag_edge}
        onKeyDown={step_edge}
      />
      <header>
        {Object.entries(LANGUAGE_NAMES).map(([id, name]) => (
          <button key={id} type="button" aria-pressed={id === language} onClick={() => dispatch(set_code_language(id))}>
            {name}
          </button>
        ))}
        <button type="button" className="code-panel-close" aria-label={text(sign_names.close)} onClick={close}>
          <Icon id="#iconicon_close" size={16} />
        </button>
      </header>
      {code ? <CodeText code={code} /> : <ThinkingNote>{text('code_convert/empty')}</ThinkingNote>}
    </aside>
  );
}
