import { useState } from 'react';

/**
 * The text of a field whose record takes it over when the field is left. Until then it stays, whatever else a co-editor
 * changes in the record; from then on the record has the last word as soon as it changes.
 */
export function useTypedOver(record: object, saved_text: string) {
  const [typed, set_typed] = useState<{ text: string; left_with?: object }>();
  const is_shown = typed && (typed.left_with ?? record) === record;
  return {
    text: is_shown ? typed.text : saved_text,
    type: (text: string) => set_typed({ text }),
    /** `text` is what the record is about to have. */
    leave: (text: string) => set_typed({ text, left_with: record }),
  };
}
