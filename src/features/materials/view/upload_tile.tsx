import { has_user } from '#app/ask_to_sign_in.ts';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { report_material_button_click } from '#app/reports/analytics.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { show_material_toast } from '../material_toast.ts';
import { refusal_of_upload, UPLOAD_TYPES } from '../upload_checks.ts';
import { useSession } from './session_context.ts';

export function UploadTile() {
  const text = useText();
  const { transfers, show_subdialog } = useSession();
  const take_file = ([file]: File[]) => {
    if (!file) return;
    const refusal = refusal_of_upload(file);
    if (refusal) return show_material_toast(refusal[0], refusal[1]);
    if (is_desktop_offline_mode()) return void transfers.offline_upload(file);
    show_subdialog({ name: 'upload', file });
    report_material_button_click('本地上传', '上传');
  };
  async function pick_file() {
    if (is_desktop_offline_mode() || (await has_user())) choose_files(UPLOAD_TYPES.join(), take_file, false);
  }
  return (
    <li className="material-tile upload">
      <button type="button" className="material-tile-face" onClick={pick_file}>
        <Icon id="#iconicon_add" size={28} />
        {text('material_dialog/content/upload')}
      </button>
    </li>
  );
}
