import { useAppSelector } from '#app/store/app_store.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { AvatarRow, useNickname } from './user_avatar.tsx';

/** Lies over blocks that a co-editor holds, and names them. */
export function WorkspaceUserList() {
  const { show_user_list, user_list } = useAppSelector((state) => state.workspace_ui_state);
  // Then it is the run that keeps everybody from editing, which the workspace says in the same place.
  const is_running = useAppSelector((state) => state.run_state.run_state === RunType.global);
  const people = useNickname(user_list[0]);
  const text = useText();
  if (!show_user_list) return null;
  return (
    <div id="workspace_user_list">
      <Icon id="#iconworkspace-img-tips" size={300} class_name="workspace-lock-art" />
      {user_list.length > 0 && !is_running && (
        <p role="status">
          <AvatarRow user_ids={user_list} />
          {text('workspace/lock_warning_content', { people })}
        </p>
      )}
    </div>
  );
}
