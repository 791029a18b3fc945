import type { KeyboardEvent } from 'react';
import { flushSync } from 'react-dom';
import { enter_text, type TextElement } from './use_typed_text.ts';

/** For a field that takes over its text when it is left: Enter leaves it, and Escape does with the saved one. */
export function leave_by_key(event: KeyboardEvent<TextElement>, saved_text: string) {
  const { key, currentTarget } = event;
  if (!['Enter', 'Escape'].includes(key)) return;
  event.preventDefault();
  if (key === 'Escape') flushSync(() => enter_text(currentTarget, saved_text));
  currentTarget.blur();
}
