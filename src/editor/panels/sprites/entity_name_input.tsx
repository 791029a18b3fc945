import { useLayoutEffect, useRef } from 'react';
import { MAX_NAME_LENGTH } from '#document/naming/unique_names.ts';
import { useSecondClick } from '#ui_kit/inputs/use_second_click.ts';
import { useText } from '#ui_kit/use_text.ts';

type EntityNameInputProps = {
  name: string;
  is_editing: boolean;
  /** It was chosen before: a single click is enough to change the name. */
  is_selected?: boolean;
  /** The name was clicked twice. */
  on_edit: () => void;
  /** The field was left with this text. */
  on_leave: (typed: string) => void;
};

/** The name of an actor, group or style. It becomes a field while it is being changed. */
export function EntityNameInput({ name, is_editing, is_selected = false, on_edit, on_leave }: EntityNameInputProps) {
  const text = useText();
  const field = useRef<HTMLInputElement>(null);
  const second_click = useSecondClick(is_selected, on_edit);
  useLayoutEffect(() => {
    if (is_editing) field.current?.select();
  }, [is_editing]);
  if (!is_editing) {
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: the menu offers the same
      <span
        className="entity-name"
        title={name}
        {...second_click}
        onDoubleClick={(event) => {
          event.stopPropagation();
          on_edit();
        }}
      >
        {name}
      </span>
    );
  }
  return (
    <input
      ref={field}
      className="entity-name entity_input_focus"
      aria-label={text('sprites/context_menu/change_name')}
      defaultValue={name.slice(0, MAX_NAME_LENGTH)}
      maxLength={MAX_NAME_LENGTH}
      onBlur={({ target }) => on_leave(target.value)}
      onMouseDown={(event) => event.stopPropagation()}
      onDoubleClick={(event) => event.stopPropagation()}
      onContextMenu={(event) => event.stopPropagation()}
      onKeyDown={(event) => {
        event.stopPropagation();
        if (event.key === 'Enter' && !event.nativeEvent.isComposing) event.currentTarget.blur();
      }}
    />
  );
}
