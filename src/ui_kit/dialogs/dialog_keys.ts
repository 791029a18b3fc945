import { type RefObject, useEffect, useEffectEvent } from 'react';
import { is_text_field } from '#app/utils/elements.ts';
import { has_keys } from '../keep_focus.ts';

/** The user is in the middle of a text. */
let is_writing = false;
/** The key pressed now ends a text, so it is no answer to a dialog that has taken the focus from its field. */
let ends_text = false;

/** Dialogs also come by themselves, such as the news that a co-editor has opened another version. */
export function watch_writing() {
  const on = <E extends keyof WindowEventMap>(event: E, listener: (event: WindowEventMap[E]) => void) =>
    window.addEventListener(event, listener, { capture: true });
  on('input', (event) => {
    // A box that is ticked, or a slider, gives a plain event.
    is_writing ||= event instanceof InputEvent;
  });
  on('pointerdown', () => {
    is_writing = false;
  });
  on('keydown', ({ key, ctrlKey, metaKey }) => {
    ends_text = is_writing && ['Enter', 'Escape'].includes(key);
    if (ends_text || key === 'Tab' || ctrlKey || metaKey) is_writing = false;
  });
}

type Answers = {
  /** The main answer. On a button Enter answers with that one alone; a radio is no answer. */
  on_enter?: () => void;
  on_escape?: () => void;
};

/** Gives the dialog on top, wherever the focus is, the keys that answer it. It needs `useOwnFocus`, too. */
export function useDialogKeys(dialog: RefObject<HTMLElement | null>, is_shown: boolean, answers: Answers) {
  const answer = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented) return;
    // A repeated key is still the one that brought up the question.
    const target = event.target as Element;
    const has_own_answer = target.closest('button:not([role=radio])');
    const is_enter = answers.on_enter && event.key === 'Enter' && !event.repeat && !has_own_answer;
    const is_escape = event.key === 'Escape';
    if (!is_enter && !is_escape) return;
    // It would also reach the workspace, or the button that has the focus once the dialog is gone.
    event.preventDefault();
    if (ends_text && !(is_text_field(target) && dialog.current?.contains(target))) return;
    if (is_enter) answers.on_enter?.();
    else answers.on_escape?.();
  });
  useEffect(() => {
    if (!is_shown) return;
    const listening = new AbortController();
    const { signal } = listening;
    // A menu or dialog above may be gone before its key gets here.
    let is_meant = false;
    const note_layer = () => {
      is_meant = has_keys(dialog.current);
    };
    window.addEventListener('keydown', note_layer, { capture: true, signal });
    // After all that stands in the page, and before the workspace, which listens on the document.
    document.documentElement.addEventListener('keydown', (event) => is_meant && answer(event), { signal });
    return () => listening.abort();
  }, [dialog, is_shown]);
}
