import './name_input.css';
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { MAX_NAME_LENGTH } from '#document/naming/unique_names.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { leave_by_key } from '#ui_kit/inputs/leave_by_key.ts';
import { useSecondClick } from '#ui_kit/inputs/use_second_click.ts';

type NameInputProps = {
  ref?: Ref<HTMLInputElement>;
  name: string;
  /** What the field is for. */
  label: string;
  class_name?: string;
  /** Whether the thing that has the name is chosen: a further click on the name changes it then. */
  is_chosen: boolean;
  /** It stands there as a text field, which the first press enters. */
  is_open?: boolean;
  on_second_click?: () => void;
  /**
   * Takes another name; false when it may not be one, and the user is to try again. `was_clicked`: a second click had
   * opened the field.
   */
  rename: (typed: string, was_clicked: boolean) => boolean;
};

/** The name of something in a list. It is written in while it has the focus. */
export function NameInput(props: NameInputProps) {
  const { name, label, class_name, is_chosen, is_open = false, rename } = props;
  const input = useRef<HTMLInputElement>(null);
  const was_clicked = useRef(false);
  const [typed, set_typed] = useState<string>();
  useImperativeHandle(props.ref, () => input.current as HTMLInputElement);
  const second_click = useSecondClick(is_chosen && !is_open, () => {
    was_clicked.current = true;
    props.on_second_click?.();
    input.current?.focus();
  });
  return (
    <input
      {...second_click}
      ref={input}
      className={class_names('name-input', class_name)}
      aria-label={label}
      title={name}
      maxLength={MAX_NAME_LENGTH}
      value={typed ?? name}
      onChange={({ target }) => set_typed(target.value)}
      onFocus={({ target }) => target.select()}
      onBlur={({ target }) => {
        set_typed(undefined);
        const by_click = was_clicked.current;
        was_clicked.current = false;
        if (target.value !== name && !rename(target.value, by_click)) setTimeout(() => input.current?.focus());
      }}
      onKeyDown={(event) => {
        event.stopPropagation();
        leave_by_key(event, name);
      }}
      onMouseDown={(event) => {
        second_click.onMouseDown();
        // The first click chooses.
        if (!is_open && document.activeElement !== event.currentTarget) event.preventDefault();
      }}
    />
  );
}
