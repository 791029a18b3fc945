import { type KeyboardEvent, type ReactNode, useState } from 'react';
import { useSecondClick } from '#ui_kit/inputs/use_second_click.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { lab_text } from '../../ai_text.ts';
import { NameField, open_menu } from './controls.tsx';

export const is_delete_key = ({ key }: KeyboardEvent) => key === 'Delete' || key === 'Backspace';

export const DeleteButton = ({ name, report, on_click }: { name: string; report: string; on_click(): void }) => (
  <button
    type="button"
    className="ai-lab-sign"
    tabIndex={-1}
    aria-label={`${lab_text('delete')} ${name}`}
    data-report-click={report}
    onClick={on_click}
  >
    <Icon id="#iconicon_close" size={12} />
  </button>
);

type NamedItemProps = {
  name: string;
  /** Of all items of its kind. */
  names: readonly string[];
  is_selected: boolean;
  /** Its context menu, before the entry that renames it. */
  menu?: IntlMenuEntry[];
  on_select(): void;
  on_leave?(): void;
  on_rename(name: string): void;
  /** Absent while there are too few to delete one. */
  on_delete?(): void;
  /** Stands before the name. */
  children?: ReactNode;
};

/** The tab of a class or the head of a feature. A click on the selected one opens its name. */
export function NamedItem({
  name,
  names,
  is_selected,
  menu = [],
  on_select,
  on_leave,
  on_rename,
  on_delete,
  children,
}: NamedItemProps) {
  const [is_renaming, set_is_renaming] = useState(false);
  const second_click = useSecondClick(is_selected, () => set_is_renaming(true));
  const rename = { text: lab_text('ai_lab/rename'), on_click: () => set_is_renaming(true) };
  if (is_renaming) {
    const finish = (typed: string) => {
      set_is_renaming(false);
      if (typed !== name) on_rename(typed);
    };
    return <NameField name={name} label={rename.text} taken={names} has_focus on_done={finish} />;
  }
  return (
    <>
      <button
        type="button"
        className="ai-lab-item"
        aria-pressed={is_selected}
        onMouseDown={second_click.onMouseDown}
        onClick={(event) => {
          on_select();
          second_click.onClick(event);
        }}
        onBlur={on_leave}
        onKeyDown={(event) => is_delete_key(event) && on_delete?.()}
        onContextMenu={(event) => {
          event.preventDefault();
          on_select();
          open_menu({ x: event.clientX, y: event.clientY }, [...menu, rename]);
        }}
      >
        {children}
        <span>{name}</span>
      </button>
      {on_delete && <DeleteButton name={name} report="AI2-删除特征" on_click={on_delete} />}
    </>
  );
}
