import './help.css';
import { report_click } from '#app/reports/analytics.ts';
import { midi_url } from '#features/midi/playback/resources.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { Modal } from '#ui_kit/dialogs/modal.tsx';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { getMessage } from '../messages.ts';

/** Welcomes whoever opens the painter for the first time. */
export function DocsGuide({ on_start, on_close }: { on_start: () => void; on_close: () => void }) {
  const text = useText();
  return (
    // Not the editor's frame, which goes at once: the mascot takes her leave first.
    <Modal
      show
      className="midi-guide"
      wrapClassName="old-tv4-dialog"
      closeBtn
      closeLabel={text(sign_names.close)}
      maskClose={false}
      header={null}
      footer={null}
      top="center"
      centerShowUp
      onCancel={() => report_click('midi音乐-新手-关闭')}
      onClose={on_close}
    >
      <div className="trapdoor">
        <div className="mascot" style={{ backgroundImage: `url("${midi_url('docs/images/role_guitar.svg')}")` }} />
      </div>
      <h2>{getMessage('midi/painter/dialog/guide')}</h2>
      <ZuiButton width={140} dataReport="midi音乐-新手-搞起" onClick={on_start}>
        {getMessage('midi/painter/dialog/guide/btn')}
      </ZuiButton>
    </Modal>
  );
}
