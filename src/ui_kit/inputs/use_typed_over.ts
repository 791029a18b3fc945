import { useState } from 'react';

/**
 * The text of a field: what is saved by now, or what is typed over it. When the field is left, `save` is told what was
 * typed, if anything was, and gives the text that is saved from then on.
 */
export function useTypedOver(saved_text: string, save: (typed: string) => string) {
  const [typed, set_typed] = useState<{ text: string; left_over?: string }>();
  // What the field was left with is shown until it is saved, or a co-editor has changed the same.
  if (typed?.left_over !== undefined && typed.left_over !== saved_text) set_typed(undefined);
  return {
    text: typed?.text ?? saved_text,
    type: (text: string) => set_typed({ text }),
    leave() {
      if (typed?.left_over !== undefined) return;
      const is_changed = typed && typed.text !== saved_text;
      set_typed(is_changed ? { text: save(typed.text), left_over: saved_text } : undefined);
    },
  };
}
