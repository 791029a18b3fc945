import './velmora_agreement.css';
import axios from 'axios';
import { useState } from 'react';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { ZuiDialog } from '#ui_kit/dialogs/zui_dialog.tsx';
import { ZuiCheckbox } from '#ui_kit/inputs/zui_checkbox.tsx';
import image from '#ui_kit/mascot/velmora_cheer.svg';
import { get_account_env_config } from '../account_env_config.ts';

export type AgreementProps = {
  /** Once, when the flow ends in whatever way. */
  onClose?(): void;
  onSignSuccess?(): void;
  /** The dialog stays open for another try. */
  onSignError?(error: unknown): void;
  entryDialogText?: string;
};

const CONSENT = '我同意加入维莫拉社区，在社区与其他小伙伴交流时，会文明友爱，遵守社区规则。';
const FRAME = {
  className: 'agreement',
  top: 'center',
  layout: 'custom',
  centerShowUp: true,
  closeBtn: true,
  maskClose: false,
  header: null,
  footer: null,
} as const;

const sign_agreement = () =>
  axios.post(`${get_account_env_config().api.host}/orlin/v3/user/level/signature`, {}, { withCredentials: true });

let is_signing = false;

/** The community's texts are Chinese in every language of the editor. */
export function VelmoraAgreement({ onClose, onSignSuccess, onSignError, entryDialogText }: AgreementProps) {
  const [step, set_step] = useState<'entry' | 'sign'>('entry');
  const [show, set_show] = useState(true);
  const [is_agreed, set_is_agreed] = useState(false);

  async function sign() {
    if (is_signing) return;
    is_signing = true;
    try {
      await sign_agreement();
      onSignSuccess?.();
      set_show(false);
    } catch (error) {
      console.log('The agreement could not be signed:', (error as Error).message);
      onSignError?.(error);
    }
    is_signing = false;
  }

  return step === 'entry' ? (
    <ZuiDialog key={step} {...FRAME} show={show} onClose={onClose}>
      <h2>{entryDialogText ?? '发布作品前，需要先签订《社区友爱契约》哦！'}</h2>
      <div>
        <ZuiButton type="secondary" width={120} onClick={() => set_show(false)}>
          下次再说
        </ZuiButton>
        <ZuiButton width={120} margin="0 0 0 20px" onClick={() => set_step('sign')}>
          立即前往
        </ZuiButton>
      </div>
    </ZuiDialog>
  ) : (
    <ZuiDialog key={step} {...FRAME} show={show} onClose={onClose}>
      <h2>社区友好契约</h2>
      <img src={image} height={160} alt="" />
      <p>
        <ZuiCheckbox id="community_consent" checked={is_agreed} label={CONSENT} onChange={set_is_agreed} />
        <label htmlFor="community_consent">{CONSENT}</label>
      </p>
      <small>完成签订加入维莫拉社区，与其他创作者一起发布作品、评论交流</small>
      <ZuiButton width={160} disable={!is_agreed} onClick={sign}>
        确定签订
      </ZuiButton>
    </ZuiDialog>
  );
}
