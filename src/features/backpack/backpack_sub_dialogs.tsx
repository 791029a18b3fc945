/*
 * Shows the small dialogs of the backpack: one to add, rename or delete, driven by a table of
 * edits, and one to move a material to a group. The caller picks a table entry by its type and
 * passes a target; the entry supplies the texts, the report labels and the action to dispatch.
 * Typed names go through take_name, and a refused one stops the request and leaves the dialog
 * open. Groups are read from the store, so a new one shows up in the move dialog once the store
 * holds it.
 */
import { useEffect, useState } from 'react';
import { report_bag_operation } from '#app/reports/analytics.ts';
import type { Action } from '#app/store/actions.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { ZuiInput } from '#ui_kit/inputs/zui_input.tsx';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import * as requests from './backpack_actions.ts';
import { get_legal_name } from './legal_name.ts';

const MAX_NAME_LENGTH = 20;

type Edit = {
  title: string;
  report: [type: string, detail: string];
  /** A question before a delete, or else a name to type. */
  question?: string;
  /**
   * Set where the name belongs to a group, which makes it unique among the other groups. Material
   * names are not compared, so two materials may share one.
   */
  names_group?: boolean;
  request(id: string, name: requests.LegalName): Action;
};

/**
 * The satisfies check tests each entry against Edit but keeps the literal keys, from which
 * BackpackSubDialogType is derived. Annotating the constant with a Record type would widen that
 * union to string.
 */
const EDITS = {
  add_group: {
    title: 'add_group',
    report: ['分组', '主动创建'],
    names_group: true,
    request: (_id, name) => requests.action_add_group(name),
  },
  rename_group: {
    title: 'edit_group_name',
    report: ['分组', '重命名分组'],
    names_group: true,
    request: (group_id, name) => requests.action_rename_group({ group_id, ...name }),
  },
  rename_material: {
    title: 'edit_material_name',
    report: ['素材', '重命名素材'],
    request: (material_id, name) => requests.action_rename_material({ material_id, ...name }),
  },
  delete_group: {
    title: 'delete_confirm',
    report: ['分组', '删除分组'],
    question: 'delete_group_content',
    request: (group_id) => requests.action_delete_group({ group_id }),
  },
  delete_material: {
    title: 'delete_confirm',
    report: ['素材', '删除素材'],
    question: 'delete_material_content',
    request: (material_id) => requests.action_delete_material({ material_id }),
  },
} satisfies Record<string, Edit>;

export type BackpackSubDialogType = keyof typeof EDITS;
/** The group or material that a sub-dialog is about. */
export type Target = { id: string; name: string };

/** Tells the user of a name that is refused. With `group_id` it is made unique among the other groups. */
function take_name(typed: string, group_id?: string) {
  // The group itself is left out, so confirming a rename without a change does not collide with
  // its own name. With no id, nothing counts as taken.
  const others =
    group_id === undefined ? [] : app_store.get_state().backpack_state.groups.filter(({ id }) => id !== group_id);
  const result = get_legal_name(
    typed,
    others.map(({ name }) => name),
  );
  // A string is the message id of a refusal. It is shown, and the function then ends with
  // undefined, which callers take as the sign to stop.
  if (typeof result !== 'string') return result;
  show_error_toast(result);
}

export function BackpackEditDialog({
  type,
  target,
  close,
}: {
  type: BackpackSubDialogType;
  target: Target;
  close(): void;
}) {
  // Widened to Edit because the entries differ: question and names_group are missing from some,
  // and could not be destructured from the bare union.
  const { title, report, question, names_group, request }: Edit = EDITS[type];
  // Read on mount only. A name of 23 characters starts out cut to its first 20.
  const [typed, set_typed] = useState(target.name.slice(0, MAX_NAME_LENGTH));
  const text = useText();
  function confirm() {
    report_bag_operation(...report);
    // A delete has no name to check. The empty record is still an object, so it passes the test
    // below, and the delete requests ignore it.
    const name = question ? { name: '', is_modified: false } : take_name(typed, names_group ? target.id : undefined);
    if (!name) return;
    app_store.dispatch(request(target.id, name));
    close();
  }
  return (
    <DialogFrame
      class_name="backpack-question"
      title={text(`backpack/${title}`)}
      close_btn
      is_editor_clear
      on_request_close={close}
    >
      {question ? (
        <p>{text(`backpack/${question}`)}</p>
      ) : (
        <ZuiInput
          value={typed}
          maxLength={MAX_NAME_LENGTH}
          autofocus
          aria-label={text(`backpack/${title}`)}
          placeholder={names_group ? text('backpack/default_group_name') : undefined}
          onChange={(event) => set_typed(event.currentTarget.value)}
          onEnterDown={confirm}
        />
      )}
      <DialogActions
        back={{ label: text('backpack/cancel'), on_click: close }}
        action={{
          label: text(question ? 'backpack/delete' : 'backpack/confirm'),
          type: question && 'danger',
          on_click: confirm,
        }}
      />
    </DialogFrame>
  );
}

/** Offers the group that changed last, which is also one that has just been made here. */
export function BackpackMoveDialog({ material_id, close }: { material_id: string; close(): void }) {
  // toSorted copies; sorting in place would change the array held by the store. Groups changed at
  // 100, 300 and 200 come out as 300, 200, 100.
  const groups = useAppSelector((state) => state.backpack_state.groups).toSorted(
    (a, b) => b.content_updated_at - a.content_updated_at,
  );
  const [chosen_id, set_chosen_id] = useState<string>();
  const [typed, set_typed] = useState('');
  const text = useText();
  // The void keeps the result of dispatch from being returned to React, which would take it for a
  // cleanup function.
  useEffect(() => void app_store.dispatch(requests.action_fetch_groups()), []);
  // Falls back to the newest group while none is chosen or the chosen one is gone; undefined only
  // when there are no groups.
  const group = groups.find(({ id }) => id === chosen_id) ?? groups[0];

  function choose(id: string) {
    report_bag_operation('分组', '选择分组');
    set_chosen_id(id);
  }
  function create_group() {
    report_bag_operation('分组', '选择分组时创建');
    const name = take_name(typed, '');
    if (!name) return;
    app_store.dispatch(requests.action_add_group(name));
    set_typed('');
    // Dropping the choice lets the fallback above move to the new group when it arrives at the
    // top.
    set_chosen_id(undefined);
  }
  function move() {
    report_bag_operation('素材', '移动');
    // The request gets close as its callback, so the dialog is not closed here. Without a group
    // nothing is sent.
    if (group) app_store.dispatch(requests.action_set_material_group({ group, material_id, cb: close }));
  }
  return (
    <DialogFrame
      class_name="backpack-question"
      title={text('backpack/move_to_group')}
      close_btn
      is_editor_clear
      on_request_close={close}
    >
      <ul className="backpack-groups">
        {groups.map(({ id, name }, index) => (
          <li key={id}>
            <button type="button" aria-current={id === group?.id} onClick={() => choose(id)}>
              <span>{name}</span>
              {index === 0 && <small>{text('backpack/move_to_group/latest')}</small>}
            </button>
          </li>
        ))}
      </ul>
      <ZuiInput
        value={typed}
        maxLength={MAX_NAME_LENGTH}
        placeholder={text('backpack/move_to_group/create_group')}
        onChange={(event) => set_typed(event.currentTarget.value)}
        onEnterDown={create_group}
      />
      <DialogActions
        back={{ label: text('backpack/cancel'), on_click: close }}
        action={{ label: text('backpack/confirm'), on_click: move }}
      />
    </DialogFrame>
  );
}
