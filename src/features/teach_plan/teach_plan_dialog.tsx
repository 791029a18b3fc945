import './teach_plan_dialog.css';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { SAMPLE_SCRIPT, useBlockImage } from '#blocks/images/use_block_image.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import mascot from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { generate_teach_plan_flow } from './teach_plan_flow.ts';

const { dispatch } = app_store;
const close = () => dispatch(close_dialog({ dialog_type: 'teach_plan' }));

/** The plan needs the saved work's preview, and the URLs that saving gives to its images. */
async function generate() {
  if (is_save_running()) return;
  if (app_store.get_state().userinfo_state.is_login) dispatch(show_toast({ content: 'saving_tip' }));
  close();
  const work = await save_to_cloud();
  if (work?.preview_url) await generate_teach_plan_flow(work.preview_url);
}

export function TeachPlanDialogComponent() {
  const text = useText();
  const script = useBlockImage(SAMPLE_SCRIPT);
  return (
    <DialogFrame title={text('teach_plan/title')} close_btn on_request_close={close}>
      <p>{text('teach_plan/sub_title')}</p>
      <div className="teach-plan-sheet">
        <img src={mascot} alt="" />
        <img src={script} alt="" />
      </div>
      <DialogActions
        back={{ label: text('teach_plan/cancel'), on_click: close }}
        action={{ label: text('teach_plan/generate'), data_report: '作品教案-生成教案', on_click: generate }}
      />
    </DialogFrame>
  );
}
