import './import_scratch_dialog.css';
import { useRef } from 'react';
import { useDispatch } from 'react-redux';
import { report_click } from '#app/reports/analytics.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import illustration from './import_scratch.svg';
import { import_scratch_file } from './import_scratch_file.ts';

export function ImportScratchDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  const chooser = useRef<HTMLInputElement>(null);
  const close = () => dispatch(close_dialog({ dialog_type: type }));

  function choose_file() {
    report_click('Scratch文件-导入文件');
    if (!is_save_running()) chooser.current?.click();
  }

  function take_file(file: File | undefined) {
    if (!file) return;
    close();
    report_click('Scratch文件-导入成功');
    after_unsaved_question(() => import_scratch_file(file));
  }

  return (
    <DialogFrame class_name="import-scratch" title={text('scratch/title')} close_btn on_request_close={close}>
      <img src={illustration} alt="" width={280} height={130} />
      <p>{text('scratch/tips_one')}</p>
      <p>{text('scratch/tips_two')}</p>
      <DialogActions action={{ label: text('scratch/open'), on_click: choose_file }} />
      <input
        ref={chooser}
        type="file"
        name="local_sb3_file"
        accept=".sb3"
        hidden
        onChange={({ target }) => take_file(target.files?.[0])}
      />
    </DialogFrame>
  );
}
