import { useEffect, useEffectEvent, useRef } from 'react';
import { page_storage } from '#app/utils/page_storage.ts';
import { TypedInput } from '#ui_kit/inputs/typed_input.tsx';
import { keep_number_signs, typed_number } from '../../data/number_text.ts';
import type { Cell } from '../../lab_models/model_record.ts';
import type { LabSession } from '../lab_session.ts';
import { show_lab_notice } from '../notices.ts';
import { type CellPlace, set_cell } from '../table_edits.ts';
import { leave_on_enter } from './controls.tsx';

const FIRST_EDIT_KEY = 'ai-lab-data-column-first-edit';

function tell_at_first_edit() {
  if (page_storage.get(FIRST_EDIT_KEY)) return;
  page_storage.set(FIRST_EDIT_KEY, 'true');
  show_lab_notice('input_can_only_be_number');
}

type ValueCellProps = {
  session: LabSession;
  place: CellPlace;
  cell: Cell;
  label: string;
  class_name: string;
  on_editing(is_editing: boolean): void;
};

export function ValueCell({ session, place, cell, label, class_name, on_editing }: ValueCellProps) {
  /** What the cell held before the typing began; nothing while it has not been typed in. */
  const before = useRef<Cell>(undefined);

  function type(text: string) {
    before.current ??= cell;
    session.show_typing(set_cell(session.table, place, keep_number_signs(text)));
  }
  function commit() {
    const old = before.current;
    if (old === undefined) return;
    before.current = undefined;
    const text = String(cell);
    const value = typed_number(text) ?? (text && old);
    const table = set_cell(session.table, place, value);
    if (value === old) session.show_typing(table);
    else session.change_table(table);
  }
  // A row that is scrolled out of sight goes without losing the focus first.
  const commit_at_removal = useEffectEvent(commit);
  useEffect(() => () => commit_at_removal(), []);

  return (
    <TypedInput
      className={class_name}
      inputMode="decimal"
      aria-label={label}
      value={cell}
      onFocus={() => {
        on_editing(true);
        tell_at_first_edit();
      }}
      onChange={({ currentTarget }) => type(currentTarget.value)}
      onKeyDown={leave_on_enter}
      onBlur={() => {
        commit();
        on_editing(false);
      }}
    />
  );
}
