import './edit_list_dialog.css';
import { type ClipboardEvent, type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useDispatch } from 'react-redux';
import { is_mac } from '#app/device/device_detect.ts';
import { report_click } from '#app/reports/analytics.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props } from '#app/store/dialog_state.ts';
import { merge_items } from '#coll';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { make_variable_name_unique } from '#document/naming/variable_name_rules.ts';
import { open_document } from '#document/open_document.ts';
import { VariableEditType, type VariableRecord } from '#document/project_document.ts';
import { document_is_in_place } from '#document/publish_resources.ts';
import { after_draft_question } from '#ui_kit/dialogs/draft_question.ts';
import { EACH_PRESS } from '#ui_kit/double_click.ts';
import { has_draft, useDraft } from '#ui_kit/drafts.ts';
import { TypedInput } from '#ui_kit/inputs/typed_input.tsx';
import { useVisibleRows } from '#ui_kit/lists/use_visible_rows.ts';
import { ThinkingNote } from '#ui_kit/mascot/thinking_note.tsx';
import { DialogActions, DialogFrame, Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import {
  add_item,
  change_item,
  type EditedList,
  paste_lines,
  read_count,
  read_items,
  remove_item,
  set_count,
} from './list_edit.ts';

type EditListDialogSetting = { list_id: string };

/** Changes the items of the list that `edit_list_dialog_setting` names. */
export function EditListDialogComponent({ type: dialog_type }: { type: string }) {
  const list_id = useAppSelector((state) => state.dialog_state.setting.edit_list_dialog_setting?.list_id) ?? '';
  const present = useAppSelector((state) => state.variable_state[list_id]);
  const [list, set_list] = useState(present);
  if (present && present !== list) set_list(present);
  const dispatch = useDispatch();
  const close = () => dispatch(close_dialog({ dialog_type }));
  useLayoutEffect(() => () => void dispatch(set_dialog_props({ edit_list_dialog_setting: undefined })), [dispatch]);
  useEffect(() => {
    // A co-editor has removed it, or the document that has come lacks it. What was typed stays, and can still be saved.
    if (!present && !has_draft()) close();
  });
  return list && <EditListDialog list={list} close={close} />;
}

/** One that a co-editor has deleted meanwhile is added again: for all, if its sprite has gone, too. */
function save_items({ current_entity = '', ...list }: VariableRecord, before: unknown[], items: unknown[]) {
  const { variables, cloud_variables, theatre } = open_document();
  const theirs = variables[list.id]?.value;
  if (theirs) {
    const value = merge_items(before, items, theirs as unknown[]);
    return project_doc_ops.variable.set_variable({ variable_id: list.id, edit_type: VariableEditType.VALUE, value });
  }
  const has_owner = current_entity in theatre.actors || current_entity in theatre.scenes;
  const taken = [...Object.values(variables), ...Object.values(cloud_variables)].map(({ name }) => name);
  const name = make_variable_name_unique(list.name, taken);
  const owner = has_owner ? { current_entity } : { is_global: true };
  project_doc_ops.variable.add_variable({ ...list, name, value: items, ...owner });
}

/** Works on a copy: the project's list changes when it is saved. */
function EditListDialog({ list: record, close }: { list: VariableRecord; close: () => void }) {
  const { name, value } = record;
  const text = useText();
  const [before] = useState<unknown[]>(Array.isArray(value) ? value : []);
  const [list, set_list] = useState<EditedList>({ items: before });
  const { items } = list;
  useDraft('list', () => JSON.stringify(items) !== JSON.stringify(before));

  const save = async () => {
    const saved = read_items(items, before);
    await document_is_in_place();
    save_items(record, before, saved);
    close();
  };
  const add = () => {
    const longer = add_item(list);
    if (longer) set_list(longer);
  };
  usePasteIntoEmptyList(items.length === 0, (pasted) => set_list(paste_lines(list, pasted) ?? list));

  return (
    <DialogFrame
      class_name="edit-list-dialog"
      title={text('dialog/edit_list_dialog/edit_list')}
      close_btn
      cancel_guard={after_draft_question}
      on_cancel={() => report_click('列表-退出编辑')}
      on_request_close={close}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only ends the choice of a row */}
      <div
        className="edit-list"
        onClick={({ target }) => !(target as Element).closest('button, input, label') && set_list({ items })}
      >
        <div className="list-summary">
          <strong>{name}</strong>
          <CountField count={items.length} set={(count) => set_list({ items: set_count(items, count) })} />
          <LegacyButton
            type="dark"
            width={28}
            height={28}
            aria-label={`${text('dialog/edit_list_dialog/list_count')} + 1`}
            data_report="列表-添加列表项"
            on_click={add}
            {...EACH_PRESS}
          >
            <Icon id="#iconicon_add" size={14} />
          </LegacyButton>
        </div>
        {items.length > 0 ? (
          <ListRows list={list} set_list={set_list} add={add} />
        ) : (
          <div className="empty-list">
            <ThinkingNote>
              {text('dialog/edit_list_dialog/empty_content')}
              <small>
                {text('dialog/edit_list_dialog/tips', { shortcut: is_mac() ? 'Command + V' : 'Control + V' })}
              </small>
            </ThinkingNote>
          </div>
        )}
        <DialogActions
          action={{ label: text('dialog/edit_list_dialog/save'), data_report: '列表-保存', on_click: save }}
        />
      </div>
    </DialogFrame>
  );
}

function CountField({ count, set }: { count: number; set: (count: number) => void }) {
  const text = useText();
  const [typed, set_typed] = useState<string>();
  return (
    <label className="list-count">
      {text('dialog/edit_list_dialog/list_count')}
      <TypedInput
        inputMode="numeric"
        maxLength={4}
        value={typed ?? count}
        data-report-click="列表-编辑项数"
        onChange={({ target }) => set_typed(String(read_count(target.value, count) ?? ''))}
        onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
        onBlur={() => {
          const wanted = read_count(typed ?? '', count);
          set_typed(undefined);
          if (wanted === undefined || wanted === count) return;
          report_click('列表-回车添加列表项');
          set(wanted);
        }}
      />
    </label>
  );
}

function usePasteIntoEmptyList(is_empty: boolean, paste: (text: string) => void) {
  const latest = useRef(paste);
  useEffect(() => {
    latest.current = paste;
  });
  useEffect(() => {
    if (!is_empty) return;
    const take = (event: Event) => {
      const pasted = (event as globalThis.ClipboardEvent).clipboardData?.getData('text');
      // A question above the dialog has the focus.
      if (pasted && document.activeElement?.closest('.edit-list-dialog')) latest.current(pasted);
    };
    document.addEventListener('paste', take);
    return () => document.removeEventListener('paste', take);
  }, [is_empty]);
}

const ROW_HEIGHT = 40;

type ListRowsProps = { list: EditedList; set_list: (list: EditedList) => void; add: () => void };

/** Draws the rows in sight only: lists may be long. */
function ListRows({ list, set_list, add }: ListRowsProps) {
  const { items, selected, pasted } = list;
  const text = useText();
  const rows = useRef<HTMLOListElement>(null);
  const { first, last, on_scroll } = useVisibleRows(rows, ROW_HEIGHT, items.length);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another item may have come to the chosen place
  useLayoutEffect(() => {
    // A press on its number only chooses a row; otherwise it is to be written in.
    const is_only_chosen = document.activeElement?.classList.contains('row-number');
    if (selected === undefined || is_only_chosen || !rows.current) return;
    const { scrollTop, clientHeight } = rows.current;
    const top = selected * ROW_HEIGHT;
    if (top < scrollTop) rows.current.scrollTop = top;
    else if (top + ROW_HEIGHT > scrollTop + clientHeight) rows.current.scrollTop = top + ROW_HEIGHT - clientHeight;
    rows.current.querySelector<HTMLInputElement>(`[data-row="${selected}"] input`)?.focus({ preventScroll: true });
  }, [selected, items.length]);

  const choose = (index: number | undefined) => set_list({ items, selected: index });
  const press_key = (event: KeyboardEvent<HTMLInputElement>, index: number) => {
    const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
    if (step && items[index + step] !== undefined) {
      report_click(`列表-${step < 0 ? '向上键' : '向下键'}`);
      event.preventDefault();
      choose(index + step);
    } else if (event.key === 'Enter') {
      // Whoever has set the count first fills the rows that are there.
      if (items[index + 1] === '') choose(index + 1);
      else add();
    }
  };
  const paste = (event: ClipboardEvent, index: number) => {
    const lines = event.clipboardData.getData('text');
    if (!lines) return;
    report_click('列表-粘贴列表');
    const longer = paste_lines(list, lines, index);
    if (!longer) return;
    event.preventDefault();
    (event.target as HTMLElement).blur();
    set_list(longer);
  };

  const visible = new Set(Array.from({ length: last - first }, (_, index) => first + index));
  // The row that is written in stays, also out of sight.
  if (selected !== undefined) visible.add(selected);
  return (
    <ol ref={rows} className="list-rows" onScroll={on_scroll}>
      <li style={{ height: items.length * ROW_HEIGHT }} aria-hidden="true" />
      {[...visible].map((index) => (
        <li
          key={index}
          data-row={index}
          className={pasted && index >= pasted[0] && index < pasted[1] ? 'pasted' : undefined}
          style={{ top: index * ROW_HEIGHT }}
          aria-current={index === selected}
        >
          <button type="button" className="row-number" tabIndex={-1} onClick={() => choose(index)}>
            {index + 1}
          </button>
          <input
            aria-label={String(index + 1)}
            value={String(items[index])}
            data-report-click="列表-输入值"
            onFocus={({ target }) => {
              target.select();
              if (index !== selected) choose(index);
            }}
            onChange={({ target }) => set_list(change_item({ items, selected: index }, index, target.value))}
            onKeyDown={(event) => press_key(event, index)}
            onPaste={(event) => paste(event, index)}
          />
          <LegacyButton
            type="dark4"
            width={28}
            height={28}
            aria-label={`${text('sprites/delete/delete')} ${index + 1}`}
            data_report="列表-删除项"
            on_click={() => set_list(remove_item(list, index))}
            {...EACH_PRESS}
          >
            <Icon id="#iconicon-delete" size={16} />
          </LegacyButton>
        </li>
      ))}
    </ol>
  );
}

declare module '#app/store/dialog_state.ts' {
  interface DialogSettings {
    edit_list_dialog_setting?: EditListDialogSetting;
  }
}
