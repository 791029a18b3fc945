import { useState } from 'react';

/**
 * The text of a field: what is saved by now, or what is typed over it. When the field is left, `save` is told what was
 * typed, if anything was, and gives the text that is saved from then on. Panels show it a little later: until then, or
 * until a co-editor has changed the same, it takes the place of `shown_text`.
 */
export function useTypedOver(shown_text: string, save: (typed: string) => string) {
  const [typed, set_typed] = useState<string>();
  const [left, set_left] = useState<{ text: string; over: string }>();
  if (left && left.over !== shown_text) set_left(undefined);
  const saved_text = left?.text ?? shown_text;
  return {
    text: typed ?? saved_text,
    saved_text,
    type: (text: string) => set_typed(text),
    leave() {
      if (typed !== undefined && typed !== saved_text) set_left({ text: save(typed), over: shown_text });
      set_typed(undefined);
    },
  };
}
