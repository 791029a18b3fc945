import { type FormEvent, useEffect, useRef, useSyncExternalStore } from 'react';
import { read_typed } from '#app/utils/texts.ts';
import { answer_of } from '#stage/panel/ask_answer.ts';
import { get_question, hide_ask_wrap, subscribe_to_question } from '#stage/panel/question_state.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';

/** The input in which the user answers a program. */
export function AskPanel() {
  const question = useSyncExternalStore(subscribe_to_question, get_question);
  const text = useText();
  const input = useRef<HTMLInputElement>(null);
  const on_answer = question?.on_answer; // stays the same when the text of the question comes later
  useEffect(() => {
    if (!on_answer || !input.current) return;
    input.current.value = ''; // the next question may follow at once
    input.current.focus();
    // The late mousedown of a tap that has brought the question takes no keys. That of the next press may.
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    window.addEventListener('mousedown', (event) => event.preventDefault(), options);
    window.addEventListener('pointerdown', () => listening.abort(), options);
    return () => listening.abort();
  }, [on_answer]);
  if (!question) return null;

  const answer = (event: FormEvent) => {
    event.preventDefault();
    const typed = input.current?.value;
    if (!typed) return;
    hide_ask_wrap(); // the program may ask again at once
    question.on_answer(read_typed(typed, answer_of));
  };
  return (
    <form className="stage-ask" onSubmit={answer}>
      {question.text && <p>{question.text}</p>}
      <div>
        <input ref={input} autoComplete="off" aria-label={question.text} />
        <button type="submit" aria-label={text('common/confirm')}>
          <Icon id="#iconicon_huiche" size={36} />
        </button>
      </div>
    </form>
  );
}
