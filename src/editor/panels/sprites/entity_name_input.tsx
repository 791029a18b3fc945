import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { is_typing_interrupted } from '#app/utils/finish_typing.ts';
import { MAX_NAME_LENGTH } from '#document/naming/unique_names.ts';
import { leave_by_key } from '#ui_kit/inputs/leave_by_key.ts';
import { useSecondClick } from '#ui_kit/inputs/use_second_click.ts';
import { useTypedOver } from '#ui_kit/inputs/use_typed_over.ts';
import { useText } from '#ui_kit/use_text.ts';

type EntityNameInputProps = {
  name: string;
  /** The panel that it stands in, as reports call it. */
  panel: '角色栏' | '造型栏';
  is_editing: boolean;
  /** It was chosen before: a single click is enough to change the name. */
  is_selected?: boolean;
  /** The name was clicked twice. */
  on_edit: () => void;
  on_leave: () => void;
  /** Gives the name that the thing has from now on; none when it is gone. */
  rename: (typed: string) => string | undefined;
};

/** The name of an actor, group or style. It becomes a field while it is being changed. */
export function EntityNameInput(props: EntityNameInputProps) {
  const { name, panel, is_editing, is_selected = false, on_edit, on_leave, rename } = props;
  const text = useText();
  const field = useRef<HTMLInputElement>(null);
  const was_clicked = useRef(false);
  const typing = useTypedOver(name, (typed) => {
    if (was_clicked.current) report_click(`${panel}-双击改名`);
    return rename(typed) ?? name;
  });
  const leave_at_removal = useEffectEvent(typing.leave);
  // A co-editor may put the actor into another group: it has another card then.
  useEffect(() => () => leave_at_removal(), []);
  const edit = (way: string) => {
    report_click(`${panel}-${way}`);
    was_clicked.current = true;
    on_edit();
  };
  const second_click = useSecondClick(is_selected, () => edit('修改名称'));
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
          edit('双击名称');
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
      value={typing.text.slice(0, MAX_NAME_LENGTH)}
      maxLength={MAX_NAME_LENGTH}
      onChange={({ target }) => typing.type(target.value)}
      onBlur={() => {
        typing.leave();
        was_clicked.current = false;
        if (!is_typing_interrupted()) on_leave();
      }}
      onMouseDown={(event) => event.stopPropagation()}
      onDoubleClick={(event) => event.stopPropagation()}
      onContextMenu={(event) => event.stopPropagation()}
      onKeyDown={(event) => {
        event.stopPropagation();
        leave_by_key(event, typing.saved_text);
      }}
    />
  );
}
