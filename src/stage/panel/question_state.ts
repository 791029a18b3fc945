/** The question that a program asks its user. */
type Question = {
  /** Empty when the asker says it in a bubble. */
  text: string;
  on_answer: (answer: string | number) => void;
};

let question: Question | undefined;
const listeners = new Set<() => void>();

function set_question(next: Question | undefined) {
  question = next;
  for (const listener of listeners) listener();
}

export const show_ask_wrap = (on_answer: Question['on_answer'], text: string) => set_question({ text, on_answer });

export const hide_ask_wrap = () => set_question(undefined);

export const get_question = () => question;

export function subscribe_to_question(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
