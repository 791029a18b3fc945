import './help.css';
import { report_click } from '#app/reports/analytics.ts';
import { midi_url } from '#media/midi/playback/resources.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { DialogFrame } from '#ui_kit/dialogs/dialog_frame.tsx';
import { getMessage } from '../messages.ts';

/** Welcomes whoever opens the painter for the first time. */
export function DocsGuide({ on_start, on_close }: { on_start: () => void; on_close: () => void }) {
  return (
    <DialogFrame
      class_name="midi-guide"
      close_btn
      on_cancel={() => report_click('midi音乐-新手-关闭')}
      on_request_close={on_close}
    >
      <div className="mascot" style={{ backgroundImage: `url("${midi_url('docs/images/role_guitar.svg')}")` }} />
      <h2>{getMessage('midi/painter/dialog/guide')}</h2>
      <ZuiButton width={140} dataReport="midi音乐-新手-搞起" onClick={on_start}>
        {getMessage('midi/painter/dialog/guide/btn')}
      </ZuiButton>
    </DialogFrame>
  );
}
