import './sub_dialogs.css';
import { useDialogState } from '../view/session_context.ts';
import { CollectDialog, UploadDialog } from './choose_group_dialogs.tsx';
import { DeleteGroupDialog, GroupNameDialog, MoveToGroupDialog } from './group_dialogs.tsx';
import { SelectFramesDialog } from './select_frames_dialog.tsx';

/** The small dialog that lies over the library, if any. */
export function MaterialSubDialog() {
  const shown = useDialogState((state) => state.shown_dialog);
  switch (shown?.name) {
    case 'new_group':
      return <GroupNameDialog />;
    case 'rename_group':
      return <GroupNameDialog group={shown.group} />;
    case 'delete_group':
      return <DeleteGroupDialog group={shown.group} />;
    case 'move_to_group':
      return <MoveToGroupDialog item={shown.item} />;
    case 'collect':
      return <CollectDialog item={shown.item} />;
    case 'upload':
      return <UploadDialog file={shown.file} />;
    case 'select_frame':
      return <SelectFramesDialog item={shown.item} />;
    default:
      return null;
  }
}
