import {
  type ChangeEvent,
  type FocusEvent,
  type RefObject,
  type SyntheticEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';

export type TextElement = HTMLInputElement | HTMLTextAreaElement;
export type TextEvent = SyntheticEvent<TextElement> & { target: TextElement };

export type TypedTextProps = {
  value?: string | number;
  linter?: (value: string) => boolean;
  lintTrigger?: 'blur' | 'change';
  onChange?: (event: TextEvent, lint_passed: boolean) => void;
  onFocus?: (event: FocusEvent<TextElement>) => void;
  onBlur?: (event: FocusEvent<TextElement>, value_before_focus: string) => void;
};

/**
 * The text of a field: what its owner gives, what the user types, and what an input method is still composing. While
 * it composes, no change is told and no given value gets in between; afterwards one change is told.
 */
export function useTypedText(element: RefObject<TextElement | null>, props: TypedTextProps, on_refused: () => void) {
  const { value, linter, lintTrigger = 'blur' } = props;
  const [text, set_text] = useState(String(value ?? ''));
  const [has_focus, set_has_focus] = useState(false);
  const [is_refused, set_is_refused] = useState(false);
  const [text_before_composing, set_text_before_composing] = useState<string>();
  const text_at_focus = useRef('');
  const is_composing = text_before_composing !== undefined;
  /** How many letters follow the cursor, which the browser puts at the end when the owner corrects what was typed. */
  const letters_behind = useRef<number>(undefined);

  useLayoutEffect(() => {
    const field = element.current;
    if (!is_composing && value !== undefined && text !== String(value)) {
      if (has_focus && typeof field?.selectionEnd === 'number')
        letters_behind.current = field.value.length - field.selectionEnd;
      set_text(String(value));
    } else if (letters_behind.current !== undefined) {
      const place = Math.max(0, text.length - letters_behind.current);
      field?.setSelectionRange(place, place);
      letters_behind.current = undefined;
    }
  });

  const check = (checked: string) => {
    if (!linter || linter(checked)) return true;
    set_is_refused(true);
    on_refused();
    return false;
  };
  const take_change = (event: TextEvent) => {
    const changed = event.currentTarget.value;
    set_text(changed);
    const passed = lintTrigger !== 'change' || changed === '' || check(changed);
    if (passed) set_is_refused(false);
    props.onChange?.(event, passed);
  };
  /** At once: a field that is being left is asked for its text next. */
  const end_composing = (event: SyntheticEvent<TextElement>) =>
    flushSync(() => {
      set_text_before_composing(undefined);
      take_change(event as TextEvent);
    });

  return {
    text,
    has_focus,
    is_refused,
    counted_length: (text_before_composing || text).length,
    events: {
      onChange: (event: ChangeEvent<TextElement>) => {
        if (is_composing) set_text(event.currentTarget.value);
        // Some browsers tell the end of a composition once more as a change.
        else if (event.currentTarget.value !== text) take_change(event);
      },
      onCompositionStart: () => set_text_before_composing(text),
      onCompositionEnd: end_composing,
      // Safari tells of no end when a script leaves the field in the middle of a word.
      onBlurCapture: (event: FocusEvent<TextElement>) => is_composing && end_composing(event),
      onFocus: (event: FocusEvent<TextElement>) => {
        text_at_focus.current = event.currentTarget.value;
        set_has_focus(true);
        props.onFocus?.(event);
      },
      onBlur: (event: FocusEvent<TextElement>) => {
        set_has_focus(false);
        if (lintTrigger === 'blur') check(event.currentTarget.value);
        props.onBlur?.(event, text_at_focus.current);
      },
    },
  };
}

/** Gives a field another text as if the user had typed it, so that it hears of the change. */
export function enter_text(element: TextElement, text: string) {
  if (element.value === text) return;
  const prototype = element instanceof HTMLInputElement ? HTMLInputElement.prototype : HTMLTextAreaElement.prototype;
  Object.getOwnPropertyDescriptor(prototype, 'value')?.set?.call(element, text);
  element.dispatchEvent(new Event('input', { bubbles: true }));
}
