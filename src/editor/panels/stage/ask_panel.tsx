import { type FormEvent, useEffect, useRef, useSyncExternalStore } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { return_to } from '#app/utils/finish_typing.ts';
import { answer_of } from '#stage/panel/ask_answer.ts';
import { get_question, hide_ask_wrap, subscribe_to_question } from '#stage/panel/question_state.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';

/** The input in which the user answers a program. */
export function AskPanel() {
  const question = useSyncExternalStore(subscribe_to_question, get_question);
  const full_screen = useAppSelector((state) => state.theatre_state.full_screen);
  const text = useText();
  const input = useRef<HTMLInputElement>(null);
  useEffect(() => {
    if (!question || !input.current) return;
    input.current.value = ''; // the next question may follow at once
    input.current.focus();
  }, [question]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the button for full screen takes the keys along when it goes
  useEffect(() => {
    if (input.current) return_to(input.current);
  }, [full_screen]);
  if (!question) return null;

  const answer = (event: FormEvent) => {
    event.preventDefault();
    const typed = input.current?.value;
    if (!typed) return;
    hide_ask_wrap(); // the program may ask again at once
    question.on_answer(answer_of(typed));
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
