import './saving_progress_dialog.css';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { action_send_save_cancel_request } from '#files/save/save_actions.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Shown while the uploads of a save take long. Only the save closes it. */
export function SavingProgressDialogComponent() {
  const { save_resource, saved_resource } = useAppSelector((state) => state.save_state);
  const dispatch = useDispatch();
  const text = useText();
  const percent = Math.ceil((saved_resource * 100) / save_resource) || 0;
  return (
    <DialogFrame class_name="saving-progress" close_btn={false} is_editor_clear on_request_close={() => {}}>
      <div className="saving-progress-bar" role="progressbar" aria-valuenow={percent} aria-label={text('header/save')}>
        <div style={{ width: `${percent}%` }}>
          <span>{percent}%</span>
        </div>
      </div>
      <p>{text('saving_progress/tips')}</p>
      <DialogActions
        back={{ label: text('saving_progress/cancel'), on_click: () => dispatch(action_send_save_cancel_request()) }}
      />
    </DialogFrame>
  );
}
