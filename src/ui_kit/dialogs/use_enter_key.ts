import { useEffect, useLayoutEffect, useRef } from 'react';

/** Enter anywhere gives the main answer of a dialog; on a button it answers with that one alone. */
export function useEnterKey(answer: (() => void) | undefined) {
  const latest = useRef(answer);
  useLayoutEffect(() => {
    latest.current = answer;
  });
  useEffect(() => {
    const answer_on_enter = (event: KeyboardEvent) => {
      // A repeated key is still the one that brought up the question; code 229 ends the composition of a character.
      const is_meant = event.keyCode === 13 && !event.repeat;
      if (!latest.current || !is_meant || (event.target as Element).closest('button')) return;
      // The same press would reach the button that has the focus once the dialog is gone.
      event.preventDefault();
      latest.current();
    };
    document.addEventListener('keydown', answer_on_enter);
    return () => document.removeEventListener('keydown', answer_on_enter);
  }, []);
}

/** For Enter in a dialog's text field: it only leaves the field, and the next one answers the dialog. */
export function leave_name(event: { nativeEvent: Event; currentTarget: HTMLElement }) {
  event.nativeEvent.stopImmediatePropagation();
  event.currentTarget.blur();
}
