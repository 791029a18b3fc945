import './code_convert_dialog.css';
import { useDispatch } from 'react-redux';
import { close_dialog } from '#app/store/dialog_state.ts';
import { SAMPLE_SCRIPT, useBlockImage } from '#blocks/images/use_block_image.ts';
import { DialogActions, DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { set_code_language, show_code_panel } from './code_panel_state.ts';
import { CodeText } from './code_text.tsx';

const SAMPLE_CODE = 'def when_start():\n  for _count in range(4):\n      Velmora.move_forward(10)\n';

/** Offers the code panel. */
export function CodeConvertDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  const sample = useBlockImage(SAMPLE_SCRIPT);
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const enable = () => {
    dispatch(show_code_panel());
    dispatch(set_code_language('python'));
    close();
  };
  return (
    <DialogFrame class_name="code-convert-dialog" title={text('code_convert/title')} close_btn on_request_close={close}>
      <p>{text('code_convert/subtitle')}</p>
      <figure>
        <img src={sample} alt="" />
        <Icon id="#iconimg_arrow" size={32} />
        <CodeText code={SAMPLE_CODE} />
      </figure>
      <DialogActions
        back={{ label: text('code_convert/cancel'), on_click: close }}
        action={{ label: text('code_convert/enable'), data_report: '代码转换-开启', on_click: enable }}
      />
    </DialogFrame>
  );
}
