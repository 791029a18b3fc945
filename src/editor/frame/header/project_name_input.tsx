import { useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { CollRole } from '#coll';
import { check_name } from '#document/naming/name_rules.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { IntlInput } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Gives the project another name, as far as the name is allowed. */
function rename_project(typed: string) {
  const { work_name, work_id, is_coll_work } = app_store.get_state().project_state;
  if (typed && typed === work_name) return;
  const { name, notice_content, type } = check_name(typed, work_name);
  if (notice_content) app_store.dispatch(show_toast({ content: notice_content, type }));
  if (name === work_name) return;
  // The next update publishes the new name, and not the one that the work was published with.
  app_store.dispatch(action_set_project_state({ work_name: name, release_work_name: work_id ? name : '' }));
  report_click('编辑作品名称');
  // Co-editors learn of the name once the work is saved under it.
  if (is_coll_work) void save_to_cloud();
}

let is_editing = false;

export const is_project_name_editing = () => is_editing;

export function ProjectNameInput() {
  const { work_name, is_coll_work, role } = useAppSelector((state) => state.project_state);
  /** Absent while nobody types. */
  const [typed, set_typed] = useState<string>();
  const text = useText();
  return (
    <IntlInput
      classname="save-name-input"
      margin={6}
      tooltip
      max_length={20}
      aria-label={text('release_dialog/work_name')}
      placeholder="header/project_name/placeholder"
      disable={is_coll_work && role !== CollRole.Author}
      value={typed ?? work_name}
      on_focus={() => {
        is_editing = true;
      }}
      on_change={(event) => set_typed(event.currentTarget.value)}
      saved_text={work_name}
      on_blur={(event) => {
        rename_project(event.currentTarget.value);
        is_editing = false;
        set_typed(undefined);
      }}
    />
  );
}
