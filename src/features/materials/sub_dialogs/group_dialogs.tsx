import { useState } from 'react';
import { report_material_button_click } from '#app/reports/analytics.ts';
import { DialogActions } from '#ui_kit/dialogs/dialog_actions.tsx';
import { useText } from '#ui_kit/use_text.ts';
import type { NameError } from '../group_names.ts';
import { GROUP_NAME_MAX_LENGTH, type MaterialGroup, type MaterialItem } from '../material_library.ts';
import { useSession } from '../view/session_context.ts';
import { GroupNameField, useGroupName } from './group_name_field.tsx';
import { GroupPicker } from './group_picker.tsx';
import { SubDialogFrame, useCloseSubDialog } from './sub_dialog_frame.tsx';

/** The number that made a name unique may have made it too long for the field. */
const editable_name = (name: string) =>
  name.length > GROUP_NAME_MAX_LENGTH ? name.slice(0, name.lastIndexOf('-')) : name;

/** Renames the group, or without one names a new group. */
export function GroupNameDialog({ group }: { group?: MaterialGroup }) {
  const text = useText();
  const { group_controller } = useSession();
  const close = useCloseSubDialog();
  const name = useGroupName(editable_name(group?.name ?? ''));
  const confirm = () => {
    report_material_button_click(group ? '重命名分组' : '创建分组');
    const on_result = (refusal?: NameError) => (refusal ? name.set_error(refusal) : close());
    void (group
      ? group_controller.rename(group, name.typed, on_result)
      : group_controller.create(name.typed, on_result, true));
  };
  return (
    <SubDialogFrame title={`material_dialog/dialog/${group ? 'rename' : 'create'}_group_title`}>
      <GroupNameField
        name={name}
        autofocus
        placeholder="material_dialog/dialog/name_your_group"
        on_enter_down={confirm}
      />
      <DialogActions
        back={{ label: text('material_dialog/cancel'), on_click: close }}
        action={{ label: text('material_dialog/confirm'), on_click: confirm }}
      />
    </SubDialogFrame>
  );
}

export function DeleteGroupDialog({ group }: { group: MaterialGroup }) {
  const text = useText();
  const { group_controller } = useSession();
  const close = useCloseSubDialog();
  const remove = () => {
    report_material_button_click('删除分组');
    void group_controller.delete(group);
    close();
  };
  return (
    <SubDialogFrame title="material_dialog/dialog/delete_title">
      <p className="material-question">{text('material_dialog/dialog/delete_body')}</p>
      <DialogActions
        back={{ label: text('material_dialog/delete'), on_click: remove }}
        action={{ label: text('material_dialog/keep'), on_click: close }}
      />
    </SubDialogFrame>
  );
}

export function MoveToGroupDialog({ item }: { item: MaterialItem }) {
  const text = useText();
  const { group_controller } = useSession();
  const close = useCloseSubDialog();
  const [target, set_target] = useState<MaterialGroup>();
  const move = (group: MaterialGroup) => {
    void group_controller.move(item, group);
    close();
  };
  return (
    <SubDialogFrame title="material_dialog/dialog/move_to_group">
      <GroupPicker scene="移动" chosen={target} on_choose={set_target} />
      <DialogActions
        back={{ label: text('material_dialog/cancel'), on_click: close }}
        action={{ label: text('material_dialog/confirm'), disable: !target, on_click: () => target && move(target) }}
      />
    </SubDialogFrame>
  );
}
